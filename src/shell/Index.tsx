/*
 * Sends a signed-in person home and anybody else to the login or the onboarding.
 */
import { Redirect } from 'expo-router';

import { useAuth } from '@/session/useAuth';

import { useOnboardingDone } from './onboardingFlag';
import { useSignedInHome } from './recovery';

/** Where a start without a link leads. */
export function Index() {
  const signedIn = useAuth(({ session }) => session !== null);
  const home = useSignedInHome();
  const onboarded = useOnboardingDone();
  if (signedIn) return <Redirect href={home} />;
  // Not known yet: a redirect now could show the slides to someone who has finished them.
  if (onboarded === undefined) return null;
  return <Redirect href={onboarded ? '/login' : '/onboarding'} />;
}
