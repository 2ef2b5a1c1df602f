/*
 * Lists children with the number of photos found in the loaded posts, and lets the user narrow the
 * list to one class. Classes, children and posts arrive together in `load`, which the parent owns;
 * the chosen class is the only state kept here. On each render the children are filtered and the
 * photos counted per child, then `ChildRow` draws a row and passes a press on to `onOpen`.
 */
import { memo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import type { fetchAccessibleClasses } from '@/data/classes';
import { recordPhotoPaths } from '@/data/gallery';
import type { DailyRecord } from '@/data/journal';
import type { Answered } from '@/data/result';
import type { Student } from '@/data/students';
import { ink, T } from '@/theme/tokens';
import {
  Avatar,
  CardRow,
  EmptyState,
  groupNameOf,
  Icon,
  initialsOf,
  LevelClassPicker,
  type Load,
  LoadList,
  nameOf,
  RowTexts,
  SkeletonSec,
} from '@/ui';

type Props = {
  load: Load<{
    classes: Answered<typeof fetchAccessibleClasses>;
    children: Student[];
    posts: DailyRecord[];
  }>;
  onOpen: (child: Student) => void;
};

/** The children, class by class, with the number of their latest photos. */
export function ChildrenPhotos({ load, onOpen }: Props) {
  const { t } = useTranslation();
  // Null stands for all classes, which is also how the picker knows what to mark.
  const [classId, setClassId] = useState<string | null>(null);
  // `children` gets no default, so `shown` stays undefined until there is data and isn't mistaken
  // for an empty list.
  const { classes = [], children, posts = [] } = load.data ?? {};
  // A teacher sees no photos of other groups: their children would all stand there with none.
  const offered = classId === null ? classes.map(({ id }) => id) : [classId];
  // With no classes at all nobody is filtered out. Otherwise a child without a class is dropped,
  // since null isn't among the offered ids; the `!` merely satisfies the compiler.
  const shown = children?.filter(
    ({ class_id }) => classes.length === 0 || offered.includes(class_id!),
  );

  // Adds up the photos over all posts of a child: two posts with 2 and 3 paths give 5. Counting
  // once here spares a walk through the posts for every row. A child without posts has no entry,
  // and its row falls back to 0.
  const counts = new Map<string, number>();
  for (const post of posts) {
    const { student_id } = post;
    counts.set(student_id, (counts.get(student_id) ?? 0) + recordPhotoPaths(post).length);
  }

  return (
    <LoadList
      load={load}
      data={shown}
      keyExtractor={({ id }) => id}
      ListHeaderComponent={
        load.data && (
          <View style={styles.classes}>
            <LevelClassPicker
              showAll
              classes={classes}
              selectedClassId={classId}
              allSelected={classId === null}
              onSelect={setClassId}
              onSelectAll={() => setClassId(null)}
            />
          </View>
        )
      }
      skeleton={<SkeletonSec cells={8} />}
      empty={<EmptyState icon="people-outline" iconColor={T.indigo} title={t('common.noData')} />}
      renderItem={({ item, index }) => (
        <ChildRow
          child={item}
          count={counts.get(item.id) ?? 0}
          first={index === 0}
          last={index === shown!.length - 1}
          onOpen={onOpen}
        />
      )}
    />
  );
}

type RowProps = { child: Student; count: number; first: boolean; last: boolean } & Pick<
  Props,
  'onOpen'
>;

/**
 * `memo` skips rows whose props are the same, which is why `onOpen` is passed down as it is and
 * wrapped with the child inside the row. A parent that makes a new `onOpen` on each render undoes
 * this. `first` and `last` refer to the filtered list, so a change of class can redraw a row whose
 * child is unchanged.
 */
const ChildRow = memo(function ChildRow({ child, count, first, last, onOpen }: RowProps) {
  const { t } = useTranslation();
  const name = nameOf(child);
  // The profile may be null or lack a colour; the cast is just a claim to the compiler, and
  // nothing checks the value at run time.
  const own = (child.pe_profile as { profile_color?: string } | null)?.profile_color;
  // `||` rather than `??`, so an empty colour falls back to indigo as well.
  const color = own || T.indigo;
  return (
    <CardRow
      accessibilityLabel={`${name}, ${t('album.nPhotos', { count })}`}
      first={first}
      last={last}
      onPress={() => onOpen(child)}
    >
      <Avatar
        uri={child.photo_url}
        initials={initialsOf(child)}
        size={42}
        borderRadius={14}
        color={color}
      />
      <RowTexts
        oneLine
        title={name}
        detail={`${groupNameOf(child.class)} (${child.class.level.name})`}
      />
      <View style={styles.counted}>
        <Text style={[styles.count, { color: ink(color) }]}>{count}</Text>
        <Text style={styles.small}>{t('enfant.photos')}</Text>
      </View>
      <Icon name="chevron-forward" size={16} color={T.g3} />
    </CardRow>
  );
});

/**
 * The count takes its colour in the row, through `ink`, as it follows the child's own colour.
 */
const styles = StyleSheet.create({
  classes: { paddingHorizontal: 16, paddingBottom: 16 },
  small: { fontSize: 12, color: ink(T.placeholder) },
  counted: { alignItems: 'center' },
  count: { fontSize: 17, fontWeight: '700' },
});
