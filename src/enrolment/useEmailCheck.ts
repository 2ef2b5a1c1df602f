import { useEffect, useState } from 'react';

import { checkEmailExists } from '@/data/users';

const ADDRESS = /^[^\s@]+@[^\s@.]+(\.[^\s@.]+)+$/;
const PAUSE_MS = 500;

export type EmailCheck = {
  checking: boolean;
  /** While another address is checked, the answer for the former one; null without an answer. */
  taken: boolean | null;
};

/** Whether an account has this address already, asked once the typing pauses. */
export function useEmailCheck(typed: string): EmailCheck {
  const [answer, setAnswer] = useState<{ email: string; taken: boolean | null }>();
  const email = ADDRESS.test(typed.trim()) ? typed.trim() : null;

  useEffect(() => {
    if (email === null) return;
    let wanted = true;
    const timer = setTimeout(async () => {
      const taken = await checkEmailExists(email).catch(() => null);
      if (wanted) setAnswer({ email, taken });
    }, PAUSE_MS);
    return () => {
      wanted = false;
      clearTimeout(timer);
    };
  }, [email]);

  if (email === null) return { checking: false, taken: null };
  return { checking: answer?.email !== email, taken: answer?.taken ?? null };
}
