import type { ReactNode } from 'react';

import { useAuth } from '@/session/useAuth';

/** What comes up by itself: not over the form that asks for a password of one's own. */
export const AfterNewPassword = ({ children }: { children: ReactNode }) =>
  useAuth(({ profile }) => profile?.must_change_password) ? null : children;
