/*
 * Lists the school's years, the active one apart from the others, and opens one shared sheet to
 * change a year or add one. Rows and the add button all go through `edit`, which chooses the year
 * and shows the sheet. The sheet also gets the loader's reload, so that the list can be fetched
 * again after a change. The second button leads to the screen about closing a year.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import { fetchSchoolYears, type SchoolYear } from '@/data/schoolYears';
import { getSchoolId } from '@/session/useAuth';
import { T } from '@/theme/tokens';
import {
  Button,
  EmptyState,
  LoadScroll,
  ScreenHeader,
  Sec,
  SkeletonSec,
  useLoad,
  useOpen,
} from '@/ui';

import { YearRow } from './parts/YearRow';
import { YearSheet } from './parts/YearSheet';

/** The school's years. None is begun or closed here: that is done with all children in view. */
export function ParametresAnneeScolaireScreen() {
  const { t } = useTranslation();
  const open = useOpen();
  const load = useLoad(async () => fetchSchoolYears(getSchoolId()), []);
  // Null means a new year, so it cannot also mean that the sheet is closed; `editing` says that.
  // Closing leaves this value alone, so the sheet keeps its content until the next call of `edit`.
  const [edited, setEdited] = useState<SchoolYear | null>(null);
  const [editing, setEditing] = useState(false);
  // Both values are set in one press, which React applies in one render: the sheet does not open
  // on the year chosen before.
  const edit = (year: SchoolYear | null) => {
    setEdited(year);
    setEditing(true);
  };

  // isEmpty answers false even for an empty list, because the content below has its own empty
  // state and must still offer the add button.
  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('anneeScolaire.title')} />
      <LoadScroll
        load={load}
        isEmpty={() => false}
        skeleton={
          <>
            <SkeletonSec cells={3} />
            <SkeletonSec cells={2} />
          </>
        }
      >
        {(years) => {
          // The split relies on at most one active year: `find` takes the first, while the filter
          // below drops all that are active. From one active and two archived years come one row
          // above and two below.
          const active = years.find(({ status }) => status === 'active');
          const others = years.filter(({ status }) => status !== 'active');
          return (
            <>
              {active ? (
                <Sec title={t('anneeScolaire.active')}>
                  <YearRow last year={active} onPress={() => edit(active)} />
                </Sec>
              ) : (
                <EmptyState icon="calendar-outline" title={t('anneeScolaire.aucune')} />
              )}
              {others.length > 0 && (
                <Sec title={t('anneeScolaire.archivees')}>
                  {others.map((year, index) => (
                    <YearRow
                      key={year.id}
                      year={year}
                      last={index === others.length - 1}
                      onPress={() => edit(year)}
                    />
                  ))}
                </Sec>
              )}
              <View style={styles.actions}>
                <Button
                  icon="add"
                  label={t('anneeScolaire.nouvelleAnnee')}
                  onPress={() => edit(null)}
                  style={styles.action}
                />
                <Button
                  icon="archive-outline"
                  label={t('anneeScolaire.cloture')}
                  color={T.card}
                  textColor={T.blue}
                  onPress={() => open('/annee-scolaire')}
                  style={styles.action}
                />
              </View>
            </>
          );
        }}
      </LoadScroll>
      <YearSheet
        visible={editing}
        year={edited}
        onClose={() => setEditing(false)}
        reload={load.reload}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  actions: { flexDirection: 'row', gap: 12, marginHorizontal: 16 },
  action: { flex: 1 },
});
