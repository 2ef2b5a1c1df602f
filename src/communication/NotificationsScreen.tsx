/*
 * Loads the notifications of the signed-in user and lets them be opened, marked as read and
 * deleted. The rows live in one list held by useLoad, and every change to them goes through its
 * update. Opening and deleting change the list before the backend answers and undo the change on
 * an error, whereas marking all waits for the answer.
 */
import type { Href } from 'expo-router';
import { useCallback, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';

import { localDay } from '@/data/day';
import { errorText } from '@/data/errors';
import {
  deleteNotification,
  fetchNotifications,
  markAllNotificationsRead,
  markNotificationRead,
} from '@/data/notifications';
import { fetchReminderConfig } from '@/data/reminders';
import { isParent } from '@/session/roles';
import { getSchoolId, getUserId, useAuth } from '@/session/useAuth';
import { ink, T } from '@/theme/tokens';
import {
  EmptyState,
  Icon,
  LoadList,
  ScreenHeader,
  showToast,
  SkeletonSec,
  useLoad,
  useNow,
  useOpen,
} from '@/ui';

import { type AppNotification, notificationTarget } from './notification';
import { NotificationRow } from './parts/NotificationRow';

/** Some schools keep their invoices from the parents' app. */
async function fetchMine(userId: string, parent: boolean) {
  // Only parents cost this extra read. If it fails, data is null, the comparison with false does
  // not hold and the invoices stay in the list.
  const config = parent ? (await fetchReminderConfig(getSchoolId())).data : null;
  return fetchNotifications(userId, config?.parent_billing_visible === false);
}

/**
 * Compares the timestamps as text, which follows time as long as they share one format and offset:
 * 2027-01-02 comes before 2027-01-01.
 */
const newestFirst = (a: AppNotification, b: AppNotification) =>
  b.created_at.localeCompare(a.created_at);

/** What the bell rang for. */
export function NotificationsScreen() {
  const { t } = useTranslation();
  const openScreen = useOpen();
  const me = useAuth(({ profile }) => profile?.id ?? '');
  const parent = useAuth(({ profile }) => isParent(profile?.role_name ?? ''));
  const today = useNow(localDay);
  const list = useLoad(() => fetchMine(me, parent), [me, parent]);
  const { data: rows, update } = list;

  // Reading the rows inside update rather than from the render keeps them out of the dependencies,
  // so a changed list does not by itself make a new callback.
  const open = useCallback(
    async ({ id, is_read, action_url }: AppNotification) => {
      // Touches just the row with this id in the current list, so changes made to other rows
      // during the call survive.
      const show = (read: boolean) =>
        update((now) => now.map((row) => (row.id === id ? { ...row, is_read: read } : row)));
      const target = notificationTarget(action_url);
      if (target) openScreen(target as Href);
      // Checked after the navigation: a notification already read still opens its screen, but is
      // not marked a second time.
      if (is_read) return;
      show(true);
      const { error } = await markNotificationRead(id);
      // Back to unread, without a toast, as the user may already be on the target screen.
      if (error !== null) show(false);
    },
    [openScreen, update],
  );

  const remove = useCallback(
    async (notification: AppNotification) => {
      update((now) => now.filter(({ id }) => id !== notification.id));
      const { error } = await deleteNotification(notification.id);
      if (error === null) return;
      // The list may have changed during the call, so the row is added to the current one and
      // sorted into its place by date.
      update((now) => [...now, notification].sort(newestFirst));
      showToast(errorText(error), 'error');
    },
    [update],
  );

  return (
    <GestureHandlerRootView style={styles.screen}>
      <ScreenHeader
        title={t('profil.notifications')}
        right={
          rows?.some(({ is_read }) => !is_read) && (
            <ReadAll
              onDone={() => update((now) => now.map((row) => ({ ...row, is_read: true })))}
            />
          )
        }
      />
      <LoadList
        load={list}
        data={rows}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => (
          <NotificationRow notification={item} today={today} onOpen={open} onDelete={remove} />
        )}
        skeleton={<SkeletonSec cells={5} />}
        empty={
          <EmptyState
            icon="notifications-off-outline"
            title={t('notif.aucune')}
            subtitle={t('notif.aucuneDesc')}
          />
        }
        contentContainerStyle={rows?.length ? styles.rows : undefined}
      />
    </GestureHandlerRootView>
  );
}

/**
 * Shown only while some row is unread, so onDone makes the button disappear.
 */
function ReadAll({ onDone }: { onDone: () => void }) {
  const { t } = useTranslation();
  const [marking, setMarking] = useState(false);

  const mark = async () => {
    if (marking) return;
    setMarking(true);
    const { data: count, error } = await markAllNotificationsRead(getUserId());
    // Released before the error is looked at, so that a failed attempt can be repeated.
    setMarking(false);
    if (error !== null) return showToast(errorText(error), 'error');
    onDone();
    // The number is put in front of the text, and count also picks the plural form. With 0 the
    // rows still turn read, but no toast appears.
    if (count > 0) showToast(`${count} ${t('notif.marquesLues', { count })}`);
  };
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityState={{ busy: marking }}
      hitSlop={12}
      onPress={mark}
      style={({ pressed }) => [styles.readAll, (pressed || marking) && styles.dimmed]}
    >
      <Icon name="checkmark-done" size={18} color={T.blue} />
      <Text maxFontSizeMultiplier={1.3} style={styles.readAllText}>
        {t('notif.toutMarquerLu')}
      </Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  rows: { paddingTop: 0 },
  readAll: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  dimmed: { opacity: 0.5 },
  readAllText: { fontSize: 15, fontWeight: '600', color: ink(T.blue) },
});
