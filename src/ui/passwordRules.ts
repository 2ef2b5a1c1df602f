/** The checks that a new password must pass, in the order in which they are shown. */
export const passwordRules = (password: string) => ({
  len: password.length >= 8,
  upper: /[A-Z]/.test(password),
  lower: /[a-z]/.test(password),
  digit: /[0-9]/.test(password),
});

export type PasswordRules = ReturnType<typeof passwordRules>;

export const isAcceptablePassword = (password: string) =>
  Object.values(passwordRules(password)).every(Boolean);

/** 1 weak (a check fails), 2 medium, 3 strong. */
export function passwordStrength(password: string): 1 | 2 | 3 {
  if (!isAcceptablePassword(password)) return 1;
  return password.length >= 12 || /[^A-Za-z0-9]/.test(password) ? 3 : 2;
}
