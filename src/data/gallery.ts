import { storage } from '@/device/storage';

import { supabase } from './client';

const STORED_AS = 'gallery_signed_cache_v2';
const LIFETIME_S = 604_800;
/** A signed address is given out anew only while more than this is left of it. */
const REUSE_MARGIN_MS = 3_600_000;
const SAVE_DELAY_MS = 1500;
const THUMB_QUALITY = 70;

type Entry = { url: string; exp: number };
type Value = string | null | undefined;

let cache = new Map<string, Entry>();
let loading: Promise<void> | null = null;
let savePending = false;
let waiting: { paths: Set<string>; signed: Promise<void> } | null = null;

const bucket = () => supabase.storage.from('gallery');

/** How a stored reference reads: a file of the gallery, an older address used unchanged, or nothing. */
export function extractGalleryPath(
  value: Value,
): { path: string } | { passthrough: string } | null {
  if (!value || value.startsWith('file://')) return null;
  const inGallery = value.indexOf('/gallery/');
  if (inGallery >= 0) {
    return { path: value.slice(inGallery + '/gallery/'.length).split('?')[0]! };
  }
  if (value.startsWith('http')) return { passthrough: value };
  return { path: value.replace(/^gallery\//, '') };
}

async function readStored() {
  const into = cache;
  try {
    const stored: Record<string, Entry> = JSON.parse((await storage.getItem(STORED_AS)) ?? '{}');
    const now = Date.now();
    for (const [key, entry] of Object.entries(stored)) if (entry.exp > now) into.set(key, entry);
  } catch {
    // An unreadable copy is an empty one.
  }
}

const loadCache = () => (loading ??= readStored());

function persistSoon() {
  if (savePending) return;
  savePending = true;
  setTimeout(() => {
    savePending = false;
    storage.setItem(STORED_AS, JSON.stringify(Object.fromEntries(cache))).catch(() => {});
  }, SAVE_DELAY_MS);
}

function remember(into: typeof cache, key: string, url: string) {
  into.set(key, { url, exp: Date.now() + LIFETIME_S * 1000 });
  persistSoon();
}

/** For a sign-out. Answers that are still under way end up in the map that they left with. */
export function forgetGalleryUrls() {
  cache = new Map();
  storage.removeItem(STORED_AS).catch(() => {});
}

const fresh = (key: string) => {
  const entry = cache.get(key);
  return entry && entry.exp > Date.now() + REUSE_MARGIN_MS ? entry.url : null;
};

/** Pictures that are drawn together are asked for together, in one request. */
function sign(paths: string[]): Promise<void> {
  if (!waiting) {
    const asked = new Set<string>();
    const into = cache;
    const signed = Promise.resolve().then(async () => {
      waiting = null;
      const { data } = await bucket().createSignedUrls([...asked], LIFETIME_S);
      for (const { path, signedUrl } of data ?? []) {
        if (path && signedUrl) remember(into, path, signedUrl);
      }
    });
    waiting = { paths: asked, signed };
  }
  for (const path of paths) waiting.paths.add(path);
  return waiting.signed;
}

/** Signs a whole list in one request. A value whose signing fails keeps its older address. */
export async function signGalleryUrls(values: readonly Value[]): Promise<Map<string, string>> {
  await loadCache();
  const paths = new Map<string, string>();
  const addresses = new Map<string, string>();
  for (const value of values) {
    const file = extractGalleryPath(value);
    if (!file) continue;
    if ('passthrough' in file) addresses.set(value!, file.passthrough);
    else paths.set(value!, file.path);
  }

  const missing = [...paths.values()].filter((path) => !fresh(path));
  if (missing.length > 0) await sign(missing);
  for (const [value, path] of paths) {
    const entry = cache.get(path);
    if (entry) addresses.set(value, entry.url);
  }
  return addresses;
}

export const signGalleryUrl = async (value: Value) =>
  (value && (await signGalleryUrls([value])).get(value)) || null;

function cached(value: Value, suffix: string): string | null {
  const file = extractGalleryPath(value);
  if (!file) return null;
  if ('passthrough' in file) return file.passthrough;
  const entry = cache.get(file.path + suffix);
  return entry && entry.exp > Date.now() ? entry.url : null;
}

/** At once, without asking the backend. */
export const cachedGalleryUrl = (value: Value) => cached(value, '');

const thumbKey = (width: number) => `|w${width}`;

export const cachedGalleryThumb = (value: Value, width: number) => cached(value, thumbKey(width));

export async function signGalleryThumb(value: Value, width: number): Promise<string | null> {
  await loadCache();
  const file = extractGalleryPath(value);
  if (!file) return null;
  if ('passthrough' in file) return file.passthrough;
  const key = file.path + thumbKey(width);
  const known = fresh(key);
  if (known) return known;
  const into = cache;
  const { data } = await bucket().createSignedUrl(file.path, LIFETIME_S, {
    transform: { width, quality: THUMB_QUALITY },
  });
  if (!data?.signedUrl) return null;
  remember(into, key, data.signedUrl);
  return data.signedUrl;
}

/** For drawing: the signed address when it is known. */
export function resolveGalleryUrl(value: Value): string | null {
  if (!value || value.startsWith('file://')) return null;
  const known = cachedGalleryUrl(value);
  if (known) return known;
  return value.startsWith('http') ? value : bucket().getPublicUrl(value).data.publicUrl;
}

/**
 * For an image view. The phone keeps the picture under its path: a signed address is another one each
 * week, and would have all pictures loaded again.
 */
export function galleryPicture(address: string | null) {
  const file = extractGalleryPath(address);
  return address && file && 'path' in file ? { uri: address, cacheKey: file.path } : address;
}

export function recordPhotoPaths(record: {
  photo_url?: string | null;
  photo_urls?: string[] | null;
}): string[] {
  const several = record.photo_urls?.filter(Boolean) ?? [];
  if (several.length > 0) return several;
  return record.photo_url ? [record.photo_url] : [];
}

/** For somebody outside the app: an address that lasts its whole time from now on, if there is an answer. */
export async function renewGalleryUrl(address: string): Promise<string> {
  const file = extractGalleryPath(address);
  if (!file || 'passthrough' in file) return address;
  const { data } = await bucket().createSignedUrl(file.path, LIFETIME_S);
  return data?.signedUrl ?? address;
}

export const getPhotoSignedUrl = signGalleryUrl;

/** Removes the files that a journal procedure names as used by no record any more. */
export async function removeUnusedGalleryFiles(result: unknown): Promise<void> {
  const paths = (result as { paths?: unknown } | null)?.paths;
  if (!Array.isArray(paths)) return;
  const files = paths.filter((path): path is string => typeof path === 'string' && path !== '');
  if (files.length > 0)
    await bucket()
      .remove(files)
      .catch(() => {});
}
