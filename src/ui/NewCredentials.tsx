import { useIsFocused } from 'expo-router';

import { credentialsSeen, useNewCredentials } from '@/session/newPasswords';

import { CredentialsSheet } from './CredentialsSheet';

/**
 * Hands over the temporary passwords that were made and not seen yet, once no other sheet is open. Of
 * several screens with it the one in front does.
 */
export function NewCredentials({ waits = false }: { waits?: boolean }) {
  const made = useNewCredentials();
  const inFront = useIsFocused();
  return (
    <CredentialsSheet
      visible={made !== undefined && inFront && !waits}
      onClose={credentialsSeen}
      name={made?.name ?? ''}
      email={made?.email ?? ''}
      password={made?.temp_password ?? ''}
      emailStatus={made && { sent: made.email_sent, error: made.email_error }}
    />
  );
}
