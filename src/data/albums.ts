/*
 * Reads and changes albums and their photos, and keeps the gallery bucket in step with the rows.
 * Lists of albums pass through withCovers, which turns stored cover paths into addresses that can
 * be shown. An upload stores the file before the row and a deletion removes the row before the
 * file, so a break in between leaves a spare file rather than a photo without one.
 */
import { newId } from '@/device/newId';

import { supabase } from './client';
import type { TablesInsert, TablesUpdate } from './database.types';
import { isOffline } from './errors';
import { safeFileName, store, YEAR_S } from './files';
import { removeUnusedGalleryFiles, resolveGalleryUrl, signGalleryUrls } from './gallery';
import { insertOnce, orGone } from './once';
import { beyond, type Last } from './pages';
import { changed, failed, mapped, ok, type Result, wrap } from './result';

async function withCovers<T extends { cover_photo_url: string | null }>(
  request: Promise<Result<T[]>>,
): Promise<Result<T[]>> {
  const albums = await request;
  if (albums.error !== null) return albums;
  // Has to finish before the covers are resolved below, which happens without waiting.
  await signGalleryUrls(albums.data.map(({ cover_photo_url }) => cover_photo_url));
  return ok(
    albums.data.map((album) => ({
      ...album,
      cover_photo_url: resolveGalleryUrl(album.cover_photo_url),
    })),
  );
}

/** A child's albums: its own, its class's, its level's and the whole school's. */
export async function fetchAlbumsByStudent(schoolId: string, studentId: string, classId?: string) {
  // Without a class, or when this lookup fails, the level stays empty and its condition is
  // dropped: the list is then shorter, not an error.
  const level = classId
    ? (await wrap(supabase.from('classes').select('level_id').eq('id', classId).maybeSingle())).data
        ?.level_id
    : null;
  // Each wider condition demands that the narrower ids are null. An album with both a class and
  // another child of that class is thus not shown to this one.
  const meantFor = [
    `student_id.eq.${studentId}`,
    classId && `and(class_id.eq.${classId},student_id.is.null)`,
    level && `and(level_id.eq.${level},student_id.is.null,class_id.is.null)`,
    'and(student_id.is.null,class_id.is.null,level_id.is.null)',
  ];
  return withCovers(
    wrap(
      supabase
        .from('albums')
        .select('*, photos(count)')
        .eq('school_id', schoolId)
        .or(meantFor.filter(Boolean).join(','))
        .order('created_at', { ascending: false }),
    ),
  );
}

type Page = { limit: number; last?: Last };

/** Without `classIds` every album that is no child's own; with them, those of no class or of these. */
export function fetchAlbums(schoolId: string, classId?: string, classIds?: string[], page?: Page) {
  // The id settles the order of albums created at the same moment, so that a next page can start
  // exactly after the last row.
  let albums = supabase
    .from('albums')
    .select(
      `*, photos(count), class:classes(name, level:levels(name)),
       student:students(first_name, last_name)`,
    )
    .eq('school_id', schoolId)
    .is('student_id', null)
    .order('created_at', { ascending: false })
    .order('id', { ascending: false });
  if (classId) albums = albums.eq('class_id', classId);
  // An empty list is not the same as none: it leaves just the albums without a class, while
  // undefined sets no limit.
  if (classIds) {
    albums = classIds.length
      ? albums.or(`class_id.is.null,class_id.in.(${classIds.join(',')})`)
      : albums.is('class_id', null);
  }
  if (page) albums = albums.limit(page.limit);
  // A second or() is combined with the first by "and", so paging does not widen the choice of
  // classes.
  if (page?.last) albums = albums.or(beyond('lt', page.last));
  return withCovers(wrap(albums));
}

export const fetchAlbumById = (albumId: string) =>
  wrap(supabase.from('albums').select().eq('id', albumId).single());

export const countPhotos = (albumId: string) =>
  mapped(
    wrap(supabase.from('albums').select('photos(count)').eq('id', albumId).single()),
    ({ photos }) => photos[0]?.count ?? 0,
  );

export const createAlbum = (row: TablesInsert<'albums'>) => insertOnce('albums', row);

export const updateAlbum = (albumId: string, values: TablesUpdate<'albums'>) =>
  changed(supabase.from('albums').update(values).eq('id', albumId).select());

/** The oldest first. */
export function fetchPhotos(albumId: string, limit = 1000, last?: Last) {
  // Ascending, which is why the next page asks for "gt" where the albums, newest first, ask for
  // "lt".
  const photos = supabase
    .from('photos')
    .select()
    .eq('album_id', albumId)
    .order('created_at')
    .order('id')
    .limit(limit);
  return wrap(last ? photos.or(beyond('gt', last)) : photos);
}

/**
 * A caller that tries again should pass the same id, by which the row of an earlier try is found.
 * The path carries the time, so each try normally has its own file, and a row with another url
 * shows that this file is not needed.
 */
export async function uploadPhotoToAlbum(
  albumId: string,
  schoolId: string,
  uploadedBy: string,
  base64: string,
  fileName: string,
  caption?: string,
  id = newId(),
) {
  const path = `${schoolId}/albums/${albumId}/${Date.now()}_${safeFileName(fileName)}`;
  const upload = await store('gallery', path, base64, { type: 'image/jpeg', seconds: YEAR_S });
  if (upload.error !== null) return upload;
  let photo = await insertOnce('photos', {
    id,
    album_id: albumId,
    school_id: schoolId,
    uploaded_by: uploadedBy,
    url: path,
    caption: caption || null,
  });
  if (photo.error !== null) {
    // The row may still come.
    if (isOffline(photo.error)) return photo;
    // The filter on photos.id narrows the nested photos and not the albums. An empty list
    // therefore means no such album, while an album without photos means that the row was refused.
    const { data: albums } = await wrap(
      supabase.from('albums').select('photos(*)').eq('id', albumId).eq('photos.id', id),
    );
    // When this lookup fails too, it is unknown whether the row exists, so the file is kept.
    if (!albums) return photo;
    const [stored] = albums.flatMap(({ photos }) => photos);
    if (stored) photo = ok(stored);
    else if (albums.length === 0) photo = failed('ALBUM_NOT_FOUND');
  }
  // Refused, or arrived before with a file of its own.
  if (photo.data?.url !== path) await supabase.storage.from('gallery').remove([path]);
  return photo;
}

/** The rows go first; their files only when no other row shows them. */
async function removed(answer: Promise<Result<unknown>>): Promise<Result<null>> {
  const { data, error } = await answer;
  if (error !== null) return failed(error);
  await removeUnusedGalleryFiles(data);
  return ok(null);
}

export const deletePhoto = (photoId: string) =>
  orGone(
    removed(wrap(supabase.rpc('rpc_delete_album_photo', { p_id: photoId }))),
    supabase.from('photos').select('id').eq('id', photoId),
  );

export const deleteAlbum = (albumId: string) =>
  orGone(
    removed(wrap(supabase.rpc('rpc_delete_album', { p_id: albumId }))),
    supabase.from('albums').select('id').eq('id', albumId),
  );
