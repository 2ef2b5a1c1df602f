/*
 * Lets the user choose a month in a bottom sheet, one year at a time. The year on view is local
 * state and moves with the arrows, while the chosen month belongs to the parent and changes only
 * through `onMonth`. A press on a month doesn't call `onClose`, so closing the sheet afterwards is
 * up to the parent.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { inWords } from '@/i18n/dates';
import { R, T } from '@/theme/tokens';
import { BottomSheet, StepBar } from '@/ui';

type Props = {
  visible: boolean;
  onClose: () => void;
  /** "yyyy-MM", as the months below. */
  month: string;
  /**
   * The last month that can be chosen; later ones are shown faint and don't react.
   */
  latest: string;
  onMonth: (month: string) => void;
};

export const MonthPicker = ({ visible, onClose, ...choice }: Props) => {
  const { t } = useTranslation();
  return (
    <BottomSheet visible={visible} onClose={onClose} title={t('pointageStaff.choisirMois')}>
      <Months {...choice} />
    </BottomSheet>
  );
};

/** Opens anew at the year of the month that is shown. */
function Months({ month, latest, onMonth }: Omit<Props, 'visible' | 'onClose'>) {
  useTranslation(); // The months' names follow the language.
  // Read only when this component mounts: a later change of `month` moves the highlight but not
  // the year.
  const [year, setYear] = useState(Number(month.slice(0, 4)));
  // The label names the year the arrow leads to: from 2030, back reads "2029".
  const step = (by: 1 | -1) => ({ label: String(year + by), onPress: () => setYear(year + by) });
  // Forward ends at the year of `latest`; back has no limit.
  return (
    <>
      <StepBar back={step(-1)} forward={step(1)} atEnd={year >= Number(latest.slice(0, 4))}>
        <Text style={styles.year}>{year}</Text>
      </StepBar>
      <View style={styles.months}>
        {Array.from({ length: 12 }, (_, index) => {
          // The index starts at 0 and the months at 1, so index 8 in 2030 gives "2030-09".
          const id = `${year}-${String(index + 1).padStart(2, '0')}`;
          const chosen = id === month;
          // Comparing as text follows the calendar only because the months are padded: "2030-09"
          // comes before "2030-10", whereas "2030-9" would come after it.
          const ahead = id > latest;
          return (
            <Pressable
              key={id}
              accessibilityRole="button"
              accessibilityState={{ selected: chosen, disabled: ahead }}
              disabled={ahead}
              onPress={() => onMonth(id)}
              style={({ pressed }) => [
                styles.month,
                chosen && styles.chosen,
                (pressed || ahead) && styles.faint,
              ]}
            >
              <Text style={[styles.name, chosen && styles.chosenName]}>{inWords(id, 'MMM')}</Text>
            </Pressable>
          );
        })}
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  year: { fontSize: 18, fontWeight: '700', color: T.label },
  months: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, marginTop: 8 },
  month: {
    flexGrow: 1,
    flexBasis: '30%',
    minHeight: 48,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: R.cell,
    backgroundColor: T.bg,
  },
  chosen: { backgroundColor: T.blue },
  faint: { opacity: 0.35 },
  name: { fontSize: 15, textTransform: 'capitalize', color: T.label },
  chosenName: { fontWeight: '700', color: T.card },
});
