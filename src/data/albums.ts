import { supabase } from './client';
import type { TablesInsert, TablesUpdate } from './database.types';
import { bytesOf, safeFileName } from './files';
import { resolveGalleryUrl, signGalleryUrls } from './gallery';
import { YEAR_S } from './journal';
import { changed, ok, type Result, wrap } from './result';

async function withCovers<T extends { cover_photo_url: string | null }>(
  request: Promise<Result<T[]>>,
): Promise<Result<T[]>> {
  const albums = await request;
  if (albums.error !== null) return albums;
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
  const level = classId
    ? (await wrap(supabase.from('classes').select('level_id').eq('id', classId).maybeSingle())).data
        ?.level_id
    : null;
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

/** Without `classIds` every album that is no child's own; with them, those of no class or of these. */
export function fetchAlbums(schoolId: string, classId?: string, classIds?: string[]) {
  let albums = supabase
    .from('albums')
    .select(
      `*, photos(count), class:classes(name, level:levels(name)),
       student:students(first_name, last_name)`,
    )
    .eq('school_id', schoolId)
    .is('student_id', null)
    .order('created_at', { ascending: false });
  if (classId) albums = albums.eq('class_id', classId);
  if (classIds) {
    albums = classIds.length
      ? albums.or(`class_id.is.null,class_id.in.(${classIds.join(',')})`)
      : albums.is('class_id', null);
  }
  return withCovers(wrap(albums));
}

export const fetchAlbumById = (albumId: string) =>
  wrap(supabase.from('albums').select().eq('id', albumId).single());

export const createAlbum = (row: TablesInsert<'albums'>) =>
  wrap(supabase.from('albums').insert(row).select().single());

export const updateAlbum = (albumId: string, values: TablesUpdate<'albums'>) =>
  changed(supabase.from('albums').update(values).eq('id', albumId).select());

export const fetchPhotos = (albumId: string) =>
  wrap(supabase.from('photos').select().eq('album_id', albumId).order('created_at'));

export async function uploadPhotoToAlbum(
  albumId: string,
  schoolId: string,
  uploadedBy: string,
  base64: string,
  fileName: string,
  caption?: string,
) {
  const path = `${schoolId}/albums/${albumId}/${Date.now()}_${safeFileName(fileName)}`;
  const upload = await wrap(
    supabase.storage.from('gallery').upload(path, bytesOf(base64), {
      contentType: 'image/jpeg',
      cacheControl: YEAR_S,
      upsert: true,
    }),
  );
  if (upload.error !== null) return upload;
  return wrap(
    supabase
      .from('photos')
      .insert({
        album_id: albumId,
        school_id: schoolId,
        uploaded_by: uploadedBy,
        url: path,
        caption: caption || null,
      })
      .select()
      .single(),
  );
}

/** Removes the files that no album shows any more; when that cannot be told, they stay. */
async function removeUnused(urls: string[]): Promise<void> {
  const paths = urls.filter((url) => url && !url.startsWith('http'));
  if (paths.length === 0) return;
  const [photos, covers] = await Promise.all([
    wrap(supabase.from('photos').select('url').in('url', paths)),
    wrap(supabase.from('albums').select('cover_photo_url').in('cover_photo_url', paths)),
  ]);
  if (photos.error !== null || covers.error !== null) return;
  const used = new Set([
    ...photos.data.map(({ url }) => url),
    ...covers.data.map(({ cover_photo_url }) => cover_photo_url),
  ]);
  const unused = paths.filter((path) => !used.has(path));
  if (unused.length > 0) await supabase.storage.from('gallery').remove(unused);
}

export async function deletePhoto(photoId: string, path: string): Promise<Result<null>> {
  const row = await changed(supabase.from('photos').delete().eq('id', photoId).select('id'));
  if (row.error !== null) return row;
  await removeUnused([path]);
  return ok(null);
}

/** The album takes its photos' rows along. */
export async function deleteAlbum(albumId: string): Promise<Result<null>> {
  const photos = await wrap(supabase.from('photos').select('url').eq('album_id', albumId));
  if (photos.error !== null) return photos;
  const album = await changed(supabase.from('albums').delete().eq('id', albumId).select('id'));
  if (album.error !== null) return album;
  await removeUnused(photos.data.map(({ url }) => url));
  return ok(null);
}
