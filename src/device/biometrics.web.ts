// A browser has no biometric check of its own, so the lock cannot be switched on there.
export const isEnrolled = async () => false;
export const authenticate = async (_promptMessage: string) => false;
export const kind = async () => 'generic' as const;
