import { fetchWithTimeout } from './client';
import { errorText } from './errors';

/** An upload that the test moves along. */
class Upload {
  /**
   * The request is created inside the code under test, so this is how the test gets hold of it.
   */
  static last: Upload;
  upload = { onprogress: () => {} };
  status = 200;
  responseText = 'stored';
  onload = () => {};
  onabort = () => {};
  onloadend = () => {};
  open = jest.fn();
  send = jest.fn();
  constructor() {
    Upload.last = this;
  }
  abort() {
    this.onabort();
    this.onloadend();
  }
}

/**
 * Turns a rejection into the words that a person would read. A request that succeeds gives null,
 * which fails the `toMatch` checks.
 */
const failure = (request: Promise<unknown>) =>
  request.then(
    () => null,
    ({ message }: Error) => errorText(message),
  );

beforeEach(() => jest.useFakeTimers());
afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});

test('without an answer in time, the person learns that another try is safe', async () => {
  jest
    .spyOn(globalThis, 'fetch')
    .mockImplementation(
      (_, options) =>
        new Promise((_resolve, reject) =>
          options!.signal!.addEventListener('abort', () => reject(new Error('Canceled'))),
        ),
    );
  // The handler is attached before the clock moves, so the rejection finds someone waiting for it.
  const told = failure(fetchWithTimeout('https://x/rest/v1/payments', { body: '{}' }));
  await jest.advanceTimersByTimeAsync(15_000);
  expect(await told).toMatch(/^La réponse n'est pas arrivée/);
});

test('a file may take long, but not stand still', async () => {
  Object.assign(globalThis, { XMLHttpRequest: Upload });
  const send = () => fetchWithTimeout('https://x/storage/v1/object/a', { body: new Uint8Array(1) });
  const arrives = send();
  // Nine steps of 14 seconds make 126 in all, far beyond the limit of 15, yet no pause between two
  // signs of progress reaches it.
  for (let part = 0; part < 9; part += 1) {
    await jest.advanceTimersByTimeAsync(14_000);
    Upload.last.upload.onprogress();
  }
  Upload.last.onload();
  expect(await (await arrives).text()).toBe('stored');

  const stops = failure(send());
  await jest.advanceTimersByTimeAsync(15_000);
  expect(await stops).toMatch(/^La réponse n'est pas arrivée/);
});
