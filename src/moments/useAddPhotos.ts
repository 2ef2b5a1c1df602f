import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';

import { uploadPhotoToAlbum } from '@/data/albums';
import { errorText, isOffline } from '@/data/errors';
import { choosePhotos } from '@/device/camera';
import { compressImage } from '@/device/photos';
import { withSystemUi } from '@/session/appLock';
import { getSchoolId, getUserId } from '@/session/useAuth';
import { showToast } from '@/ui';

/** Photos of the phone go straight into an album. */
export function useAddPhotos(albumId: string, reload: () => Promise<void>) {
  const { t } = useTranslation();
  const [progress, setProgress] = useState<{ done: number; total: number } | null>(null);
  const taken = useRef(false);

  async function add() {
    const picked = await withSystemUi(() => choosePhotos(Infinity));
    const total = picked.length;
    if (total === 0) return;

    let [ok, unreadable, problem] = [0, 0, ''];
    for (const [done, { uri, base64: fallback }] of picked.entries()) {
      setProgress({ done, total });
      const { base64 } = await compressImage(uri, fallback);
      if (!base64) {
        unreadable += 1;
        continue;
      }
      const name = `photo_${Date.now()}.jpg`;
      const { error } = await uploadPhotoToAlbum(albumId, getSchoolId(), getUserId(), base64, name);
      if (error === null) ok += 1;
      else problem = error;
      if (isOffline(problem)) break;
    }

    if (ok === total) showToast(t('journal.enregistre'));
    else {
      const told = [
        total > 1 && t('journal.plusieursEnEchec', { ok, ko: total - ok }),
        unreadable > 0 && t('journal.photosIllisibles', { count: unreadable }),
        problem && errorText(problem),
      ];
      showToast(told.filter(Boolean).join('\n'), 'error');
    }
    await reload();
  }

  async function pick() {
    if (taken.current) return;
    taken.current = true;
    await add().catch(() => showToast(t('common.error'), 'error'));
    setProgress(null);
    taken.current = false;
  }

  return { pick, progress };
}
