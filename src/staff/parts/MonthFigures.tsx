/*
 * Sums up a month in four tiles, for presences, late arrivals, absences and hours, with the
 * average arrival and departure beneath. Nothing is calculated here beyond formatting the minutes:
 * the figures arrive finished. While they are undefined the tiles stand with empty values, and the
 * line of averages is absent.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import type { PresenceKpis } from '@/data/presenceDays';
import { inHours } from '@/i18n/dates';
import { ink, R, T } from '@/theme/tokens';
import { Icon, type IconName } from '@/ui';

/** What a month comes to; without figures the tiles keep their shape. */
export function MonthFigures({ figures }: { figures: PresenceKpis | undefined }) {
  const { t } = useTranslation();
  // The defaults cover missing figures, and an average that is null stays null. One known average
  // is enough to draw the line; if avgArrival is '08:12' and avgDeparture null, the second reads
  // as a dash.
  const { avgArrival = null, avgDeparture = null } = figures ?? {};
  // The minutes are formatted only once figures exist, so inHours is never called without a number
  // from them.
  return (
    <>
      <View style={styles.tiles}>
        <Kpi
          icon="checkmark-circle"
          color={T.green}
          val={figures?.present}
          lab={t('pointageStaff.kpiPresences')}
        />
        <Kpi icon="time" color={T.orange} val={figures?.late} lab={t('pointageStaff.kpiRetards')} />
        <Kpi
          icon="close-circle"
          color={T.red}
          val={figures?.absent}
          lab={t('pointageStaff.absents')}
        />
        <Kpi
          icon="hourglass"
          color={T.blue}
          val={figures && inHours(figures.totalMin)}
          lab={t('pointageStaff.kpiHeures')}
        />
      </View>
      {(avgArrival || avgDeparture) && (
        <View style={styles.averages}>
          <Average label={t('pointageStaff.arriveeMoyenne')} time={avgArrival} />
          <Average label={t('pointageStaff.departMoyen')} time={avgDeparture} />
        </View>
      )}
    </>
  );
}

/**
 * Undefined leaves the value blank, while 0 is drawn as '0': not known yet and none at all look
 * different.
 */
type KpiProps = { icon: IconName; color: string; val: number | string | undefined; lab: string };

/**
 * accessible joins icon, value and label into a single stop for a screen reader, so the number is
 * read with its meaning. Four tiles share the width, so the value shrinks to fit its one line and
 * the user's font scaling is capped: at 1.2 the 18-point value grows to 21.6 at most.
 */
const Kpi = ({ icon, color, val, lab }: KpiProps) => (
  <View accessible style={[styles.tile, { backgroundColor: `${color}15` }]}>
    <Icon name={icon} size={18} color={color} />
    <Text
      adjustsFontSizeToFit
      maxFontSizeMultiplier={1.2}
      numberOfLines={1}
      style={[styles.value, { color: ink(color) }]}
    >
      {val}
    </Text>
    <Text maxFontSizeMultiplier={1.1} numberOfLines={1} style={styles.label}>
      {lab}
    </Text>
  </View>
);

/**
 * The time is nested in the outer Text so that the two flow and wrap as one phrase.
 */
const Average = ({ label, time }: { label: string; time: string | null }) => (
  <Text style={styles.average}>
    {`${label} `}
    <Text style={styles.time}>{time ?? '—'}</Text>
  </Text>
);

/**
 * The value's minHeight equals its lineHeight of 24, which holds the space of an empty value and
 * keeps the tiles from jumping when figures arrive.
 */
const styles = StyleSheet.create({
  tiles: { flexDirection: 'row', gap: 8, marginHorizontal: 16 },
  tile: {
    flex: 1,
    alignItems: 'center',
    gap: 2,
    paddingHorizontal: 4,
    paddingVertical: 10,
    borderRadius: R.cell,
  },
  value: { minHeight: 24, fontSize: 18, lineHeight: 24, fontWeight: '800' },
  label: { fontSize: 12, color: T.secondary },
  averages: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'space-evenly',
    columnGap: 16,
    rowGap: 4,
    marginHorizontal: 16,
    marginTop: 12,
  },
  average: { fontSize: 14, color: ink(T.placeholder) },
  time: { fontWeight: '600', fontVariant: ['tabular-nums'], color: T.label },
});
