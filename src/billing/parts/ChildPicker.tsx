/*
 * Lists the children so that one can be picked for invoicing. The loaded children are narrowed by
 * class and by the typed name, then ordered so that those already invoiced come last, unless the
 * user searches or asks for order by name. The class and the order belong to the parent and change
 * through onFilter, while the typed text is local and is lost on unmount. A press sends only the
 * child's id back through onChoose.
 */
import { memo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { childColor } from '@/children/childColor';
import type { Student } from '@/data/students';
import { inLine } from '@/i18n/leftToRight';
import { T } from '@/theme/tokens';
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
  SearchField,
  SegCtrl,
  SkeletonSearchBox,
  SkeletonSec,
} from '@/ui';

import type { Catalogue } from '../catalogue';

export type ChildFilter = {
  /** Null: all of them. */
  classId: string | null;
  /**
   * Neither value hides a child: 'toInvoice' moves the invoiced ones to the end, and 'name' keeps
   * the order in which the children were loaded.
   */
  order: 'toInvoice' | 'name';
};

type Props = {
  load: Load<Catalogue>;
  filter: ChildFilter;
  onFilter: (filter: ChildFilter) => void;
  onChoose: (childId: string) => void;
};

/** The children to invoice, those without an invoice of this month first. */
export function ChildPicker({ load, filter, onFilter, onChoose }: Props) {
  const { t } = useTranslation();
  const [query, setQuery] = useState('');
  // Spaces alone count as no search, so they neither filter the list nor hide the order control.
  const wanted = query.trim().toLowerCase();
  // The defaults keep the code below working before the first load has brought data.
  const { classes = [], children = [], invoicedIds = [] } = load.data ?? {};
  // A set, because each child is looked up at least once per render.
  const invoiced = new Set(invoicedIds);

  // Both conditions must hold, so a search stays within the chosen class. An empty search matches
  // every name.
  const found = children.filter(
    (child) =>
      (filter.classId === null || child.class_id === filter.classId) &&
      nameOf(child).toLowerCase().includes(wanted),
  );
  const isInvoiced = ({ id }: Student) => invoiced.has(id);
  // Each half keeps its loaded order: with A invoiced and B and C not, A, B, C becomes B, C, A. A
  // search skips this split, which is why the order control is hidden while one is typed.
  const shown =
    wanted || filter.order === 'name'
      ? found
      : [...found.filter((child) => !isInvoiced(child)), ...found.filter(isInvoiced)];

  // The list gets no data until the load has some, which keeps "not loaded" apart from "nothing
  // found". Rows take first and last from shown, the list really displayed, so the card corners
  // stay right after filtering. The class picker needs at least two classes to be of use, and the
  // empty text depends on whether a search is typed.
  return (
    <LoadList
      load={load}
      data={load.data && shown}
      keyExtractor={({ id }) => id}
      renderItem={({ item, index }) => (
        <ChildRow
          child={item}
          color={childColor(item, index)}
          invoiced={isInvoiced(item)}
          first={index === 0}
          last={index === shown.length - 1}
          onChoose={onChoose}
        />
      )}
      skeleton={
        <>
          <SkeletonSearchBox />
          <SkeletonSec cells={5} />
        </>
      }
      empty={
        <EmptyState icon="people-outline" title={t(wanted ? 'common.empty' : 'home.aucunEnfant')} />
      }
      ListHeaderComponent={
        load.data && (
          <View style={styles.head}>
            <Text accessibilityRole="header" style={styles.title}>
              {t('journal.rechercherEnfant')}
            </Text>
            {classes.length > 1 && (
              <LevelClassPicker
                showAll
                classes={classes}
                selectedClassId={filter.classId}
                allSelected={filter.classId === null}
                onSelectAll={() => onFilter({ ...filter, classId: null })}
                onSelect={(classId) => onFilter({ ...filter, classId })}
              />
            )}
            <SearchField
              placeholder={t('journal.rechercherEnfant')}
              value={query}
              onChangeText={setQuery}
            />
            {!wanted && (
              <SegCtrl
                items={[
                  { id: 'toInvoice', label: t('home.nonFactures') },
                  { id: 'name', label: t('common.all') },
                ]}
                active={filter.order}
                onChange={(order) => onFilter({ ...filter, order })}
              />
            )}
          </View>
        )
      }
    />
  );
}

type RowProps = {
  child: Student;
  color: string;
  invoiced: boolean;
  first: boolean;
  last: boolean;
  onChoose: (childId: string) => void;
};

/**
 * Memoised, so typing in the search redraws only rows whose props changed. This works only if the
 * parent passes the same onChoose each time; the row adds the id itself, so no closure per row is
 * needed. An invoiced child is faded but can still be pressed, and its state is spoken in the
 * label too.
 */
const ChildRow = memo(function ChildRow({
  child,
  color,
  invoiced,
  first,
  last,
  onChoose,
}: RowProps) {
  const { t } = useTranslation();
  const name = nameOf(child);
  return (
    <CardRow
      first={first}
      last={last}
      accessibilityLabel={invoiced ? `${name}, ${t('home.facture')}` : name}
      onPress={() => onChoose(child.id)}
    >
      <View style={[styles.child, invoiced && styles.faint]}>
        <Avatar initials={initialsOf(child)} size={40} color={color} />
        <RowTexts title={name} detail={inLine(groupNameOf(child.class), child.class.level.name)} />
        {invoiced && <Icon name="checkmark-circle" size={20} color={T.green} />}
        <Icon name="chevron-forward" size={16} color={T.g3} />
      </View>
    </CardRow>
  );
});

const styles = StyleSheet.create({
  head: { gap: 12, marginHorizontal: 16, marginBottom: 12 },
  title: { fontSize: 20, fontWeight: '700', color: T.label },
  child: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 12 },
  faint: { opacity: 0.5 },
});
