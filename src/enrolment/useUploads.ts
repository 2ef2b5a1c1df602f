/*
 * Lets the user pick a picture, stores it under the current school and hands the resulting string
 * to the caller. Both pickers come from one function and differ only in the store function given
 * to it. They share a single busy flag, so an upload of either kind shows as busy for both.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';

import { uploadDossierDocument } from '@/data/enrolment';
import { errorText } from '@/data/errors';
import { uploadPhotoToStorage } from '@/data/journal';
import type { Result } from '@/data/result';
import { getSchoolId } from '@/session/useAuth';
import { pickPhoto, showToast, skipSecondTap } from '@/ui';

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
        const photo = await pickPhoto();
        if (photo.error !== null) return showToast(photo.error, 'error');
        // Neither an error nor a picture: nothing was chosen, so it ends without a message and
        // without calling `onDone`.
        if (!photo.data) return;
        // Raised only after the picking, so an open picker does not count as an upload.
        setUploading(true);
        const stored = await store(photo.data.base64);
        if (stored.error === null) onDone(stored.data);
        else showToast(errorText(stored.error), 'error');
      } catch {
        // Reached by what throws; failures returned as a `Result` are reported above.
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
