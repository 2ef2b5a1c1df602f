/*
 * Lists, counts, marks and deletes a user's notifications. The hideBilling switch acts on the list
 * and on the unread count alike, so the two agree on what is left out.
 */
import { i18n } from '@/i18n';

import { type Language, wordNotice } from '../../supabase/functions/_shared/notices.ts';

import { supabase } from './client';
import { deleteOnce } from './once';
import { counted, done, mapped, wrap } from './result';

const MOST = 50;
const BILLING = 'facturation';

/** A notification opens screens of the app, never an address elsewhere. */
export const isAppScreen = (path: string) => /^\/(\(tabs\)(\/|$)|\(screens\)\/)/.test(path);

/** In the reader's language. */
export const fetchNotifications = (userId: string, hideBilling = false) => {
  // Newest first, so the limit drops the oldest.
  const rows = supabase
    .from('notifications')
    .select()
    .eq('user_id', userId)
    .order('created_at', { ascending: false })
    .limit(MOST);
  // The worded fields are spread last and replace the stored ones of the same name, so a change of
  // language also applies to old notices.
  return mapped(wrap(hideBilling ? rows.neq('module', BILLING) : rows), (notices) =>
    notices.map((notice) => ({ ...notice, ...wordNotice(notice, i18n.language as Language) })),
  );
};

export const countUnreadNotifications = (userId: string, hideBilling = false) => {
  // Asks for the number without fetching rows. It is not capped at MOST and can exceed the length
  // of the list.
  const unread = supabase
    .from('notifications')
    .select('id', { count: 'exact', head: true })
    .eq('user_id', userId)
    .eq('is_read', false);
  return counted(hideBilling ? unread.neq('module', BILLING) : unread);
};

export const markNotificationRead = (notificationId: string) =>
  done(supabase.rpc('mark_notification_read', { p_notification_id: notificationId }));

export const markAllNotificationsRead = (userId: string) =>
  wrap(supabase.rpc('mark_all_notifications_read', { p_user_id: userId }));

export const deleteNotification = (notificationId: string) =>
  deleteOnce('notifications', notificationId);

export const deleteAllNotifications = (userId: string) =>
  done(supabase.from('notifications').delete().eq('user_id', userId));
