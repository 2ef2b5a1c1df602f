import { ok } from '@/data/result';
import { signOut } from '@/session/useAuth';
import { useOneAction } from '@/ui';

/** Signing out can take a moment on a slow network: the button shows that it was pressed. */
export function useLeaving() {
  const { running, run } = useOneAction();
  return {
    leaving: running !== null,
    leave: () => run('leave', () => signOut().then(() => ok(null)), { stores: false }),
  };
}
