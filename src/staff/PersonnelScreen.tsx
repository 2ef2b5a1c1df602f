/*
 * Shows the entry page for staff matters: rings with the headcount, a button to add a member,
 * tiles to other screens and the newest members. One load brings the staff and the role counts;
 * the rings are drawn from the counts and the rows from the staff. Tapping a row opens the
 * directory with that member's id, and the directory then opens the member's sheet by itself. The
 * loading skeleton uses the same constants as the page, so its layout stays close to what replaces
 * it.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { fetchRoleCounts, fetchStaff } from '@/data/staff';
import { inLine } from '@/i18n/leftToRight';
import { getSchoolId } from '@/session/useAuth';
import { ink, R, T } from '@/theme/tokens';
import {
  AnimatedPress,
  Cell,
  Icon,
  IconTile,
  LoadScroll,
  nameOf,
  NewCredentials,
  ProgressRing,
  ScreenHeader,
  Sec,
  SkeletonBox,
  SkeletonRingsRow,
  SkeletonSec,
  useLoad,
  useOpen,
} from '@/ui';

import { classesOf, headcount, type Member, newestMembers, roleLook } from './members';

/**
 * Limits the rows and also sets the number of skeleton cells, so the page barely moves when the
 * data arrives.
 */
const SHOWN_MEMBERS = 5;

/**
 * Drives the tiles and their skeleton alike. The href doubles as the React key, so two entries may
 * not share one. The const assertion keeps labels and paths as literal types rather than plain
 * strings.
 */
const WAYS = [
  { label: 'home.annuaire', color: T.blue, href: '/personnel-annuaire' },
  { label: 'home.groupes', color: T.indigo, href: '/personnel-affectations' },
] as const;

/** The direction's way into everything about its staff. */
export function PersonnelScreen() {
  const { t } = useTranslation();
  const openScreen = useOpen();
  // Both requests belong to one load, so the rings and the rows appear together. The school's id
  // is read when the load runs, not when the screen is defined.
  const load = useLoad(
    () => ({ staff: fetchStaff(getSchoolId()), roles: fetchRoleCounts(getSchoolId()) }),
    [],
  );

  // The length used for the last row is that of the shortened list, not of the whole staff: with
  // five rows the last is index 4, even in a school of forty. An empty staff gives the "no data"
  // line and no rows.
  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('home.personnel')} />
      <LoadScroll
        load={load}
        skeleton={
          <View style={styles.bones}>
            <SkeletonRingsRow count={3} size={68} />
            <SkeletonBox width="auto" height={56} borderRadius={R.card} style={styles.addBone} />
            <View style={styles.ways}>
              {WAYS.map(({ href }) => (
                <SkeletonBox key={href} height={112} borderRadius={R.card} style={styles.wayBone} />
              ))}
            </View>
            <SkeletonSec cells={SHOWN_MEMBERS} />
          </View>
        }
      >
        {({ staff, roles }) => (
          <>
            <Headcount {...headcount(roles)} />
            <AnimatedPress
              accessibilityRole="button"
              accessibilityLabel={t('home.ajouterMembre')}
              onPress={() => openScreen('/personnel-ajouter')}
              style={styles.add}
            >
              <Icon name="person-add-outline" size={20} color={T.card} />
              <Text style={styles.addLabel}>{t('home.ajouterMembre')}</Text>
              <Icon name="chevron-forward" size={18} color={T.card} />
            </AnimatedPress>
            <View style={styles.ways}>
              {WAYS.map(({ label, color, href }) => (
                <AnimatedPress
                  key={href}
                  accessibilityRole="button"
                  accessibilityLabel={t(label)}
                  onPress={() => openScreen(href)}
                  style={styles.way}
                >
                  <IconTile icon="people-outline" color={color} size={48} />
                  <Text style={styles.wayLabel}>{t(label)}</Text>
                </AnimatedPress>
              ))}
            </View>
            <Sec title={t('home.equipe')}>
              {staff.length === 0 && <Text style={styles.nobody}>{t('common.noData')}</Text>}
              {newestMembers(staff, SHOWN_MEMBERS).map((member, index, { length }) => (
                <MemberCell
                  key={member.id}
                  member={member}
                  last={index === length - 1}
                  onPress={() =>
                    openScreen({
                      pathname: '/personnel-annuaire',
                      params: { memberId: member.id },
                    })
                  }
                />
              ))}
            </Sec>
          </>
        )}
      </LoadScroll>
      <NewCredentials />
    </View>
  );
}

/**
 * The rings do not share one base: active members are measured against the total, but teachers
 * against the active members. The third ring is always full, as it only carries the total.
 */
function Headcount({ active, teachers, total }: ReturnType<typeof headcount>) {
  const { t } = useTranslation();
  // With 20 members, 18 of them active and 12 teachers, the rings fill to 18/20 = 0.9, 12/18 =
  // 0.67 and 1. The two guards prevent 0/0, which would give NaN: without any members the first
  // ring is full, and without active ones the second is empty.
  return (
    <View style={styles.rings}>
      <ProgressRing
        icon="people-outline"
        value={String(active)}
        label={t('home.actifs')}
        progress={total > 0 ? active / total : 1}
        color={T.green}
      />
      <ProgressRing
        icon="school-outline"
        value={String(teachers)}
        label={t('profil.equipeEducative')}
        progress={active > 0 ? teachers / active : 0}
        color={T.blue}
      />
      <ProgressRing
        icon="people-circle-outline"
        value={String(total)}
        label={t('home.total')}
        progress={1}
        color={T.purple}
      />
    </View>
  );
}

type MemberCellProps = { member: Member; last: boolean; onPress: () => void };

/**
 * One row of the team section. The caller says whether it is the last, since a row cannot know its
 * place in the list.
 */
function MemberCell({ member, last, onPress }: MemberCellProps) {
  const role = member.roles.name;
  // The directory colors its chips through the same function, so a role looks alike on both
  // screens.
  const { icon, color } = roleLook(role);
  return (
    <Cell
      icon={icon}
      iconColor={color}
      title={nameOf(member)}
      subtitle={inLine(role, classesOf(member))}
      last={last}
      onPress={onPress}
    />
  );
}

/**
 * The skeleton repeats some of these sizes by hand, so change them together. The add button's
 * minHeight of 56 is the height of its bone. A tile's bone is 112 high: 36 of padding, 48 of icon,
 * 10 of gap, and about 18 for a line of text at size 15.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  // The rings' bones keep a distance of their own.
  bones: { marginTop: -16 },
  addBone: { marginHorizontal: 16, marginTop: 12 },
  wayBone: { flex: 1 },
  rings: {
    flexDirection: 'row',
    justifyContent: 'space-evenly',
    marginHorizontal: 16,
    padding: 14,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  add: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 56,
    marginHorizontal: 16,
    marginTop: 12,
    paddingHorizontal: 18,
    borderRadius: R.card,
    backgroundColor: T.blue,
  },
  addLabel: { flex: 1, fontSize: 17, fontWeight: '600', color: T.card },
  ways: { flexDirection: 'row', gap: 12, marginHorizontal: 16, marginTop: 12, marginBottom: 24 },
  way: {
    flex: 1,
    alignItems: 'center',
    gap: 10,
    paddingVertical: 18,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  wayLabel: { fontSize: 15, fontWeight: '600', color: T.label },
  nobody: { padding: 20, fontSize: 15, textAlign: 'center', color: ink(T.placeholder) },
});
