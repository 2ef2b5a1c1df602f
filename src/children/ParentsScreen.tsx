/*
 * Lists the school's families page by page, with a search and an account filter, and runs the
 * actions on a chosen family. The counts in the head and the rows are separate requests joined
 * into one load, whose reload is passed to the sheets that change something. One sheet value holds
 * both the family and the step it is at, so at most one of those four sheets is open; adding a
 * parent and editing a family have state of their own. New credentials are stored through
 * showCredentials and wait until each of these states is cleared.
 */
import { useCallback, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import type { Tables } from '@/data/database.types';
import {
  countParentAccounts,
  fetchParentAccountPage,
  type ParentAccount,
  toggleParentStatus,
  updateFamily,
} from '@/data/families';
import type { Answered } from '@/data/result';
import { showCredentials } from '@/session/newPasswords';
import { getSchoolId } from '@/session/useAuth';
import { T } from '@/theme/tokens';
import {
  Button,
  ConfirmSheet,
  EmptyState,
  Figure,
  IconButton,
  LoadList,
  NewCredentials,
  NextPage,
  Pills,
  ScreenHeader,
  SearchField,
  SkeletonFilterChips,
  SkeletonKpiRow,
  SkeletonSearchBox,
  SkeletonSec,
  useLoad,
  useOneAction,
  useOpen,
  usePages,
  useSettled,
  withHead,
} from '@/ui';

import { parentsOf } from './parentAccounts';
import { AccountCard } from './parts/AccountCard';
import { AccountSheet } from './parts/AccountSheet';
import { CreateAccountSheet } from './parts/CreateAccountSheet';
import { EditFamilySheet } from './parts/EditFamilySheet';
import { NewParentSheet } from './parts/NewParentSheet';
import { PasswordSheet } from './parts/PasswordSheet';

/**
 * An undefined hasAccount asks for families of both kinds. The ids are also the keys of the count
 * object in Filters, so a new filter needs an entry there; "as const" keeps them literal so that
 * the compiler can check it.
 */
const FILTERS = [
  { id: 'all', label: 'common.all', color: T.blue, hasAccount: undefined },
  { id: 'with_account', label: 'parents.withAccount', color: T.green, hasAccount: true },
  { id: 'no_account', label: 'parents.withoutAccount', color: T.orange, hasAccount: false },
] as const;
type Filter = (typeof FILTERS)[number];

/** For whom it is, and what it is about. */
type Sheet = { family: ParentAccount; name: 'family' | 'account' | 'password' | 'status' };

/** The school's families and who of them can sign in. */
export function ParentsScreen() {
  const { t } = useTranslation();
  const openScreen = useOpen();
  const [filter, setFilter] = useState<Filter>(FILTERS[0]);
  const [search, setSearch] = useState('');
  // Trimmed before it settles, so a space at either end does not make a different query.
  const query = useSettled(search.trim());
  // Holds the family as it was when its card was pressed. A reload of the list does not replace it
  // while a sheet is open.
  const [sheet, setSheet] = useState<Sheet | null>(null);
  const [adding, setAdding] = useState(false);
  // Apart from sheet, because the edit form works on the family row that AccountSheet hands over
  // after that sheet has been closed.
  const [edited, setEdited] = useState<Tables<'families'> | null>(null);
  // Depends on neither filter nor search, so the figures keep describing the whole school while
  // the rows are narrowed down.
  const counts = useLoad(async () => countParentAccounts(getSchoolId()), []);
  const { hasAccount } = filter;
  // Both the filter and the query belong in the dependencies, since the request is built from
  // them; without one, the rows of the former choice would stay.
  const families = usePages(
    async (limit, last?: { id: string }) =>
      fetchParentAccountPage(getSchoolId(), { hasAccount, query }, limit, last),
    [hasAccount, query],
  );
  const load = withHead(counts, families.load);
  // While an action runs, "running" is not null; the confirmation uses that for its loading state
  // and to refuse being closed.
  const { running, run } = useOneAction({ reload: load.reload, reloadAlways: true });

  // Kept stable so that the cards get the same onOpen in each render. The state setter never
  // changes, hence no dependencies.
  const openFamily = useCallback(
    (family: ParentAccount) => setSheet({ family, name: 'family' }),
    [],
  );
  // Gives the family to the one sheet that is open and null to the others, which keeps them
  // closed. With the name "account", about('account') is the family and about('password') is null.
  const about = (name: Sheet['name']) => (sheet?.name === name ? sheet.family : null);
  // Moves on to another sheet for the same family in a single state change. The sheet value is
  // never null in between, so waiting credentials do not slip in halfway.
  const next = (name: Sheet['name']) => () => sheet && setSheet({ ...sheet, name });
  const close = () => setSheet(null);

  // Only an account that is "actif" gets blocked; with any other status the same confirmation
  // activates it. Message, button colour and the new status all follow from this one value.
  const blocking = about('status')?.user_status === 'actif';
  const switchAccount = () => {
    // A family without an account has no user to switch, so nothing is sent.
    const userId = sheet?.family.parent_user_id;
    if (!userId) return;
    // Closing is chained to the end of the action. If it came earlier, the confirmation would
    // vanish along with its loading state.
    run('status', () => toggleParentStatus(userId, blocking ? 'bloque' : 'actif'), {
      success: t(blocking ? 'home.compteDesactive' : 'home.compteReactive'),
    }).then(close);
  };

  // The list gets no rows until the counts are there, so head and rows appear together. Once they
  // are, the skeleton leaves out the head's placeholders: a new filter or query then puts
  // placeholders for the rows alone below the real search field.
  return (
    <View style={styles.screen}>
      <ScreenHeader
        title={t('parents.title')}
        right={
          <IconButton
            icon="person-add"
            label={t('parents.addParent')}
            size={22}
            onPress={() => setAdding(true)}
          />
        }
      />
      <LoadList
        load={load}
        data={counts.data && families.rows}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => <AccountCard family={item} onOpen={openFamily} />}
        ListHeaderComponent={
          counts.data && (
            <View style={styles.head}>
              <Button
                icon="person-add"
                label={t('parents.addParent')}
                onPress={() => setAdding(true)}
                style={styles.inset}
              />
              <SearchField
                placeholder={t('common.search')}
                value={search}
                onChangeText={setSearch}
                boxStyle={styles.inset}
              />
              <Filters counts={counts.data} chosen={filter} onChoose={setFilter} />
            </View>
          )
        }
        ListFooterComponent={<NextPage {...families} />}
        onEndReached={families.loadMore}
        skeleton={
          <>
            {!counts.data && (
              <>
                <SkeletonSearchBox />
                <SkeletonFilterChips count={3} />
                <SkeletonKpiRow />
              </>
            )}
            <SkeletonSec cells={5} />
          </>
        }
        empty={<EmptyState icon="people-outline" title={t('home.aucuneFamille')} />}
      />

      <AccountSheet
        family={about('family')}
        onClose={close}
        onOpenChild={(id) => {
          // This screen can stay mounted beneath the child's page, so a sheet left open would
          // still be there on the way back.
          close();
          openScreen({ pathname: '/enfant', params: { id } });
        }}
        onCreateAccount={next('account')}
        onResetPassword={next('password')}
        onSwitch={next('status')}
        onEdit={(family) => {
          // The family comes in as an argument, so clearing the sheet does not lose it. React
          // applies both changes together, and waiting credentials see no gap.
          close();
          setEdited(family);
        }}
      />
      <NewParentSheet
        visible={adding}
        onClose={() => setAdding(false)}
        reload={load.reload}
        onOpened={(given, parents) => {
          // The credentials wait as long as this flag is set, so it has to be cleared for them to
          // appear.
          setAdding(false);
          showCredentials({ ...given, name: parentsOf(parents) });
        }}
      />
      <CreateAccountSheet
        family={about('account')}
        onClose={close}
        reload={load.reload}
        onOpened={(given, family) => {
          // Clears the sheet for the same reason; the family for the name comes from the callback
          // and not from the cleared state.
          close();
          showCredentials({ ...given, name: parentsOf(family) });
        }}
      />
      <PasswordSheet family={about('password')} onClose={close} />
      <EditFamilySheet
        family={edited}
        fields={[
          ['father_name', t('home.nomPere')],
          ['mother_name', t('home.nomMere')],
          ['phone_primary', t('home.telephonePere')],
          ['phone_secondary', t('home.telephoneMere')],
          ['email', t('profil.email')],
          ['address', t('home.adresse')],
          ['city', t('home.ville')],
        ]}
        onClose={() => setEdited(null)}
        save={updateFamily}
        reload={load.reload}
        message={t('profil.profilMisAJour')}
      />
      <ConfirmSheet
        visible={about('status') !== null}
        onClose={() => running === null && close()}
        message={
          sheet
            ? t(blocking ? 'parents.confirmDeactivate' : 'parents.confirmActivate', {
                name: parentsOf(sheet.family),
              })
            : ''
        }
        confirmColor={blocking ? T.red : T.green}
        loading={running !== null}
        onConfirm={switchAccount}
      />
      <NewCredentials waits={sheet !== null || adding || edited !== null} />
    </View>
  );
}

