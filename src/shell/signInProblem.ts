import { isAuthApiError, isAuthRetryableFetchError } from '@supabase/supabase-js';

/** The text for a failed sign-in. Only a refusal may blame what was typed. */
export function signInProblem(error: unknown) {
  if (isAuthRetryableFetchError(error)) return 'common.offline';
  if (isAuthApiError(error) && error.code === 'user_banned') return 'home.compteDesactive';
  const tooMany = isAuthApiError(error) && error.status === 429;
  return tooMany ? 'moments.err.SERVER_ERROR' : 'auth.loginError';
}
