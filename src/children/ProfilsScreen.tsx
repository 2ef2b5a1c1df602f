/*
 * Lists the children of one class at a time, under a head with school figures, a class picker and
 * a search field. The classes come first: the open class is worked out from them and from the
 * user's choice, and the children's load depends on it. The search only filters rows that are
 * already loaded, so typing sends no request.
 */
import { memo, useCallback, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { ok } from '@/data/result';
import { countStudents, fetchStudentsByClass, type Student } from '@/data/students';
import { inLine } from '@/i18n/leftToRight';
import { getSchoolId } from '@/session/useAuth';
import { F, ink, T } from '@/theme/tokens';
import {
  Avatar,
  CardRow,
  EmptyState,
  Figure,
  groupNameOf,
  Icon,
  initialsOf,
  LevelClassPicker,
  LoadList,
  nameOf,
  ScreenHeader,
  SearchField,
  SkeletonBox,
  SkeletonSec,
  useLoad,
  useMyClasses,
  useOpen,
  withHead,
  withRest,
} from '@/ui';
import { classLevels } from '@/ui/classLevels';

import { childColor } from './childColor';
import { FEEDING } from './vocabulary';

/** The school's children, class by class. */
export function ProfilsScreen() {
  const { t } = useTranslation();
  const openScreen = useOpen();
  const [chosen, setChosen] = useState<string>();
  const [query, setQuery] = useState('');
  const groups = useMyClasses();
  // Counts the whole school, so it does not depend on the open class. The rows do not wait for it
  // either: the list's data looks at classes and children alone.
  const total = useLoad(async () => countStudents(getSchoolId()), []);
  const classes = groups.data ?? [];
  // The choice counts only while it is among the classes; otherwise the first one is open. With
  // Ants and Bees and nothing chosen that is Ants, and with no classes at all it is undefined. As
  // it is worked out in each render, a class that disappears from the list needs no resetting.
  const open = (classes.find(({ id }) => id === chosen) ?? classes[0])?.id;
  // Without an open class there is nothing to ask for, so the load succeeds with an empty list.
  // That is also the case before the classes have arrived, which is why the list below checks
  // groups.data too: otherwise it could say that there are no children while still loading.
  const children = useLoad(
    async () => (open ? fetchStudentsByClass(getSchoolId(), open) : ok([])),
    [open],
  );
  const load = withRest(withHead(groups, children), total);
  // Shared by all rows, which pass their own id. A new function in each render would defeat the
  // memo on ChildRow.
  const openChild = useCallback(
    (id: string) => openScreen({ pathname: '/enfant', params: { id } }),
    [openScreen],
  );

  // An empty search is contained in every name and so keeps all children. The match runs over the
  // full name as one string, so "na al" finds Lina Alami; spaces inside the search count.
  const wanted = query.trim().toLowerCase();
  const shown = (children.data ?? []).filter((child) =>
    nameOf(child).toLowerCase().includes(wanted),
  );

  // The rows' first and last flags follow the filtered list, so the card keeps its ends while
  // searching. The search text also picks the message of an empty list: no result for a search, or
  // no children in the class. While another class loads, the heading holds a single space, which
  // keeps its line from collapsing.
  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('home.enfants')} />
      <LoadList
        load={load}
        data={groups.data && children.data && shown}
        keyExtractor={({ id }) => id}
        renderItem={({ item, index }) => (
          <ChildRow
            child={item}
            color={childColor(item, index)}
            first={index === 0}
            last={index === shown.length - 1}
            onOpen={openChild}
          />
        )}
        skeleton={<SkeletonSec cells={8} />}
        empty={
          <EmptyState
            icon="people-outline"
            title={t(wanted ? 'common.empty' : 'journal.aucunEnfant')}
            iconColor={T.blue}
          />
        }
        // A failed load leaves the page to its error.
        ListHeaderComponent={
          load.error === null ? (
            <View style={styles.head}>
              <View style={styles.figures}>
                <Figure value={total.data} label={t('home.enfants')} color={T.blue} />
                <Figure value={groups.data?.length} label={t('enfant.classes')} color={T.indigo} />
                <Figure
                  value={groups.data && classLevels(classes).length}
                  label={t('enfant.niveaux')}
                  color={T.teal}
                />
              </View>
              <SearchField
                placeholder={t('journal.rechercherEnfant')}
                value={query}
                onChangeText={setQuery}
              />
              {groups.data ? (
                <>
                  <LevelClassPicker
                    variant="journal"
                    classes={classes}
                    selectedClassId={open}
                    onSelect={setChosen}
                  />
                  <Text accessibilityRole="header" style={[F.sectionTitle, styles.title]}>
                    {children.data ? t('enfant.nEnfants', { count: shown.length }) : ' '}
                  </Text>
                </>
              ) : (
                <View style={styles.pills}>
                  <SkeletonBox width={220} height={34} borderRadius={17} />
                  <SkeletonBox width={90} height={34} borderRadius={17} />
                </View>
              )}
            </View>
          ) : undefined
        }
      />
    </View>
  );
}

