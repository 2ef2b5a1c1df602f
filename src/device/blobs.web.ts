/** What a phone keeps as files, a browser keeps in its database, where it outlives the page. */
const DATABASE = 'files';

const opened = () =>
  new Promise<IDBDatabase>((resolve, reject) => {
    const request = indexedDB.open(DATABASE, 1);
    request.onupgradeneeded = () => request.result.createObjectStore(DATABASE);
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });

async function inDatabase<T>(ask: (files: IDBObjectStore) => IDBRequest<T>): Promise<T> {
  const database = await opened();
  try {
    const transaction = database.transaction(DATABASE, 'readwrite');
    const request = ask(transaction.objectStore(DATABASE));
    await new Promise((resolve, reject) => {
      transaction.oncomplete = resolve;
      transaction.onabort = () => reject(transaction.error);
    });
    return request.result;
  } finally {
    database.close();
  }
}

const KEPT = '#kept=';
const pathOf = (uri: string) => uri.split(KEPT)[1];

/** The address shows the file while the page is open; `blobOf` reads it at any time. */
export async function keepBlob(blob: Blob, path: string): Promise<string> {
  await inDatabase((files) => files.put(blob, path));
  return `${URL.createObjectURL(blob)}${KEPT}${path}`;
}

/** Rejects when there is no such file. */
export async function blobOf(uri: string): Promise<Blob> {
  const path = pathOf(uri);
  if (!path) return (await fetch(uri)).blob();
  const blob: Blob | undefined = await inDatabase((files) => files.get(path));
  if (!blob) throw new Error(`No file ${path}`);
  return blob;
}

export async function dropBlob(uri: string): Promise<void> {
  const path = pathOf(uri);
  if (path) await inDatabase((files) => files.delete(path));
}

/** Drops the files from one name to another, in the order of the alphabet. */
export const dropBlobs = async (from: string, to: string): Promise<void> => {
  await inDatabase((files) => files.delete(IDBKeyRange.bound(from, to)));
};
