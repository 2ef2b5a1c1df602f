import { failed, ok, type Result } from '@/data/result';
import { choosePhotos, type PickedPhoto, takePhoto } from '@/device/camera';
import { type CompressedPhoto, compressImage, type PhotoSize } from '@/device/photos';
import { t } from '@/i18n';
import { withSystemUi } from '@/session/appLock';

export type PhotoSource = 'camera' | 'library';

/** The pictures as the phone has them; none when the person changed their mind. */
export async function openPhotos(
  source: PhotoSource,
  limit?: number,
  square?: boolean,
): Promise<Result<PickedPhoto[]>> {
  const photos = await withSystemUi<PickedPhoto[] | null>(() =>
    source === 'camera' ? takePhoto() : choosePhotos(limit, square),
  );
  return photos ? ok(photos) : failed(t('common.cameraNeeded'));
}

/** One picture, small enough to send; null when the person changed their mind. */
export async function pickPhoto(
  source: PhotoSource = 'library',
  size: PhotoSize = {},
): Promise<Result<CompressedPhoto | null>> {
  const picked = await openPhotos(source);
  if (picked.error !== null) return picked;
  const [photo] = picked.data;
  if (!photo) return ok(null);
  const png = size.png && /\.png$/i.test(photo.fileName ?? photo.uri);
  const small = await compressImage(photo.uri, photo.base64, { ...size, png });
  return small.base64 ? ok(small) : failed(t('journal.photosIllisibles', { count: 1 }));
}
