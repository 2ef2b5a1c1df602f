import * as LocalAuthentication from 'expo-local-authentication';

const { AuthenticationType } = LocalAuthentication;

export const isEnrolled = async () =>
  (await LocalAuthentication.hasHardwareAsync()) && (await LocalAuthentication.isEnrolledAsync());

/** Face or fingerprint, with the phone's own code as the way out. */
export const authenticate = async (promptMessage: string) =>
  (await LocalAuthentication.authenticateAsync({ promptMessage })).success;

export async function kind(): Promise<'face' | 'fingerprint' | 'generic'> {
  const types = await LocalAuthentication.supportedAuthenticationTypesAsync();
  if (types.includes(AuthenticationType.FACIAL_RECOGNITION)) return 'face';
  return types.includes(AuthenticationType.FINGERPRINT) ? 'fingerprint' : 'generic';
}
