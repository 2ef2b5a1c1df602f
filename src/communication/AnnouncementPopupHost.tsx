/*
 * Decides when the popup appears and carries out what the reader does with it. Focus and the app's
 * return to the foreground both start a check, which passes the snooze, the fetch and the
 * freshness test before anything is shown. A ref holds the state that a running check must read up
 * to date, next to the state that draws.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import { AppState } from 'react-native';

import {
  type AnnouncementPopupData,
  fetchAnnouncementPopup,
  markAnnouncementsSeen,
} from '@/data/announcements';
import { isParent } from '@/session/roles';
import { useAuth } from '@/session/useAuth';
import { AnnouncementPopup, ByItself, useOpen, useSchoolBrand } from '@/ui';

import { firstFresh, isPutOff, putOff } from './popup';

type Props = {
  /** True until the first check has ended, and while the popup is shown. */
  onActiveChange?: (active: boolean) => void;
  /** Called once their notices are read too. */
  onSeen: () => void;
};

/** Presents the announcements that the person has not seen yet, on the home that draws it. */
export default function AnnouncementPopupHost({ onActiveChange, onSeen }: Props) {
  const openScreen = useOpen();
  const school = useSchoolBrand();
  const userId = useAuth(({ profile }) => profile?.id);
  const toParent = useAuth(({ profile }) => isParent(profile?.role_name ?? ''));
  const [popup, setPopup] = useState<(AnnouncementPopupData & { first: string }) | null>(null);
  const [visible, setVisible] = useState(false);
  const [checked, setChecked] = useState(false);
  // Read and changed in place by the async check, where values from a render could be out of date.
  const current = useRef({ checking: false, focused: false, visible: false });

  // Ref and state must change together, or a check could start over a popup that is still open.
  const show = (shown: boolean) => {
    current.current.visible = shown;
    setVisible(shown);
  };
  const check = useCallback(async () => {
    const now = current.current;
    // Focus and foreground can come close together; the flag lets only one check run.
    if (!userId || now.checking || now.visible) return;
    now.checking = true;
    try {
      if (await isPutOff(userId)) return;
      const { data } = await fetchAnnouncementPopup(5);
      const first = data && firstFresh(data.items, Date.now());
      // The person may have left the screen during the fetch.
      if (!first || !now.focused) return;
      setPopup({ ...data, first: first.id });
      now.visible = true;
      setVisible(true);
    } catch {
      // Nobody waits for it: the next visit asks again.
    } finally {
      now.checking = false;
      // Also reached after an early return or a failure inside the try, so whoever waits for the
      // first check is released.
      setChecked(true);
    }
  }, [userId]);

  useFocusEffect(
    useCallback(() => {
      // The object in the ref is never replaced, so the cleanup changes the same one.
      const now = current.current;
      now.focused = true;
      check();
      const changes = AppState.addEventListener('change', (state) => {
        if (state === 'active') check();
      });
      return () => {
        now.focused = false;
        changes.remove();
      };
    }, [check]),
  );

  const active = !checked || visible;
  // Reports on a change of active only; a new callback from the parent does not cause a report.
  const report = useEffectEvent(() => onActiveChange?.(active));
  useEffect(() => report(), [active]);

  if (!popup || !userId) return null;
  const unseen = popup.items.filter(({ seen }) => !seen).map(({ id }) => id);
  // Failures end here, so what follows the marking still runs.
  const markSeen = () => markAnnouncementsSeen(unseen).catch(() => {});
  return (
    <ByItself layer="announcement" due={visible}>
      {(shown) => (
        <AnnouncementPopup
          visible={shown}
          items={popup.items}
          initialId={popup.first}
          unseenCount={unseen.length}
          brand={school}
          viewerIsParent={toParent}
          onOpen={(id) => {
            markSeen();
            show(false);
            openScreen({ pathname: '/annonce-detail', params: { id } });
          }}
          onClose={() => {
            // Waits for the marking, so that a count made in onSeen comes after it.
            void markSeen().then(onSeen);
            show(false);
          }}
          onRemindLater={() => {
            putOff(userId, popup.snooze);
            show(false);
          }}
        />
      )}
    </ByItself>
  );
}
