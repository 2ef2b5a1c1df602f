/*
 * Signs out over a faked file system and checks which cache files remain. Importing the pictures
 * module is enough to register its sign-out handler. The fake keeps its files as URIs in one set,
 * which the test fills, the handler empties in part and the last check reads.
 */
import { supabase } from '@/data/client';
import { storage } from '@/device/storage';
import { signOut, useAuth } from '@/session/useAuth';

import './pictures';

/**
 * Jest moves the mock factory above the imports and lets it use outer variables only if their
 * names begin with mock.
 */
const mockFiles = new Set<string>();

jest.mock('expo-file-system', () => {
  // Stands for files and directories alike, since both are just a URI here.
  class Entry {
    uri: string;
    constructor(...parts: string[]) {
      this.uri = parts.join('/');
    }
    get name() {
      return this.uri.split('/').at(-1)!;
    }
    exists = true;
    /**
     * Lists direct children only: Print/1.pdf is found through the Print directory and not through
     * the cache directory itself.
     */
    list = () =>
      [...mockFiles]
        .filter((uri) => uri.slice(0, uri.lastIndexOf('/')) === this.uri)
        .map((uri) => new Entry(uri));
    delete = () => void mockFiles.delete(this.uri);
  }
  return { File: Entry, Directory: Entry, Paths: { cache: 'file:///cache' } };
});

test('who signs out leaves no photo, video or paper but what an upload still needs', async () => {
  const picked = (name: string) => `file:///cache/ImagePicker/${name}`;
  for (const name of ['sent.jpg', 'mine.mp4', 'hers.mp4']) mockFiles.add(picked(name));
  for (const name of [
    'ImageManipulator/small.jpg',
    'DocumentPicker/identity.jpg',
    'Print/1.pdf',
    'F2027-00012.pdf',
    'norvela_moment_1.mp4',
    '12-norvela_moment_1.mp4',
    'qr_retrait_1.png',
    'image_manager_disk_cache/1',
    'http-cache',
  ])
    mockFiles.add(`file:///cache/${name}`);
  const job = (name: string) => JSON.stringify({ items: [{ sourceUri: picked(name) }] });
  // Each of the two clips is named by a job under a different key, so a job that belongs to
  // somebody else must keep its file too.
  await storage.setItem('moments_upload_job_me', job('mine.mp4'));
  await storage.setItem('moments_upload_job_her', job('hers.mp4'));

  jest.spyOn(supabase.auth, 'signOut').mockResolvedValue({ error: null });
  useAuth.setState({ session: {} as never });
  await signOut();
  // The handler starts the removals without waiting for them, so they need a moment to finish
  // before the set is read.
  await new Promise(process.nextTick);
  // sent.jpg lay in the same folder as the two clips but no job names it, so it is gone; the two
  // image and http caches are left alone.
  expect([...mockFiles]).toEqual([
    picked('mine.mp4'),
    picked('hers.mp4'),
    'file:///cache/image_manager_disk_cache/1',
    'file:///cache/http-cache',
  ]);
});
