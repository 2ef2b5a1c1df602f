import * as LocalAuthentication from 'expo-local-authentication';

const { AuthenticationType } = LocalAuthentication;

export const isEnrolled = async () =>
  (await LocalAuthentication.hasHardwareAsync()) && (await LocalAuthentication.isEnrolledAsync());

/** Face or fingerprint, with the phone's own code as the way out. */
export async function authenticate(promptMessage: string): Promise<boolean> {
  const answer = await LocalAuthentication.authenticateAsync({ promptMessage });
  // A phone whose screen lock was removed has nothing left to ask for, and would never open the app again.
  return answer.success || answer.error === 'not_enrolled';
}

export async function kind(): Promise<'face' | 'fingerprint' | 'generic'> {
  const types = await LocalAuthentication.supportedAuthenticationTypesAsync();
  if (types.includes(AuthenticationType.FACIAL_RECOGNITION)) return 'face';
  return types.includes(AuthenticationType.FINGERPRINT) ? 'fingerprint' : 'generic';
}
