/*
 * Checks the order of children with unseen, seen and no moments, and that empty counts leave the
 * given order alone.
 */
import type { MomentCounts } from '@/data/moments';

import { storyOrder } from './storyOrder';

const count = (unseen: number, latestAt: string, latestUnseenAt: string | null) => ({
  unseen,
  total: 3,
  latestAt,
  latestUnseenAt,
});

test('the rings begin with what is new', () => {
  const children = ['none', 'seen', 'ten', 'eleven'].map((id) => ({ id }));
  const counts = {
    seen: count(0, '2027-01-04T12:00:00Z', null),
    ten: count(1, '2027-01-04T11:30:00Z', '2027-01-04T10:00:00Z'),
    eleven: count(2, '2027-01-04T11:00:00Z', '2027-01-04T11:00:00Z'),
  };
  const order = (among: MomentCounts) => storyOrder(children, among).map(({ id }) => id);
  // 'eleven' beats 'ten' on the unseen time, 11:00 against 10:00, although the latest moment of
  // 'ten' is from 11:30.
  expect(order(counts)).toEqual(['eleven', 'ten', 'seen', 'none']);
  expect(order({})).toEqual(['none', 'seen', 'ten', 'eleven']);
});
