/*
 * Merges the day's entries with its announcements into one list of cards. Entries are taken in the
 * order given and must come latest first; announcements are sorted here. Neighbouring entries
 * share a card until a photo or an announcement breaks the run.
 */
import { format } from 'date-fns';

import { recordPhotoPaths } from '@/data/gallery';
import type { DailyRecord } from '@/data/journal';

type Entry = Pick<DailyRecord, 'id' | 'record_type' | 'time' | 'photo_url' | 'photo_urls'>;
type Post = { id: string; published_at: string | null; created_at: string };

export type FeedCard<Row, Announcement> =
  | { kind: 'announcement'; id: string; announcement: Announcement; time: string }
  | { kind: 'photo'; id: string; record: Row }
  | { kind: 'rows'; id: string; rows: Row[] };

/** So many entries at least stand between two announcements. */
const ROOM = 4;

/**
 * Local time with seconds compares as plain text with an entry's time. The date is lost, so
 * announcements must belong to the day shown.
 */
const clockOf = ({ published_at, created_at }: Post) =>
  format(new Date(published_at ?? created_at), 'HH:mm:ss');

/** The day as it went, the latest first; entries without a photo share a card. */
export function feedCards<Row extends Entry, Announcement extends Post>(
  records: readonly Row[],
  announcements: readonly Announcement[],
): FeedCard<Row, Announcement>[] {
  const posts = announcements
    .map((announcement) => ({ announcement, time: clockOf(announcement) }))
    .sort((a, b) => b.time.localeCompare(a.time));
  const cards: FeedCard<Row, Announcement>[] = [];
  const post = ({ announcement, time }: (typeof posts)[number]) =>
    cards.push({
      kind: 'announcement',
      id: announcement.id,
      announcement,
      time: time.slice(0, 5),
    });

  // Starts full, so the first announcement may stand above all entries.
  let sinceLast = ROOM;
  for (const record of records) {
    // At equal times the announcement goes first. An entry without a time counts as older than any
    // announcement.
    if (posts[0] && posts[0].time >= (record.time ?? '') && sinceLast >= ROOM) {
      post(posts.shift()!);
      sinceLast = 0;
    }
    sinceLast += 1;
    // Read after a possible announcement, so that one just placed starts a new rows card.
    const last = cards.at(-1);
    if (record.record_type === 'photo' && recordPhotoPaths(record).length > 0) {
      cards.push({ kind: 'photo', id: record.id, record });
    } else if (last?.kind === 'rows') {
      last.rows.push(record);
    } else {
      cards.push({ kind: 'rows', id: `rows-${record.id}`, rows: [record] });
    }
  }
  // Whatever is left follows the last entry, without the spacing.
  posts.forEach(post);
  return cards;
}
