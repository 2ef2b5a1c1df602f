import { cachedGalleryUrl, recordPhotoPaths, signGalleryUrls } from '@/data/gallery';
import { type DailyRecord, fetchStudentPhotos } from '@/data/journal';

/** A child's latest photo entries, whose photos can then be drawn at once. */
export async function fetchPhotoPosts(studentId: string) {
  const posts = await fetchStudentPhotos(studentId);
  await signGalleryUrls(posts.data?.flatMap(recordPhotoPaths) ?? []);
  return posts;
}

export const addressesOf = (posts: readonly DailyRecord[]) =>
  posts.flatMap(recordPhotoPaths).flatMap((path) => cachedGalleryUrl(path) ?? []);
