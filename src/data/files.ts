import { fold } from '@/i18n/fold';

import { supabase } from './client';
import { mapped, wrap } from './result';

const HOUR_S = 3600;
export const YEAR_S = 31_536_000;

const MIME_BY_EXTENSION: Record<string, string> = {
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  png: 'image/png',
  gif: 'image/gif',
  webp: 'image/webp',
  pdf: 'application/pdf',
  doc: 'application/msword',
  docx: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  xls: 'application/vnd.ms-excel',
  xlsx: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
};

export const extensionOf = (fileName: string) =>
  fileName.slice(fileName.lastIndexOf('.') + 1).toLowerCase();

export const contentTypeOf = (fileName: string, fallback = 'application/octet-stream') =>
  MIME_BY_EXTENSION[extensionOf(fileName)] ?? fallback;

/** Storage refuses names outside ASCII, and a slash would open a folder. The extension stays. */
export const safeFileName = (name: string) =>
  fold(name)
    .replace(/[^a-z0-9._-]+/g, '_')
    .replace(/\.{2,}/g, '.')
    .slice(-100) || 'file';

/** In a plain loop: `Uint8Array.from` stops the app for seconds over a large photo. */
export function bytesOf(base64: string) {
  const text = atob(base64);
  const bytes = new Uint8Array(text.length);
  for (let place = 0; place < text.length; place += 1) bytes[place] = text.charCodeAt(place);
  return bytes;
}

/** Answers the path. Whoever loads the file may keep it for `seconds`. */
export const store = (
  bucket: string,
  path: string,
  base64: string,
  { type = contentTypeOf(path), seconds = HOUR_S } = {},
) =>
  mapped(
    wrap(
      supabase.storage.from(bucket).upload(path, bytesOf(base64), {
        contentType: type,
        cacheControl: String(seconds),
        upsert: true,
      }),
    ),
    () => path,
  );
