import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import { fetchFamiliesWithBalance, type FamilyWithBalance } from '@/data/balances';
import { mapped } from '@/data/result';
import { finds } from '@/i18n/fold';
import { inLine, leftToRight } from '@/i18n/leftToRight';
import { getSchoolId } from '@/session/useAuth';
import { T } from '@/theme/tokens';
import {
  EmptyState,
  Figure,
  LoadList,
  Pills,
  ScreenHeader,
  SearchField,
  SkeletonFilterChips,
  SkeletonSearchBox,
  SkeletonSec,
  useLoad,
  useOpen,
} from '@/ui';

import { thousands } from './amounts';
import {
  byBalance,
  FAMILY_STATES,
  familyName,
  type FamilyState,
  familyState,
  schoolBalance,
} from './familyBalances';
import { FamilyCard } from './parts/FamilyCard';
import { FamilySheet } from './parts/FamilySheet';

/** What each family owes the school, the most first. */
export function FacturationFamillesScreen() {
  const { t } = useTranslation();
  const openScreen = useOpen();
  const [state, setState] = useState<FamilyState | 'all'>('all');
  const [query, setQuery] = useState('');
  const [opened, setOpened] = useState<FamilyWithBalance | null>(null);
  const load = useLoad(
    () => mapped(fetchFamiliesWithBalance(getSchoolId()), (families) => families.sort(byBalance)),
    [],
  );
  const shown = useMemo(
    () =>
      load.data?.filter(
        (family) =>
          (state === 'all' || familyState(family) === state) && finds(query, familyName(family)),
      ),
    [load.data, state, query],
  );

  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('home.parFamille')} />
      <LoadList
        load={load}
        data={shown}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => <FamilyCard family={item} onOpen={setOpened} />}
        ListHeaderComponent={
          load.data && (
            <View style={styles.head}>
              <Figures families={load.data} />
              <SearchField
                placeholder={t('common.search')}
                value={query}
                onChangeText={setQuery}
                boxStyle={styles.search}
              />
              <States families={load.data} chosen={state} onChoose={setState} />
            </View>
          )
        }
        skeleton={
          <>
            <SkeletonSearchBox />
            <SkeletonFilterChips count={3} />
            <SkeletonSec cells={5} />
          </>
        }
        empty={<EmptyState icon="people-outline" title={t('home.aucuneFamille')} />}
      />
      <FamilySheet
        family={opened}
        onClose={() => setOpened(null)}
        onOpenInvoice={(invoiceId) => {
          setOpened(null);
          openScreen({ pathname: '/facturation-detail', params: { invoiceId } });
        }}
        onPay={(invoiceId) => {
          setOpened(null);
          openScreen({ pathname: '/facturation-paiement', params: { invoiceId } });
        }}
      />
    </View>
  );
}

type FamiliesProps = { families: readonly FamilyWithBalance[] };

function Figures({ families }: FamiliesProps) {
  const { t } = useTranslation();
  const { outstanding, recovered } = useMemo(() => schoolBalance(families), [families]);
  return (
    <View style={styles.figures}>
      <Figure value={families.length} label={t('parents.families')} color={T.blue} />
      <Figure
        value={thousands(outstanding)}
        label={t('home.impayes')}
        color={outstanding > 0 ? T.red : T.green}
      />
      <Figure
        value={leftToRight(`${recovered}%`)}
        label={t('facture.recouvrement')}
        color={T.green}
      />
    </View>
  );
}

type StatesProps = FamiliesProps & {
  chosen: FamilyState | 'all';
  onChoose: (state: FamilyState | 'all') => void;
};

function States({ families, chosen, onChoose }: StatesProps) {
  const { t } = useTranslation();
  const counted = (label: string, count: number) => (count > 0 ? inLine(label, count) : label);
  const states = Object.entries(FAMILY_STATES).map(([id, { label, color }]) => ({
    id: id as FamilyState,
    label: counted(t(label), families.filter((family) => familyState(family) === id).length),
    color,
  }));
  return (
    <Pills
      scrollable
      items={[{ id: 'all', label: counted(t('common.all'), families.length) }, ...states]}
      selected={chosen}
      onChange={onChoose}
    />
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  head: { gap: 12, marginBottom: 16 },
  figures: { flexDirection: 'row', gap: 8, marginHorizontal: 16 },
  search: { marginHorizontal: 16 },
});
