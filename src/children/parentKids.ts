import { create } from 'zustand';

import { fetchStudentsByFamily, type Student } from '@/data/students';
import { storage } from '@/device/storage';
import { inLine } from '@/i18n/leftToRight';
import { groupNameOf } from '@/i18n/names';
import type { DayStatus } from '@/journal/daySummary';
import { useAuth } from '@/session/useAuth';

export type ParentKid = {
  id: string;
  first_name: string;
  last_name: string;
  photo_url: string | null;
  /** "PS A · Petite section" */
  classLabel: string;
  isGirl: boolean;
};

type State = {
  familyId: string | null;
  kids: ParentKid[];
  selectedId: string | null;
  /** By child; the parent's home keeps it up to date. */
  todayStatus: Record<string, DayStatus>;
  pickerOpen: boolean;
};

const NOBODY: State = {
  familyId: null,
  kids: [],
  selectedId: null,
  todayStatus: {},
  pickerOpen: false,
};

/** A parent's children, and the one whom all screens show. */
export const useParentKids = create<State>(() => NOBODY);

/** The child that a parent's screens show. */
export const selectedKid = ({ kids, selectedId }: State) =>
  kids.find(({ id }) => id === selectedId) ?? kids[0];

const { getState, setState } = useParentKids;

export const toParentKid = (student: Student): ParentKid => ({
  id: student.id,
  first_name: student.first_name,
  last_name: student.last_name,
  photo_url: student.photo_url,
  classLabel: inLine(groupNameOf(student.class), student.class.level.name),
  isGirl: student.gender === 'F',
});

const storedAs = (familyId: string) => `parent_selected_kid_${familyId}`;

export function setKids(familyId: string, students: readonly Student[]) {
  const held = getState();
  const kids = students.map(toParentKid);
  const kept = held.familyId === familyId && kids.some(({ id }) => id === held.selectedId);
  setState({ familyId, kids, selectedId: kept ? held.selectedId : (kids[0]?.id ?? null) });
  if (!kept && kids.length > 0) void recallChoice(familyId);
}

/** The first child shows until the phone has found the one chosen last. */
async function recallChoice(familyId: string) {
  const chosen = await storage.getItem(storedAs(familyId)).catch(() => null);
  const held = getState();
  if (held.familyId === familyId && held.kids.some(({ id }) => id === chosen)) {
    setState({ selectedId: chosen });
  }
}

export function select(childId: string) {
  const { familyId, kids } = getState();
  if (!kids.some(({ id }) => id === childId)) return;
  setState({ selectedId: childId });
  if (familyId) storage.setItem(storedAs(familyId), childId).catch(() => {});
}

/** Asks the backend only while no child is known; rejects when it cannot be reached. */
export async function ensureLoaded(schoolId: string, familyId: string) {
  const held = getState();
  if (held.familyId === familyId && held.kids.length > 0) return;
  const { data, error } = await fetchStudentsByFamily(schoolId, familyId);
  if (error !== null) throw new Error(error);
  setKids(familyId, data);
}

/** The tab, the picker and the home show the new one without asking for it. */
export const setPhoto = (childId: string, photo_url: string) =>
  setState(({ kids }) => ({
    kids: kids.map((kid) => (kid.id === childId ? { ...kid, photo_url } : kid)),
  }));

export const setTodayStatus = (todayStatus: State['todayStatus']) => setState({ todayStatus });
export const openPicker = () => setState({ pickerOpen: true });
export const closePicker = () => setState({ pickerOpen: false });
export const reset = () => setState(NOBODY);

// Whoever signs in next must not see this family's children.
useAuth.subscribe(({ profile }) => {
  const { familyId } = getState();
  if (familyId !== null && familyId !== profile?.family_id) reset();
});
