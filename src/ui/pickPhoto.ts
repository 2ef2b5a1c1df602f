import { failed, ok, type Result } from '@/data/result';
import { choosePhotos, takePhoto } from '@/device/camera';
import { type CompressedPhoto, compressImage, type PhotoSize } from '@/device/photos';
import { t } from '@/i18n';
import { withSystemUi } from '@/session/appLock';

/** One picture, small enough to send; null when the person changed their mind. */
export async function pickPhoto(
  source: 'camera' | 'library' = 'library',
  size: PhotoSize = {},
): Promise<Result<CompressedPhoto | null>> {
  const picked = await withSystemUi<Awaited<ReturnType<typeof takePhoto>>>(() =>
    source === 'camera' ? takePhoto() : choosePhotos(),
  );
  if (!picked) return failed(t('common.cameraNeeded'));
  const [photo] = picked;
  if (!photo) return ok(null);
  const png = size.png && /\.png$/i.test(photo.fileName ?? photo.uri);
  const small = await compressImage(photo.uri, photo.base64, { ...size, png });
  return small.base64 ? ok(small) : failed(t('journal.photosIllisibles', { count: 1 }));
}
