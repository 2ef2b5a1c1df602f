import { createClient, type SupabaseClientOptions } from '@supabase/supabase-js';

import type { Database } from '../src/data/database.types.ts';
import { startBackend as start } from './backend.ts';

// The tests live in one clock on any machine, and with them the demo schools that they make.
process.env.TZ = 'Etc/GMT-1';

/** The backend in this process, for Node's test runner; clients keep no session beyond themselves. */
export async function startBackend(options?: Parameters<typeof start>[0]) {
  const backend = await start(options);
  const connect = (key: string, auth?: SupabaseClientOptions<'public'>['auth']) =>
    createClient<Database>(backend.url, key, {
      auth: { persistSession: false, autoRefreshToken: false, ...auth },
    });
  return {
    ...backend,
    client: (auth?: SupabaseClientOptions<'public'>['auth']) => connect(backend.anonKey, auth),
    service: () => connect(backend.serviceKey),
    async signIn(email: string, password = 'Ecole2027') {
      const client = connect(backend.anonKey);
      const { error } = await client.auth.signInWithPassword({ email, password });
      if (error) throw error;
      return client;
    },
  };
}
