/*
 * Turns the state of a journal form into the columns of one daily record. NEW_ENTRY is a complete
 * starting state, and columnsOf picks by entry type the fields that count, ignoring the rest.
 * Child, author, school and day are not its concern: the return type leaves them out for the
 * caller to add.
 */
import type { TablesInsert } from '@/data/database.types';
import { localDay, localTime } from '@/data/day';

import { ENTRY_TYPES, type EntryType, type JournalCode } from './vocabulary';

/**
 * The cast widens the list to strings, because includes on the typed list would not accept an
 * arbitrary string.
 */
export const isEntryType = (type: string): type is EntryType =>
  (ENTRY_TYPES as string[]).includes(type);

/** These are written for one child at a time. */
export const isForOneChild = (type: EntryType) =>
  type === 'observation' || type === 'photo' || type === 'incident';

type Level = JournalCode<'mealLevel'>;

/** All that the form can hold; each type of entry reads its own part. */
export type Entry = {
  millilitres: number;
  milk: JournalCode<'milkType'>;
  drunk: JournalCode<'bottleLevel'>;
  meal: JournalCode<'mealType'>;
  /** Starter, main course, dessert: of a lunch only. */
  courses: readonly [Level, Level, Level];
  eaten: Level;
  nap: 'start' | 'end';
  /**
   * Stored with the end of a nap only; a start ignores it.
   */
  napQuality: JournalCode<'napQuality'>;
  diaper: JournalCode<'diaperType'>;
  /**
   * Shares the observation column with the note and is stored only when there is no text.
   */
  product: JournalCode<'diaperProduct'>;
  mood: JournalCode<'mood'>;
  activity: JournalCode<'activity'>;
  category: JournalCode<'category'>;
  /** The note, caption, context or description: an entry has one of them. */
  text: string;
  place: string;
  action: string;
  /**
   * Stored inverted as is_staff_only for an observation, and as it is in notify_parent for an
   * incident.
   */
  forParents: boolean;
};

/**
 * One object shared by all who import it: spread it into a copy, since a write to it would change
 * the start of later entries.
 */
export const NEW_ENTRY: Entry = {
  millilitres: 150,
  milk: 'infantile',
  drunk: 'bien',
  meal: 'dejeuner',
  courses: ['bien', 'bien', 'bien'],
  eaten: 'bien',
  nap: 'start',
  napQuality: 'paisible',
  diaper: 'propre',
  product: 'rien',
  mood: 'content',
  activity: 'motricite',
  category: 'developpement',
  text: '',
  place: '',
  action: '',
  forParents: true,
};

export const momentNow = () => ({ date: localDay(), time: localTime() });

/**
 * To be asked before saving: columnsOf does not check it and stores an empty text as null for
 * these types too.
 */
export const textIsRequired = (type: EntryType) => type === 'observation' || type === 'incident';

type Row = TablesInsert<'pe_daily_records'>;
type Columns = Omit<Row, 'school_id' | 'student_id' | 'recorded_by' | 'date' | 'time'>;

/** What is stored of an entry besides whose it is and when. `time` is "HH:mm". */
export function columnsOf(
  type: EntryType,
  entry: Entry,
  time: string,
  photoPaths: readonly string[] = [],
): Columns {
  // Only the empty string becomes null. Nothing is trimmed, so ' Sans sel' keeps its space.
  const text = entry.text || null;
  switch (type) {
    // A bottle is stored under 'meal', and the prefix in meal_type sets it apart: milk 'infantile'
    // gives 'biberon_infantile', and 150 gives '150ml'.
    case 'bottle':
      return {
        record_type: 'meal',
        meal_type: `biberon_${entry.milk}`,
        quantity: `${entry.millilitres}ml`,
        meal_detail: entry.drunk,
        observation: text,
      };
    // Only 'dejeuner' has courses, joined in the order starter, main course, dessert, as in
    // 'bien/peu/refuse'. The order carries the meaning, as no course is named.
    case 'meal':
      return {
        record_type: type,
        meal_type: entry.meal,
        meal_detail: entry.meal === 'dejeuner' ? entry.courses.join('/') : entry.eaten,
        observation: text,
      };
    case 'nap':
      return entry.nap === 'start'
        ? { record_type: type, nap_start: time, observation: text }
        : {
            record_type: type,
            nap_end: time,
            nap_quality: entry.napQuality,
            observation: text,
          };
    // A typed note displaces the product. With neither chosen nor typed, the default 'rien' is
    // stored, so this column is not null as it is elsewhere.
    case 'diaper':
      return {
        record_type: type,
        diaper_type: entry.diaper,
        observation: text ?? entry.product,
      };
    case 'mood':
      return { record_type: type, mood: entry.mood, observation: text };
    case 'activity':
      return {
        record_type: type,
        activity_domain: entry.activity,
        activity_description: text,
      };
    case 'observation':
      return {
        record_type: type,
        activity_domain: entry.category,
        observation: text,
        is_staff_only: !entry.forParents,
      };
    // The first path is the cover and is repeated in the list, which exists from two photos on.
    // The spread makes a mutable copy of the readonly paths.
    case 'photo':
      return {
        record_type: type,
        photo_url: photoPaths[0],
        photo_urls: photoPaths.length > 1 ? [...photoPaths] : undefined,
        photo_caption: text,
      };
    case 'incident':
      return {
        record_type: type,
        observation: text,
        incident_location: entry.place || null,
        incident_action: entry.action || null,
        notify_parent: entry.forParents,
      };
  }
}
