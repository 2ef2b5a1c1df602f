/*
 * Holds what has been filled in for a supply request and turns it into rows to insert. A draft
 * starts from newSupplyDraft, and its items come from the catalogue through chosenItem or from
 * typing through typedItem. requestsOf then resolves the target into children or classes and
 * combines each with each item. Nothing here saves anything.
 */
import type { AccessibleClass } from '@/data/classes';
import type { TablesInsert } from '@/data/database.types';
import type { SupplyItemType } from '@/data/supplies';
import { T } from '@/theme/tokens';
import type { IdOf } from '@/ui';

type SupplyTarget = 'student' | 'class' | 'level' | 'school';

export type ChosenSupplyItem = {
  /** Of the catalogue's item, or of one that was typed in. */
  itemTypeId: string;
  label: string;
  icon: string;
  color: string;
  /**
   * An amount of 1 is stored as null; from 2 on it is written as text.
   */
  qty: number;
  isCustom: boolean;
};

export type SupplyDraft = {
  target: SupplyTarget;
  /**
   * requestsOf makes rows for these whatever the target is, so they must be empty when only
   * classes are meant.
   */
  childIds: string[];
  /** The first class until one is chosen. */
  classId?: string;
  level?: string;
  items: ChosenSupplyItem[];
  notes: string;
  /** "yyyy-MM-dd", or empty. */
  dueDate: string;
  urgent: boolean;
};

/**
 * A child takes precedence: with both ids the target is 'student' and the class is merely
 * remembered. With neither, the draft asks nobody until a child is chosen.
 */
export const newSupplyDraft = (childId?: string, classId?: string): SupplyDraft => ({
  target: classId && !childId ? 'class' : 'student',
  childIds: childId ? [childId] : [],
  classId,
  items: [],
  notes: '',
  dueDate: '',
  urgent: false,
});

export const chosenItem = ({ id, label, icon, color }: SupplyItemType): ChosenSupplyItem => ({
  itemTypeId: id,
  label,
  icon,
  color,
  qty: 1,
  isCustom: false,
});

/**
 * The made-up id only tells items apart and feeds the row's key; requestsOf stores null as the
 * item type of a typed item.
 */
export const typedItem = (name: string, qty: number): ChosenSupplyItem => ({
  itemTypeId: `custom-${Date.now()}`,
  label: name.trim(),
  icon: 'ellipsis-horizontal',
  color: T.placeholder,
  qty,
  isCustom: true,
});

/** By name: a teacher's own classes come without their level's id. */
export const levelsOf = (classes: readonly AccessibleClass[]) => [
  ...new Set(classes.map(({ level }) => level.name)),
];

/**
 * An id that is not in the list also falls back to the first class. The result is undefined when
 * there are no classes.
 */
export const classInView = (
  { classId }: Pick<SupplyDraft, 'classId'>,
  classes: readonly AccessibleClass[],
) => classes.find(({ id }) => id === classId) ?? classes[0];

/**
 * Children are not classes, so 'student' gives an empty list here and requestsOf adds them itself.
 * While no level is chosen, no class name matches undefined and the list is empty too.
 */
export function targetedClasses(draft: SupplyDraft, classes: readonly AccessibleClass[]) {
  switch (draft.target) {
    case 'student':
      return [];
    case 'class':
      // Filtering instead of wrapping the result gives an empty array, not [undefined], when there
      // are no classes.
      return classes.filter((row) => row === classInView(draft, classes));
    case 'level':
      return classes.filter(({ level }) => level.name === draft.level);
    case 'school':
      return [...classes];
  }
}

/** One request for each thing and each child or class: none while something is missing. */
export function requestsOf(
  draft: SupplyDraft,
  classes: readonly AccessibleClass[],
  author: { school_id: string; reported_by: string },
  idOf: IdOf,
): TablesInsert<'supply_requests'>[] {
  // Each target fills one of the two ids and sets the other to null. Two items for three classes
  // make six rows; if either list is empty there are none.
  const targets = [
    ...draft.childIds.map((id) => ({ student_id: id, class_id: null })),
    ...targetedClasses(draft, classes).map(({ id }) => ({ student_id: null, class_id: id })),
  ];
  return draft.items.flatMap(({ itemTypeId, label, icon, qty, isCustom }) =>
    targets.map((target) => ({
      ...author,
      ...target,
      // Two things may bear one name.
      id: idOf([itemTypeId, target.student_id, target.class_id].join(' ')),
      item_type_id: isCustom ? null : itemTypeId,
      item_label_snapshot: label,
      item_icon_snapshot: icon,
      qty_label: qty > 1 ? String(qty) : null,
      notes: draft.notes.trim() || null,
      is_urgent: draft.urgent,
      due_date: draft.dueDate || null,
    })),
  );
}
