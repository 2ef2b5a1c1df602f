/** What the platform gives every function, and the secrets that a project may set. */
export type Env = {
  SUPABASE_URL: string;
  /** JSON with a key for each name. */
  SUPABASE_PUBLISHABLE_KEYS?: string;
  SUPABASE_SECRET_KEYS?: string;
  /** The same two in projects that have no such lists yet. */
  SUPABASE_ANON_KEY?: string;
  SUPABASE_SERVICE_ROLE_KEY?: string;
  MAIL_URL?: string;
  MAIL_KEY?: string;
  MAIL_FROM?: string;
  JOB_KEY?: string;
  PUSH_SERVICE_ACCOUNT?: string;
};
