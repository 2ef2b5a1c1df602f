/*
 * Shows today's presence rate and average arrival, then the children who are often absent this
 * month. The class day comes from the parent, while the monthly counts are loaded here. The list
 * needs both: the children come from the day, their numbers from the counts, and a press on a row
 * hands that child to the parent.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import { fetchMonthlyAbsenceCounts } from '@/data/attendance';
import type { Student } from '@/data/students';
import { getSchoolId } from '@/session/useAuth';
import { T } from '@/theme/tokens';
import {
  Cell,
  EmptyState,
  KpiCard,
  LoadScroll,
  LoadStates,
  nameOf,
  Sec,
  SkeletonSec,
  useLoad,
  withRest,
} from '@/ui';

import { averageArrival, oftenAbsent, presenceRate } from '../classDay';
import type { ClassDayLoad } from '../useClassDay';

type Props = { load: ClassDayLoad; today: string; onOpen: (child: Student) => void };

export function StatsView({ load, today, onOpen }: Props) {
  const { t } = useTranslation();
  // Expects a date that starts with a four-digit year, a dash and a two-digit month, and keeps
  // those seven characters. The result is the same all month, so a new day does not load the
  // counts again.
  const month = today.slice(0, 7);
  const counts = useLoad(async () => fetchMonthlyAbsenceCounts(getSchoolId(), month), [month]);
  // The outer scroll gets both loads joined, but the section below follows the counts alone, with
  // its own shorter skeleton.
  return (
    <LoadScroll
      load={withRest(load, counts)}
      skeleton={<SkeletonSec cells={8} />}
      contentContainerStyle={styles.content}
    >
      {({ days, attendance }) => (
        <>
          <View style={styles.figures}>
            <KpiCard
              icon="pie-chart-outline"
              value={presenceRate(days)}
              label={`${t('pointage.tauxPresence')}\n${t('common.today')}`}
              color={T.green}
              bg={`${T.green}15`}
            />
            <KpiCard
              icon="time-outline"
              value={averageArrival(attendance)}
              label={`${t('pointage.heureMoy')}\n${t('pointage.arrivee')}`}
              color={T.blue}
              bg={`${T.blue}15`}
            />
          </View>
          <Sec title={t('pointage.absencesFrequentes')}>
            <LoadStates load={counts} skeleton={<SkeletonSec cells={3} />}>
              {(byChild) => {
                // Only the children of this class day are passed in, so the rows can be no others,
                // whatever the counts contain.
                const rows = oftenAbsent(
                  days.map(({ child }) => child),
                  byChild,
                );
                // Reached only once the counts are there, so the notice of no absences cannot
                // appear while they load.
                if (rows.length === 0) {
                  return (
                    <EmptyState
                      icon="checkmark-circle-outline"
                      title={t('common.noData')}
                      subtitle={t('pointage.aucuneAbsence')}
                    />
                  );
                }
                // The final row is marked by its index: 2 when there are three rows.
                return rows.map(({ child, count }, index) => (
                  <Cell
                    key={child.id}
                    icon="person-outline"
                    iconBg={`${T.red}12`}
                    iconColor={T.red}
                    title={nameOf(child)}
                    subtitle={t('pointage.absencesCeMois', { count })}
                    last={index === rows.length - 1}
                    onPress={() => onOpen(child)}
                  />
                ));
              }}
            </LoadStates>
          </Sec>
        </>
      )}
    </LoadScroll>
  );
}

const styles = StyleSheet.create({
  content: { paddingTop: 4 },
  figures: { flexDirection: 'row', gap: 10, marginHorizontal: 16, marginBottom: 20 },
});
