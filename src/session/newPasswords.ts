import { create } from 'zustand';

import { type AccountCredentials, resetUserPassword } from '@/data/users';

import { onSignOut } from './useAuth';

type NewCredentials = AccountCredentials & { name: string; email: string };

/**
 * What the direction has not seen yet. It outlives the screen: an answer can come after the director
 * has left, and by then the old password is gone.
 */
const useUnseen = create<{ unseen: NewCredentials[] }>(() => ({ unseen: [] }));
onSignOut(() => useUnseen.setState({ unseen: [] }));

export const useNewCredentials = () => useUnseen(({ unseen }) => unseen[0]);
export const showCredentials = (made: NewCredentials) =>
  useUnseen.setState(({ unseen }) => ({ unseen: [...unseen, made] }));
export const credentialsSeen = () =>
  useUnseen.setState(({ unseen }) => ({ unseen: unseen.slice(1) }));

const tries = new Map<string, number>();

/** Gives a member a temporary password. One that comes after the failure was told still counts. */
export async function renewPassword(id: string, holder: { name: string; email: string }) {
  const turn = (tries.get(id) ?? 0) + 1;
  tries.set(id, turn);
  const receive = (made: AccountCredentials) => {
    // A later try makes yet another one.
    if (tries.get(id) === turn) showCredentials({ ...made, ...holder });
  };
  const answer = await resetUserPassword(id, receive);
  if (answer.error === null) receive(answer.data);
  return answer;
}
