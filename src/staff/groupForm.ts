/** What the direction types of a group. */
export type GroupForm = { level_id: string | null; name: string; capacity: string };

const USUAL_PLACES = 15;

export const NEW_GROUP: GroupForm = { level_id: null, name: '', capacity: String(USUAL_PLACES) };

/** "12 places" → 12; null when there is no number, or none worth having. */
export const readPlaces = (text: string) => Number(/^\d+/.exec(text.trim())?.[0]) || null;

export const newPlaces = (text: string) => readPlaces(text) ?? USUAL_PLACES;
