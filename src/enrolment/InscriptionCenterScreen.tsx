/*
 * Shows how enrolment stands at a school and leads to the screens where it is handled. One load
 * brings the students and two counts, and the content is drawn from those three together. Rings
 * give the numbers, two wide buttons lead to a new enrolment and to the waiting files, and a short
 * list opens single students. Way and StudentRow only draw and report a press; every route is
 * chosen in the screen itself.
 */
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { countPendingContractsForSchool } from '@/data/contracts';
import { countPendingDossiers } from '@/data/enrolment';
import { counted } from '@/data/result';
import { fetchStudents, type Student } from '@/data/students';
import { getSchoolId } from '@/session/useAuth';
import { ink, R, S, T } from '@/theme/tokens';
import {
  Avatar,
  groupNameOf,
  Icon,
  type IconName,
  initialsOf,
  LoadScroll,
  nameOf,
  ProgressRing,
  ScreenHeader,
  Sec,
  SkeletonBox,
  SkeletonRingsRow,
  SkeletonSec,
  useLoad,
  useOpen,
} from '@/ui';

/** The direction's way to everything about enrolment. */
export function InscriptionCenterScreen() {
  const { t } = useTranslation();
  const openScreen = useOpen();
  // The keys here are the names under which the content below receives the results. The school is
  // asked for when the load runs, not when the screen renders.
  const load = useLoad(
    () => ({
      students: fetchStudents(getSchoolId()),
      dossiers: counted(countPendingDossiers(getSchoolId())),
      contracts: countPendingContractsForSchool(getSchoolId()),
    }),
    [],
  );
  // The rings are either full or empty and show no share of anything. The first is always full.
  // The other two depend on their count: 3 waiting files give a full orange ring, none gives an
  // empty green one. The list takes the first five students in the order in which they were
  // fetched, since nothing is sorted here, and its section is left out when there are none.
  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('home.inscriptions')} />
      <LoadScroll
        load={load}
        skeleton={
          <View style={styles.bones}>
            <SkeletonRingsRow count={3} size={72} />
            <View style={styles.placeholders}>
              <SkeletonBox width="100%" height={68} borderRadius={R.card} />
              <SkeletonBox width="100%" height={68} borderRadius={R.card} />
            </View>
            <SkeletonSec cells={3} />
          </View>
        }
      >
        {({ students, dossiers, contracts }) => (
          <>
            <View style={styles.rings}>
              <ProgressRing
                size={72}
                icon="people"
                value={String(students.filter(({ status }) => status === 'actif').length)}
                label={t('home.actifs')}
                progress={1}
                color={T.green}
              />
              <ProgressRing
                size={72}
                icon="time"
                value={String(dossiers)}
                label={t('inscription.dossiersPendants')}
                progress={dossiers > 0 ? 1 : 0}
                color={dossiers > 0 ? T.orange : T.green}
              />
              <ProgressRing
                size={72}
                icon="document-text"
                value={String(contracts)}
                label={t('contract.pendingCount', { count: contracts })}
                progress={contracts > 0 ? 1 : 0}
                color={contracts > 0 ? T.purple : T.green}
              />
            </View>
            <Way
              icon="person-add"
              color={T.orange}
              title={t('home.inscrireEnfant')}
              onPress={() => openScreen('/inscription')}
            />
            <Way
              icon="folder-open"
              color={T.indigo}
              title={t('inscription.dossiersPendants')}
              count={dossiers}
              onPress={() => openScreen('/dossiers-moderation')}
            />
            {students.length > 0 && (
              <Sec title={t('home.activiteRecente')} style={styles.recent}>
                {students.slice(0, 5).map((student, index) => (
                  <StudentRow
                    key={student.id}
                    student={student}
                    first={index === 0}
                    onPress={() => openScreen({ pathname: '/enfant', params: { id: student.id } })}
                  />
                ))}
              </Sec>
            )}
          </>
        )}
      </LoadScroll>
    </View>
  );
}

/**
 * What a wide button needs. The caller passes a finished text and its own action, so the button
 * knows neither translation keys nor routes of its targets.
 */
type WayProps = {
  icon: IconName;
  /**
   * Has to be a six-digit hex colour, because two more digits are appended to tint the tile. 18 in
   * hex is 24 of 255, so about 9 % opaque. A colour name or an rgb() text would break there.
   */
  color: string;
  title: string;
  /** How many wait there. */
  count?: number;
  onPress: () => void;
};

