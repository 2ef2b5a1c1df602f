/*
 * Checks how announcements and photos are woven into the day's entries, drawing the cards as one
 * line of text so that order and grouping can be compared at once.
 */
import { feedCards } from './parentFeed';

const record = (id: string, time: string, photo_url: string | null = null, record_type = 'meal') =>
  ({ id, time, record_type, photo_url, photo_urls: null }) as const;
/**
 * The clock is read as local time before it becomes UTC, so the expected hours hold in any time
 * zone.
 */
const news = (id: string, clock: string) => ({
  id,
  published_at: new Date(`2027-01-04T${clock}`).toISOString(),
  created_at: '2027-01-01T00:00:00Z',
});

/** "a b | photo c | !news" */
const drawn = (...feed: Parameters<typeof feedCards>) =>
  feedCards(...feed)
    .map((card) =>
      card.kind === 'rows'
        ? card.rows.map(({ id }) => id).join(' ')
        : card.kind === 'photo'
          ? `photo ${card.record.id}`
          : `!${card.announcement.id} ${card.time}`,
    )
    .join(' | ');

/**
 * Ten entries an hour apart, from 19:00 for a down to 10:00 for j.
 */
const ten = [...'abcdefghij'].map((id, index) => record(id, `1${9 - index}:00:00`));

test.each([
  ['two that are newer than all', [news('old', '20:00'), news('new', '21:00')]],
  ['in any order', [news('new', '21:00'), news('old', '20:00')]],
])('four entries stand between two announcements: %s', (_, announcements) => {
  expect(drawn(ten, announcements)).toBe('!new 21:00 | a b c d | !old 20:00 | e f g h i j');
});

test('photos and announcements have cards of their own where they belong in the day', () => {
  // A photo entry without a picture joins the rows card of the arrival, while the dawn
  // announcement, older than all entries, closes the feed.
  const day = [
    record('nap', '14:00:00'),
    record('c', '13:00:00', 's/photo.jpg', 'photo'),
    record('without picture', '12:30:00', null, 'photo'),
    record('arrival', '08:00:00', null, 'checkin'),
  ];
  expect(drawn(day, [news('noon', '12:45'), news('dawn', '06:00')])).toBe(
    'nap | photo c | !noon 12:45 | without picture arrival | !dawn 06:00',
  );
  expect(drawn([], [news('dawn', '06:00')])).toBe('!dawn 06:00');
});