/**
 * The child's object stays the same while the search text changes, since filtering keeps the
 * elements. The other props are plain values or the shared callback, so the memo's shallow
 * comparison can skip rows that have not moved.
 */
type RowProps = {
  child: Student;
  color: string;
  first: boolean;
  last: boolean;
  onOpen: (id: string) => void;
};

const ChildRow = memo(function ChildRow({ child, color, first, last, onOpen }: RowProps) {
  const { t } = useTranslation();
  const name = nameOf(child);
  // The profile is cast because its type does not tell what is inside; it may be null or lack this
  // key, and the row then has no feeding badge.
  const feeding = (child.pe_profile as { alimentation?: string } | null)?.alimentation;
  // A value that is not in FEEDING is still shown, as the raw stored text instead of a translated
  // label.
  const known = FEEDING.find(({ id }) => id === feeding);
  return (
    <CardRow first={first} last={last} onPress={() => onOpen(child.id)}>
      <Avatar
        uri={child.photo_url}
        initials={initialsOf(child)}
        size={44}
        borderRadius={22}
        color={color}
      />
      <View style={styles.texts}>
        <Text numberOfLines={1} style={styles.name}>
          {name}
        </Text>
        <View style={styles.facts}>
          <Text style={styles.group}>
            {inLine(groupNameOf(child.class), child.class.level.name)}
          </Text>
          {feeding && (
            <View style={styles.badge}>
              <Text style={styles.badgeLabel}>{known ? t(known.label) : feeding}</Text>
            </View>
          )}
          {child.status === 'paiement_requis' && (
            <View style={styles.badge}>
              <Icon name="time-outline" size={12} color={T.orange} />
              <Text style={styles.badgeLabel}>{t('home.enAttente')}</Text>
            </View>
          )}
        </View>
      </View>
      <Icon name="chevron-forward" size={16} color={T.g3} />
    </CardRow>
  );
});

/**
 * The title's paddings come after F.sectionTitle in the style array and so override it; the head
 * already insets its content by 16.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  head: { gap: 12, paddingHorizontal: 16 },
  figures: { flexDirection: 'row', gap: 8 },
  pills: { gap: 10, marginBottom: 8 },
  title: { paddingHorizontal: 0, paddingTop: 8 },
  texts: { flex: 1, gap: 3 },
  name: { fontSize: 16, fontWeight: '600', color: T.label },
  facts: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 8, rowGap: 4 },
  group: { fontSize: 13, color: ink(T.placeholder) },
  badge: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 8,
    paddingVertical: 2,
    borderRadius: 10,
    backgroundColor: `${T.orange}15`,
  },
  badgeLabel: { fontSize: 12, fontWeight: '600', color: ink(T.orange) },
});
