/*
 * Lists the staff under role chips and a search field, and opens a sheet on one member to edit,
 * reset the password or block the account. The member state decides whether that sheet is open; a
 * tapped card sets it, and so does the memberId route parameter once the staff has loaded.
 * Blocking asks again in a second sheet on top, which closes on success and shows the reason on
 * failure. New credentials wait until no member is set, so each path that should lead to them has
 * to clear it.
 */
import { useLocalSearchParams } from 'expo-router';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import { fetchRoleCounts, fetchStaff, toggleStaffStatus } from '@/data/staff';
import { renewPassword } from '@/session/newPasswords';
import { getSchoolId, getUserId } from '@/session/useAuth';
import { T } from '@/theme/tokens';
import {
  ConfirmSheet,
  EmptyState,
  LoadList,
  nameOf,
  NewCredentials,
  ScreenHeader,
  SearchField,
  SkeletonFilterChips,
  SkeletonSec,
  useLoad,
  useOneAction,
  useOpen,
} from '@/ui';

import { findMembers, headcount, type Member, roleLook } from './members';
import { CountChips } from './parts/CountChips';
import { MemberCard } from './parts/MemberCard';
import { MemberSheet } from './parts/MemberSheet';

/**
 * Chip id for no role filter. It shares one set of ids with the role names, so it must never equal
 * one of them.
 */
const EVERYBODY = '';
/** A sheet slides away before the next thing opens. */
const SHEET_MS = 300;

/** The school's staff: who they are, how to reach them, and their accounts. */
export function PersonnelAnnuaireScreen() {
  const { t } = useTranslation();
  const openScreen = useOpen();
  const { memberId } = useLocalSearchParams<{ memberId?: string }>();
  const load = useLoad(
    () => ({ staff: fetchStaff(getSchoolId()), roles: fetchRoleCounts(getSchoolId()) }),
    [],
  );
  const [role, setRole] = useState(EVERYBODY);
  const [query, setQuery] = useState('');
  const [member, setMember] = useState<Member | null>(null);
  const [asking, setAsking] = useState(false);
  const [problem, setProblem] = useState<string | null>(null);
  // The reason for a refusal goes to the problem state, which the question sheet prints under its
  // question.
  const { running, run } = useOneAction({
    reload: load.reload,
    reloadAlways: true,
    tell: setProblem,
  });
  // Kept apart from the toggle, so a running reset marks only its own button and its errors do not
  // land in the question sheet.
  const reset = useOneAction();

  // Before the first answer staff stays undefined, which keeps "not loaded" apart from "nobody",
  // while roles can already be mapped as an empty list.
  const { staff, roles = [] } = load.data ?? {};
  // A copy that can be cleared, since the route parameter itself stays as it was.
  const [wanted, setWanted] = useState(memberId);
  // Once: whoever closes the sheet does not want it again.
  if (wanted && staff?.length) {
    // State set while rendering makes React render again at once. Clearing the id makes the
    // condition false the next time; left set, it would loop.
    setWanted(undefined);
    // An id that is not in the list gives null, so no sheet opens.
    setMember(staff.find(({ id }) => id === wanted) ?? null);
  }
  // The chip narrows the list first and the search runs on what is left, so a name typed under
  // "Enseignant" does not find an accountant.
  const shown = useMemo(
    () =>
      staff &&
      findMembers(
        role === EVERYBODY ? staff : staff.filter(({ roles }) => roles.name === role),
        query,
      ),
    [staff, role, query],
  );

  const resetPassword = ({ id, email }: Member) => {
    reset.run('reset', async () => {
      const answer = await renewPassword(id, { name: email ?? '', email: email ?? '' });
      // Done whether the reset worked or not: NewCredentials waits as long as a member is set, so
      // the password could not appear over an open sheet.
      setMember(null);
      return answer;
    });
  };
  const edit = ({ id }: Member) => {
    setMember(null);
    setTimeout(
      () => openScreen({ pathname: '/personnel-modifier', params: { staffId: id } }),
      SHEET_MS,
    );
  };
  // Sets the direction of the toggle: "actif" leads to a block, and any other status to a
  // reactivation. The question, its color and the success message follow the same value.
  const active = member?.status === 'actif';
  const question =
    member &&
    t('common.question', {
      question: `${t(active ? 'home.desactiver' : 'home.reactiver')} ${nameOf(member)}`,
    });
  // Both sheets close only in done, so after a refusal the question is still there with its reason
  // and can be confirmed again.
  const toggle = ({ id }: Member) =>
    run('toggle', () => toggleStaffStatus(id, active ? 'bloque' : 'actif'), {
      success: t(active ? 'home.compteDesactive' : 'home.compteReactive'),
      done: () => {
        setAsking(false);
        setMember(null);
      },
    });

  // Pressing the chosen chip a second time returns to everybody. One's own account gets null in
  // place of a toggle, and the question sheet ignores closing while its call is running.
  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('home.annuaire')} />
      {/* A failed load leaves the page to its error. */}
      {load.error === null && (
        <View style={styles.head}>
          <SearchField
            placeholder={t('home.rechercherPersonnel')}
            value={query}
            onChangeText={setQuery}
            boxStyle={styles.search}
          />
          {load.data && (
            <CountChips
              chips={[
                {
                  id: EVERYBODY,
                  label: t('common.all'),
                  count: headcount(roles).total,
                  color: T.blue,
                },
                ...roles.map(({ role_name, actifs }) => ({
                  id: role_name,
                  label: role_name,
                  count: actifs,
                  color: roleLook(role_name).color,
                })),
              ]}
              chosen={role}
              onChoose={(id) => setRole(id === role ? EVERYBODY : id)}
            />
          )}
        </View>
      )}
      <LoadList
        load={load}
        data={shown}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => <MemberCard member={item} onOpen={setMember} />}
        skeleton={
          <>
            <SkeletonFilterChips />
            <SkeletonSec cells={5} />
          </>
        }
        empty={<EmptyState icon="people-outline" title={t('common.noData')} />}
      />
      <MemberSheet
        member={member}
        onClose={() => setMember(null)}
        resetting={reset.running !== null}
        onReset={() => member && resetPassword(member)}
        onEdit={() => member && edit(member)}
        onToggle={
          member?.id === getUserId()
            ? null
            : () => {
                // Without this, the refusal of an earlier attempt would stand under a fresh
                // question.
                setProblem(null);
                setAsking(true);
              }
        }
      />
      <ConfirmSheet
        visible={asking && member !== null}
        onClose={() => running === null && setAsking(false)}
        message={[question, problem].filter(Boolean).join('\n\n')}
        confirmColor={active ? T.red : T.green}
        loading={running !== null}
        onConfirm={() => member && toggle(member)}
      />
      <NewCredentials waits={member !== null} />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  head: { gap: 12, paddingTop: 16 },
  search: { marginHorizontal: 16 },
});