/**
 * A missing count acts as 0, which hides both the line under the title and the red badge. The
 * comparison with 0 matters: "count && …" would leave a bare 0 in a View, and React Native accepts
 * text only inside a Text.
 */
function Way({ icon, color, title, count = 0, onPress }: WayProps) {
  const { t } = useTranslation();
  // The count appears twice on purpose of layout: in words under the title and as a badge before
  // the arrow. The waiting label is put in lower case because it follows a number there.
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [styles.way, pressed && styles.pressed]}
    >
      <View style={[styles.tile, { backgroundColor: `${color}18` }]}>
        <Icon name={icon} size={22} color={color} />
      </View>
      <View style={styles.texts}>
        <Text style={styles.title}>{title}</Text>
        {count > 0 && (
          <Text style={styles.subtitle}>
            {count} {t('home.enAttente').toLowerCase()}
          </Text>
        )}
      </View>
      {count > 0 && <Text style={styles.count}>{count}</Text>}
      <Icon name="chevron-forward" size={18} color={T.g3} />
    </Pressable>
  );
}

/**
 * A row cannot tell its own place in the list, so the caller says whether it is the first.
 */
type RowProps = { student: Student; first: boolean; onPress: () => void };

/**
 * Draws one student with picture, group and status. The dividing line belongs to the top of a row
 * and the first goes without, so five rows have four lines and none touches the edge of the
 * section.
 */
function StudentRow({ student, first, onPress }: RowProps) {
  // Green is for "actif" alone; whatever other status a student has turns orange.
  const color = student.status === 'actif' ? T.green : T.orange;
  // The status text takes its colour through ink, but the tint behind it is built from the plain
  // colour, since the two appended digits need a six-digit hex value in front of them.
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [styles.row, !first && styles.parted, pressed && styles.pressed]}
    >
      <Avatar uri={student.photo_url} initials={initialsOf(student)} size={36} color={T.indigo} />
      <View style={styles.texts}>
        <Text style={styles.name}>{nameOf(student)}</Text>
        <Text style={styles.subtitle}>{groupNameOf(student.class)}</Text>
      </View>
      <Text style={[styles.status, { color: ink(color), backgroundColor: `${color}18` }]}>
        {student.status}
      </Text>
    </Pressable>
  );
}

/**
 * The placeholders repeat the measures of the wide buttons: 68 high, 12 apart, 16 from the sides.
 * Change them together, or the page jumps when the data arrives. The texts take all the width that
 * is left, which pushes badge, status and arrow to the right edge. The badge has a least width of
 * 24 with a radius of 12, so one digit looks round and a longer number widens it. Hidden overflow
 * is there because iOS may otherwise paint a Text's background past its rounded corners.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  // The rings' bones keep a distance of their own.
  bones: { marginTop: -16 },
  placeholders: { gap: 12, margin: 16 },
  rings: {
    flexDirection: 'row',
    justifyContent: 'space-evenly',
    marginHorizontal: 16,
    marginBottom: 16,
    paddingVertical: 16,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  way: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 68,
    marginHorizontal: 16,
    marginBottom: 12,
    paddingHorizontal: 14,
    paddingVertical: 10,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  pressed: { opacity: 0.6 },
  tile: {
    width: 44,
    height: 44,
    borderRadius: R.cell,
    alignItems: 'center',
    justifyContent: 'center',
  },
  texts: { flex: 1, gap: 2 },
  title: { fontSize: 17, fontWeight: '600', color: T.label },
  subtitle: { fontSize: 13, color: ink(T.placeholder) },
  count: {
    minWidth: 24,
    paddingHorizontal: 7,
    paddingVertical: 3,
    borderRadius: 12,
    overflow: 'hidden',
    fontSize: 13,
    fontWeight: '700',
    textAlign: 'center',
    color: T.card,
    backgroundColor: T.red,
  },
  recent: { marginTop: 12 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 56,
    paddingHorizontal: 14,
    paddingVertical: 8,
  },
  parted: { borderTopWidth: S.separator, borderTopColor: T.separator },
  name: { fontSize: 16, color: T.label },
  status: {
    paddingHorizontal: 8,
    paddingVertical: 3,
    borderRadius: 8,
    overflow: 'hidden',
    fontSize: 12,
    fontWeight: '600',
  },
});
