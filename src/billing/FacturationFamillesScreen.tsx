/*
 * Pages through the families and their balances under a head with the school's figures, a search
 * field and a pill per state. Figures and pill counts come from a totals load that ignores the
 * filter; state and settled query steer only the rows. A tapped family is kept here and shown in a
 * sheet, from which the user goes on to an invoice or to its payment.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import {
  type FamilyTotal,
  fetchFamilyPage,
  fetchFamilyTotals,
  type ListedFamily,
} from '@/data/balances';
import { inLine, leftToRight } from '@/i18n/leftToRight';
import { getSchoolId } from '@/session/useAuth';
import { T } from '@/theme/tokens';
import {
  EmptyState,
  Figure,
  LoadList,
  NextPage,
  Pills,
  ScreenHeader,
  SearchField,
  SkeletonFilterChips,
  SkeletonSearchBox,
  SkeletonSec,
  useLoad,
  useOpen,
  usePages,
  useSettled,
  withHead,
} from '@/ui';

import { thousands } from './amounts';
import { FAMILY_STATES, type FamilyState, schoolBalance } from './familyBalances';
import { FamilyCard } from './parts/FamilyCard';
import { FamilySheet } from './parts/FamilySheet';

/** What each family owes the school, the most first. */
export function FacturationFamillesScreen() {
  const { t } = useTranslation();
  const openScreen = useOpen();
  // 'all' is only a pill's id; the request gets null in its place.
  const [state, setState] = useState<FamilyState | 'all'>('all');
  const [search, setSearch] = useState('');
  // The field keeps the text as typed, and only the trimmed, settled text reaches the request.
  const query = useSettled(search.trim());
  // Keeps the row itself, not its id, so the sheet needs no request to open and shows the family
  // as it was listed at the tap. Null means closed.
  const [opened, setOpened] = useState<ListedFamily | null>(null);
  const totals = useLoad(async () => fetchFamilyTotals(getSchoolId()), []);
  // Only the id of last is relied on here, whatever else a row carries. State and query are the
  // dependencies because the request reads both; one left out would leave rows of an older filter
  // on screen.
  const families = usePages(
    async (limit, last?: { id: string }) =>
      fetchFamilyPage(getSchoolId(), { state: state === 'all' ? null : state, query }, limit, last),
    [state, query],
  );

  // Rows are held back until the totals are there. After that a change of filter leaves the head
  // standing, so the skeleton then draws the rows alone.
  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('home.parFamille')} />
      <LoadList
        load={withHead(totals, families.load)}
        data={totals.data && families.rows}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => <FamilyCard family={item} onOpen={setOpened} />}
        ListHeaderComponent={
          totals.data && (
            <View style={styles.head}>
              <Figures totals={totals.data} />
              <SearchField
                placeholder={t('common.search')}
                value={search}
                onChangeText={setSearch}
                boxStyle={styles.search}
              />
              <States totals={totals.data} chosen={state} onChoose={setState} />
            </View>
          )
        }
        ListFooterComponent={<NextPage {...families} />}
        onEndReached={families.loadMore}
        skeleton={
          <>
            {!totals.data && (
              <>
                <SkeletonSearchBox />
                <SkeletonFilterChips count={3} />
              </>
            )}
            <SkeletonSec cells={5} />
          </>
        }
        empty={<EmptyState icon="people-outline" title={t('home.aucuneFamille')} />}
      />
      <FamilySheet
        family={opened}
        onClose={() => setOpened(null)}
        onOpenInvoice={(invoiceId) => {
          // The sheet is closed before leaving; opened would otherwise stay set, and the sheet
          // would still be up on return if this screen stays mounted.
          setOpened(null);
          openScreen({ pathname: '/facturation-detail', params: { invoiceId } });
        }}
        onPay={(invoiceId) => {
          // Same order as for opening an invoice: close first, then go to the payment screen.
          setOpened(null);
          openScreen({ pathname: '/facturation-paiement', params: { invoiceId } });
        }}
      />
    </View>
  );
}

type TotalsProps = { totals: readonly FamilyTotal[] };

function Figures({ totals }: TotalsProps) {
  const { t } = useTranslation();
  // Worked out from the totals, not from the rows, so the figures neither grow with scrolling nor
  // shrink with a search.
  const { families, outstanding, recovered } = schoolBalance(totals);
  // The percentage passes through leftToRight so that number and sign keep their order in a
  // right-to-left language. What is outstanding turns red above 0 and is green otherwise.
  return (
    <View style={styles.figures}>
      <Figure value={families} label={t('parents.families')} color={T.blue} />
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

type StatesProps = TotalsProps & {
  chosen: FamilyState | 'all';
  onChoose: (state: FamilyState | 'all') => void;
};

/**
 * Builds one pill per entry of FAMILY_STATES, in that object's order, plus 'all' in front. It
 * keeps no state: the choice lives in the screen, which also needs it for the request.
 */
function States({ totals, chosen, onChoose }: StatesProps) {
  const { t } = useTranslation();
  // As a pill with 0 would say little, the count is added only above 0.
  const counted = (label: string, count: number) => (count > 0 ? inLine(label, count) : label);
  // Object.entries types its keys as plain strings, hence the cast. A state without a row in the
  // totals counts as 0: if the totals hold just one state with 4 families, that pill shows 4 and
  // the others their bare label.
  const states = Object.entries(FAMILY_STATES).map(([id, { label, color }]) => ({
    id: id as FamilyState,
    label: counted(t(label), totals.find(({ state }) => state === id)?.families ?? 0),
    color,
  }));
  // The count for 'all' comes from schoolBalance, like the first figure above, so the two cannot
  // disagree.
  return (
    <Pills
      scrollable
      filled
      items={[
        { id: 'all', label: counted(t('common.all'), schoolBalance(totals).families) },
        ...states,
      ]}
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
