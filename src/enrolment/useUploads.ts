import { useState } from 'react';
import { useTranslation } from 'react-i18next';

import { uploadDossierDocument } from '@/data/enrolment';
import { errorText } from '@/data/errors';
import { uploadPhotoToStorage } from '@/data/journal';
import type { Result } from '@/data/result';
import { choosePhotos } from '@/device/camera';
import { compressImage } from '@/device/photos';
import { withSystemUi } from '@/session/appLock';
import { getSchoolId } from '@/session/useAuth';
import { showToast } from '@/ui';
import { skipSecondTap } from '@/ui/PressShield';

const storeDocument = (base64: string) =>
  uploadDossierDocument(getSchoolId(), 'temp', base64, `doc_${Date.now()}.jpg`);

const storePhoto = (base64: string) =>
  uploadPhotoToStorage(getSchoolId(), base64, `avatar_${Date.now()}.jpg`);

/** Picks one picture after the other and stores each at once; what is handed over names it. */
export function useUploads() {
  const { t } = useTranslation();
  const [uploading, setUploading] = useState(false);

  const pickFor =
    (store: (base64: string) => Promise<Result<string>>) =>
    async (onDone: (stored: string) => void) => {
      skipSecondTap();
      try {
        const [picked] = await withSystemUi(() => choosePhotos());
        if (!picked) return;
        setUploading(true);
        const { base64 } = await compressImage(picked.uri, picked.base64);
        if (!base64) return showToast(t('journal.photosIllisibles', { count: 1 }), 'error');
        const stored = await store(base64);
        if (stored.error === null) onDone(stored.data);
        else showToast(errorText(stored.error), 'error');
      } catch {
        showToast(t('common.error'), 'error');
      } finally {
        setUploading(false);
      }
    };

  return {
    uploading,
    pickDocImage: pickFor(storeDocument),
    pickStudentPhoto: pickFor(storePhoto),
  };
}

export type Uploads = ReturnType<typeof useUploads>;