type FiltersProps = {
  counts: Answered<typeof countParentAccounts>;
  chosen: Filter;
  onChoose: (filter: Filter) => void;
};

/** How many there are of each, whatever is looked for. */
function Filters({ counts: { families, with_account }, chosen, onChoose }: FiltersProps) {
  const { t } = useTranslation();
  // Families without an account are not counted by the server but worked out here: 40 families of
  // which 25 have an account leave 15.
  const count = { all: families, with_account, no_account: families - with_account };
  // The pills are built from FILTERS, so the lookup by id finds its filter each time and the
  // non-null assertion holds. The figures below repeat the same counts, with "families" in place
  // of the label "all".
  return (
    <>
      <Pills
        scrollable
        filled
        items={FILTERS.map(({ id, label, color }) => ({
          id,
          color,
          label: `${t(label)} ${count[id]}`,
        }))}
        selected={chosen.id}
        onChange={(id) => onChoose(FILTERS.find((filter) => filter.id === id)!)}
      />
      <View style={[styles.figures, styles.inset]}>
        {FILTERS.map(({ id, label, color }) => (
          <Figure
            key={id}
            value={count[id]}
            label={t(id === 'all' ? 'parents.families' : label)}
            color={color}
          />
        ))}
      </View>
    </>
  );
}

/**
 * The head has no side margin of its own: the button, search field and figures each take the
 * inset, while the scrolling pills run the full width.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  head: { gap: 12, marginBottom: 16 },
  inset: { marginHorizontal: 16 },
  figures: { flexDirection: 'row', gap: 8 },
});
