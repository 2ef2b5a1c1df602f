import { supabase } from '@/data/client';
import { storage } from '@/device/storage';
import { signOut, useAuth } from '@/session/useAuth';

import './pictures';

const mockFiles = new Set<string>();

jest.mock('expo-file-system', () => {
  class Entry {
    uri: string;
    constructor(...parts: string[]) {
      this.uri = parts.join('/');
    }
    get name() {
      return this.uri.split('/').at(-1)!;
    }
    exists = true;
    list = () =>
      [...mockFiles].filter((uri) => uri.startsWith(`${this.uri}/`)).map((uri) => new Entry(uri));
    delete = () => void mockFiles.delete(this.uri);
  }
  return { File: Entry, Directory: Entry, Paths: { cache: 'file:///cache' } };
});

test('who signs out leaves no picked photo or video but what an upload still needs', async () => {
  const picked = (name: string) => `file:///cache/ImagePicker/${name}`;
  for (const name of ['sent.jpg', 'mine.mp4', 'hers.mp4']) mockFiles.add(picked(name));
  mockFiles.add('file:///cache/ImageManipulator/small.jpg').add('file:///cache/bill.pdf');
  const job = (name: string) => JSON.stringify({ items: [{ sourceUri: picked(name) }] });
  await storage.setItem('moments_upload_job_me', job('mine.mp4'));
  await storage.setItem('moments_upload_job_her', job('hers.mp4'));

  jest.spyOn(supabase.auth, 'signOut').mockResolvedValue({ error: null });
  useAuth.setState({ session: {} as never });
  await signOut();
  await new Promise(process.nextTick);
  expect([...mockFiles]).toEqual([
    picked('mine.mp4'),
    picked('hers.mp4'),
    'file:///cache/bill.pdf',
  ]);
});
