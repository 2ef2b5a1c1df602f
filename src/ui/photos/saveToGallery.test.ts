/*
 * Checks what `saveToGallery` hands to the media library and answers for remote, local, refused
 * and failed photos, with download and library mocked.
 */
import { download } from '@/device/fileTransfer';
import { addToGallery, mayAddToGallery } from '@/device/mediaLibrary';

import { saveToGallery } from './saveToGallery';

jest.mock('@/device/fileTransfer');
jest.mock('@/device/mediaLibrary');

const allowed = jest.mocked(mayAddToGallery);
const fetched = jest.mocked(download);

beforeEach(() => {
  // Clearing forgets the calls but keeps the implementations, so the defaults are set again below
  // for every test.
  jest.clearAllMocks();
  allowed.mockResolvedValue(true);
  fetched.mockImplementation(async (_url, name) => `cache/${name}`);
});

// The query is cut off before the extension is read, and 'PNG' is lowered; 'gif' is not among the
// known extensions and becomes 'jpg'. A local file is passed on without a download.
test.each([
  ['https://x.test/a/b.PNG?token=a.b', /^cache\/norvela_\d+\.png$/],
  ['https://x.test/a/b.gif', /^cache\/norvela_\d+\.jpg$/],
  ['file:///photo.heic', /^file:\/\/\/photo\.heic$/],
])('%s is kept on the phone', async (uri, kept) => {
  expect(await saveToGallery(uri)).toBe('ok');
  expect(addToGallery).toHaveBeenCalledWith(expect.stringMatching(kept));
});

test('a refusal fetches nothing, and a failed fetch is an error', async () => {
  allowed.mockResolvedValue(false);
  expect(await saveToGallery('https://x.test/a.jpg')).toBe('denied');
  expect(fetched).not.toHaveBeenCalled();

  allowed.mockResolvedValue(true);
  fetched.mockRejectedValue(new Error('404'));
  expect(await saveToGallery('https://x.test/a.jpg')).toBe('error');
  expect(addToGallery).not.toHaveBeenCalled();
});
