/** Where the link of a recovery mail leads back to. */
export const recoveryAddress = () => 'norvela://reset-password';
