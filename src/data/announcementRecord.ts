/*
 * Picks the classes and the picture out of an announcement row in which these columns may be
 * missing or null. Both class readers prefer `targets` and turn to the single scope class only
 * when `targets` yields nothing usable.
 */
import { byName } from '@/i18n/names';

type Target = { class_id: string | null; class: { name: string } | null };

type Announcement = {
  targets?: Target[] | null;
  scope_class_id?: string | null;
  scope_class?: { name: string } | null;
  cover_photo_url?: string | null;
  attachment_urls?: string[] | null;
};

const present = <T>(values: (T | null | undefined)[]) =>
  values.filter((value): value is T => Boolean(value));

/** The classes an announcement is meant for; older ones name a single class. */
export function announcementClassIds({ targets, scope_class_id }: Announcement): string[] {
  const ids = present((targets ?? []).map(({ class_id }) => class_id));
  return ids.length > 0 ? ids : present([scope_class_id]);
}

export function announcementClassNames({ targets, scope_class }: Announcement): string[] {
  const names = present((targets ?? []).map((target) => target.class?.name));
  // `present` has made a new array, so sorting in place leaves the record's own order alone.
  return names.length > 0 ? names.sort(byName) : present([scope_class?.name]);
}

/**
 * Wants the extension at the very end or before a query: "a.JPG?v=1" fits, "a.pdf" does not.
 */
const PICTURE = /^https?:\/\/.*\.(jpe?g|png|gif|webp)(\?|$)/i;

export const announcementImage = ({ cover_photo_url, attachment_urls }: Announcement) =>
  cover_photo_url || attachment_urls?.find((address) => PICTURE.test(address)) || null;
