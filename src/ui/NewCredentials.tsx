import { credentialsSeen, useNewCredentials } from '@/session/newPasswords';

import { CredentialsSheet } from './CredentialsSheet';

/** Hands over the temporary passwords that were made and not seen yet, once no other sheet is open. */
export function NewCredentials({ waits = false }: { waits?: boolean }) {
  const made = useNewCredentials();
  return (
    <CredentialsSheet
      visible={made !== undefined && !waits}
      onClose={credentialsSeen}
      name={made?.name ?? ''}
      email={made?.email ?? ''}
      password={made?.temp_password ?? ''}
      emailStatus={made && { sent: made.email_sent, error: made.email_error }}
    />
  );
}
