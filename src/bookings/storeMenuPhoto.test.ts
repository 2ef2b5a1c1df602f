/*
 * Checks when `storeMenuPhoto` removes the previous file, with the data layer mocked.
 */
import { removeCantineMenuFile, uploadCantineMenuImage, upsertMenuImage } from '@/data/canteen';
import { failed, ok } from '@/data/result';
import { useAuth } from '@/session/useAuth';

import { storeMenuPhoto } from './storeMenuPhoto';

jest.mock('@/data/canteen');

test('a photo is removed once another one has surely taken its place', async () => {
  useAuth.setState({ profile: { id: 'director', school_id: 's' } as never });
  jest.mocked(uploadCantineMenuImage).mockResolvedValue(ok('new.jpg'));
  // Needs a promise, because `storeMenuPhoto` calls `catch` on what it returns.
  jest.mocked(removeCantineMenuFile).mockResolvedValue();
  // No answer: the week may show either of them.
  jest.mocked(upsertMenuImage).mockResolvedValueOnce(failed('Network request failed'));
  expect((await storeMenuPhoto('', '2027-01-04', 'old.jpg')).error).not.toBeNull();
  expect(removeCantineMenuFile).not.toHaveBeenCalled();

  // Each prepared answer serves one call, so the second try succeeds.
  jest.mocked(upsertMenuImage).mockResolvedValueOnce(ok(null));
  expect(await storeMenuPhoto('', '2027-01-04', 'old.jpg')).toEqual(ok('new.jpg'));
  // The calls of both tries are counted: one removal in all, of the old file and not the new one.
  expect(jest.mocked(removeCantineMenuFile).mock.calls).toEqual([['old.jpg']]);
});
