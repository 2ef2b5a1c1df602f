/*
 * Checks the phone's video tools with the native packages mocked and the files kept as strings in
 * a map. The mocks share that map: a frame or a cut written by one is moved by another, and the
 * tests read the result from it. The editor mock keeps its listeners by name, so a test can play
 * the person's part by calling them.
 */
import { compressVideo, grabFrame, trimVideo } from './videoTools';

/**
 * Jest lifts the mock calls above the imports and lets their factories use only outside names that
 * begin with "mock". The file system factory runs during import, before these are set, so it may
 * touch them only inside methods. The compressor and the editor are required late and may read
 * them at once.
 */
const mockFiles = new Map<string, string>();
const mockCompress = jest.fn(async (uri: string, _options: { maxSize: number }) => uri);
const mockSize = { width: 0, height: 0 };
const mockEditor = {
  listeners: {} as Record<string, ((event: object) => void) | undefined>,
  closeEditor: jest.fn(),
  // Removing a subscription deletes its entry, so an empty listeners object proves that trimVideo
  // let go of them all.
  on: (name: string) => (listener: () => void) => {
    mockEditor.listeners[name] = listener;
    return { remove: () => delete mockEditor.listeners[name] };
  },
};

/** The bytes of a file stand as letters. */
function mockOpen(uri: string) {
  // Read anew at each call, so that a read after a write sees the new bytes.
  const content = () => mockFiles.get(uri) ?? '';
  return {
    offset: 0,
    size: content().length,
    readBytesSync(length: number) {
      // Latin-1 turns each character up to 255 into exactly one byte, so string positions equal
      // file offsets.
      return Uint8Array.from(Buffer.from(content().substr(this.offset, length), 'latin1'));
    },
    // Overwrites in place. Neither this nor the read moves the offset, which is enough because
    // forgetPlace sets it before each access.
    writeBytesSync(bytes: Uint8Array) {
      const [before, after] = [this.offset, this.offset + bytes.length];
      const written = Buffer.from(bytes).toString('latin1');
      mockFiles.set(uri, content().slice(0, before) + written + content().slice(after));
    },
    close() {},
  };
}

jest.mock('expo-file-system', () => ({
  FileMode: {},
  Paths: { cache: 'file:///cache' },
  File: class {
    uri: string;
    constructor(...parts: string[]) {
      this.uri = parts.join('/');
    }
    open = () => mockOpen(this.uri);
    async move(to: { uri: string }) {
      mockFiles.set(to.uri, mockFiles.get(this.uri)!);
      mockFiles.delete(this.uri);
      // takeFrame and trimVideo read the address from the moved file, so it has to follow the
      // move.
      this.uri = to.uri;
    }
  },
}));
jest.mock('react-native-compressor', () => ({
  Video: { compress: mockCompress },
  getVideoMetaData: async () => mockSize,
}));
jest.mock('react-native-video-trim', () => ({
  __esModule: true,
  default: {
    onFinishTrimming: mockEditor.on('finish'),
    onHide: mockEditor.on('hide'),
    onError: mockEditor.on('error'),
    closeEditor: mockEditor.closeEditor,
  },
  showEditor: () => {},
  // Named after the second, as on a phone.
  async getFrameAt(uri: string) {
    mockFiles.set('file:///cache/frame_1798795775.jpg', `frame of ${uri}`);
    // Gives a second call the chance to overwrite the file before the first has moved it. Without
    // the queue in grabFrame both pictures could end up with the same content.
    await null;
    return { outputPath: '/cache/frame_1798795775.jpg' };
  },
}));
jest.mock('react-native/Libraries/Image/Image', () => ({
  __esModule: true,
  default: { getSize: async () => ({ width: 720, height: 1280 }) },
}));

// 1080 × 1920 is scaled by 720 / 1080, which takes 1920 to 1280. 3840 × 2160 is scaled by a third,
// also to 1280. For 640 × 480 the factor would be 1.5, but it is capped at 1, so 640 stays.
test.each([
  [1080, 1920, 1280],
  [3840, 2160, 1280],
  [640, 480, 640],
])('a video of %i × %i keeps a long side of %i', async (width, height, maxSize) => {
  Object.assign(mockSize, { width, height });
  await compressVideo('clip', { shortSide: 720, bitsPerSecond: 1_800_000 }, () => {});
  expect(mockCompress.mock.lastCall![1]).toMatchObject({ maxSize, bitrate: 1_800_000 });
});

test('a compressed video no longer tells where it was filmed', async () => {
  // The length counts the 8 bytes of the head and sits in the last of four bytes, so a box made
  // here must stay below 256 bytes.
  const box = (kind: string, ...content: string[]) => {
    const inside = content.join('');
    return `\0\0\0${String.fromCharCode(8 + inside.length)}${kind}${inside}`;
  };
  const place = box('\u00a9xyz', '+33.5731-007.5898/');
  // The sound holds the same bytes as the place box. They must survive, which shows that the box
  // is found by walking the structure and not by searching for its letters.
  const film = (...notes: string[]) =>
    box('ftyp', 'isom') +
    box('mdat', `sound${place}`) +
    box('moov', box('mvhd', '1'), box('udta', ...notes));
  mockFiles.set('clip', film(box('name', 'Ferme'), place));
  await compressVideo('clip', { shortSide: 720, bitsPerSecond: 1_800_000 }, () => {});
  // The place box becomes a free one with 18 zero bytes, as many as the text had, so nothing after
  // it shifts.
  expect(mockFiles.get('clip')).toBe(film(box('name', 'Ferme'), box('free', '\0'.repeat(18))));
});

test('two pictures of one second do not take each other’s place', async () => {
  const options = { atMs: 0, maxWidth: 200, quality: 60 };
  const frames = await Promise.all(['a', 'b'].map((clip) => grabFrame(clip, options)));
  // Both names may carry the same time; the counter in takeFrame still tells them apart.
  expect(frames.map(({ uri }) => mockFiles.get(uri))).toEqual(['frame of a', 'frame of b']);
});

const texts = { header: '', cancel: '', save: '', trimming: '' };
const tell = (name: string, event = {}) => mockEditor.listeners[name]!(event);

test('the editor hands over what was cut, nothing, or its failure, and is left alone then', async () => {
  mockFiles.set('file:///files/cut.mp4', 'cut');
  // trimVideo runs up to its first await before it returns, so its listeners are in place for the
  // next line.
  const cut = trimVideo('clip', 30_000, texts);
  // 12,000.4 − 2,000 rounds to 10,000. The duration of 1 would count only if that difference were
  // not above 0.
  tell('finish', { outputPath: '/files/cut.mp4', startTime: 2000, endTime: 12_000.4, duration: 1 });
  // Finishing only notes the cut; hiding the editor is what settles the promise.
  tell('hide');
  const { uri, durationMs } = (await cut)!;
  expect([mockFiles.get(uri), durationMs]).toEqual(['cut', 10_000]);

  const given = trimVideo('clip', 30_000, texts);
  tell('hide');
  expect(await given).toBeNull();

  const broken = trimVideo('clip', 30_000, texts);
  tell('error', { message: 'no encoder' });
  await expect(broken).rejects.toThrow('no encoder');
  expect(mockEditor.closeEditor).toHaveBeenCalled();
  expect(mockEditor.listeners).toEqual({});
});
