import type { Tables } from '@/data/database.types';

/** What the direction types of a group. */
export type GroupForm = { level_id: string | null; name: string; capacity: string };

const USUAL_PLACES = 15;

export const NEW_GROUP: GroupForm = { level_id: null, name: '', capacity: String(USUAL_PLACES) };

/** A group that stands keeps its level. */
export const formOf = ({
  name,
  capacity,
}: Pick<Tables<'classes'>, 'name' | 'capacity'>): GroupForm => ({
  level_id: null,
  name,
  capacity: capacity ? String(capacity) : '',
});

/** "12 places" → 12; null when there is no number, or none worth having. */
export const readPlaces = (text: string) => Number(/^\d+/.exec(text.trim())?.[0]) || null;

export const newPlaces = (text: string) => readPlaces(text) ?? USUAL_PLACES;
