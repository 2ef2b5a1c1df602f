/*
 * Lists today's entries from a load that the parent owns, in the order latestArrivals gives them.
 * The state of each entry then picks its icon, colour, time and label, so these agree within a
 * row. LoadScroll calls the inner function with the data and takes the skeleton to show before
 * that.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { ink, S, T } from '@/theme/tokens';
import { EmptyState, IconTile, LoadScroll, Sec, SkeletonSec } from '@/ui';

import { latestArrivals, stateOf } from '../classDay';
import type { ClassDayLoad } from '../useClassDay';
import { STATES } from './states';

/**
 * Keyed by the states that stateOf returns. The constant assertion keeps the exact icon names in
 * the type, where plain strings would be too wide.
 */
const ICONS = {
  arrived: 'enter-outline',
  left: 'exit-outline',
  absent: 'close-circle-outline',
  expected: 'time-outline',
} as const;

/** Who has come today, the latest first, and when they left. */
export function HistoryView({ load }: { load: ClassDayLoad }) {
  const { t } = useTranslation();
  return (
    <LoadScroll
      load={load}
      skeleton={<SkeletonSec cells={8} />}
      contentContainerStyle={styles.content}
    >
      {({ attendance }) => {
        // Both the empty notice and the rows use this list, not the raw attendance, so the notice
        // matches what is drawn.
        const entries = latestArrivals(attendance);
        return (
          <Sec title={t('common.today')}>
            {entries.length === 0 && <EmptyState icon="time-outline" title={t('common.noData')} />}
            {entries.map((entry, index) => {
              const state = stateOf(entry);
              const { color, badge } = STATES[state];
              // Who has left shows the departure time, the others the arrival time; an absent
              // child gets a dash below instead. The label follows the same choice: 'arrived' is
              // labelled as an arrival, since that is the time beside it, and the other states use
              // their badge.
              const time = state === 'left' ? entry.check_out : entry.check_in;
              return (
                <View key={entry.student_id} style={[styles.row, index > 0 && styles.parted]}>
                  <IconTile icon={ICONS[state]} color={color} size={34} />
                  <Text style={styles.name}>{entry.student_name}</Text>
                  <View style={styles.end}>
                    <Text style={[styles.time, { color: ink(color) }]}>
                      {state === 'absent' ? '—' : time}
                    </Text>
                    <Text style={styles.label}>
                      {t(state === 'arrived' ? 'pointage.arrivee' : badge)}
                    </Text>
                  </View>
                </View>
              );
            })}
          </Sec>
        );
      }}
    </LoadScroll>
  );
}

const styles = StyleSheet.create({
  content: { paddingTop: 4 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 56,
    paddingHorizontal: 14,
    paddingVertical: 8,
  },
  parted: { borderTopWidth: S.separator, borderTopColor: T.separator },
  name: { flex: 1, fontSize: 16, color: T.label },
  end: { alignItems: 'flex-end' },
  time: { fontSize: 16, fontWeight: '700' },
  label: { fontSize: 12, color: ink(T.placeholder) },
});
