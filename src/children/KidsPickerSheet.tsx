/*
 * Draws a bottom sheet with one row per child: photo in a ring, name, class, today's status and a
 * mark on the selected one. It keeps no state of its own. A press hands the child's id to onPick,
 * and the owner decides what gets selected and when the sheet closes.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import type { MomentCounts } from '@/data/moments';
import { DayStatusLine } from '@/journal/DayStatusLine';
import type { DayStatus } from '@/journal/daySummary';
import { MomentRing } from '@/moments/MomentRing';
import { R, S, T } from '@/theme/tokens';
import { AnimatedPress, Avatar, BottomSheet, Icon, initialsOf, RowTexts } from '@/ui';

import type { ParentKid } from './parentKids';

type Props = {
  visible: boolean;
  onClose: () => void;
  kids: readonly ParentKid[];
  selectedId: string | null;
  /**
   * Keyed by child id, like moments. A child may have no entry in either, and its row is then
   * drawn without a status line.
   */
  todayStatus: Readonly<Record<string, DayStatus>>;
  moments: MomentCounts;
  onPick: (childId: string) => void;
};

/** Which of the children the app shows. */
export default function KidsPickerSheet({
  visible,
  onClose,
  kids,
  selectedId,
  todayStatus,
  moments,
  onPick,
}: Props) {
  const { t } = useTranslation();
  return (
    <BottomSheet visible={visible} onClose={onClose} title={t('parentMenu.mesEnfants')} atOnce>
      <View style={styles.list}>
        {kids.map((kid, index) => {
          // A null selectedId matches no child, so each row then shows the chevron. The same flag
          // is passed on to screen readers.
          const selected = kid.id === selectedId;
          // The line is drawn only for a status that carries a time. The presence check has to
          // come first, since "in" throws on undefined.
          const status = todayStatus[kid.id];
          // A child without an entry counts as 0 and 0, which gives the ring "none". A total of 3
          // with 1 unseen gives "unseen", and 3 with 0 unseen gives "seen".
          const { total = 0, unseen = 0 } = moments[kid.id] ?? {};
          return (
            <AnimatedPress
              key={kid.id}
              accessibilityRole="button"
              accessibilityState={{ selected }}
              scaleDown={0.98}
              onPress={() => onPick(kid.id)}
              style={[styles.row, index > 0 && styles.parted]}
            >
              <MomentRing
                state={total === 0 ? 'none' : unseen > 0 ? 'unseen' : 'seen'}
                size={54}
                gap={1.5}
              >
                <Avatar
                  uri={kid.photo_url}
                  initials={initialsOf(kid)}
                  size={46}
                  borderRadius={23}
                  color={T.indigo}
                />
              </MomentRing>
              <RowTexts oneLine title={kid.first_name} detail={kid.classLabel} />
              {status && 'time' in status && <DayStatusLine status={status} text={status.time} />}
              {selected ? (
                <Icon name="checkmark-circle" size={22} color={T.blue} />
              ) : (
                <Icon name="chevron-forward" size={18} color={T.g3} />
              )}
            </AnimatedPress>
          );
        })}
      </View>
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  list: { borderRadius: R.card, overflow: 'hidden', backgroundColor: T.bg },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 70,
    paddingHorizontal: 14,
    paddingVertical: 10,
  },
  parted: { borderTopWidth: S.separator, borderTopColor: T.separator },
});
