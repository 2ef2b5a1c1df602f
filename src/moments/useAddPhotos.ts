/*
 * Ties picking to sending for one album: a successful pick from the library goes straight into
 * `send`, which uploads the list as one action and answers what was stored. Two messages are kept
 * in separate states, one filled by the picker and one by the action, and are joined only when
 * handed out.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';

import { uploadPhotoToAlbum } from '@/data/albums';
import { mapped } from '@/data/result';
import { getSchoolId, getUserId } from '@/session/useAuth';
import { useOneAction, usePhotos } from '@/ui';

/** Photos of the phone go straight into an album; those that did not arrive stay to be sent again. */
export function useAddPhotos(albumId: string, title: string, reload: () => Promise<void>) {
  const { t } = useTranslation();
  const [unreadable, setUnreadable] = useState<string | null>(null);
  const [problem, setProblem] = useState<string | null>(null);
  const photos = usePhotos(Infinity, setUnreadable);
  const { running, run } = useOneAction({ reload, reloadAlways: true, tell: setProblem, title });

  const send = () =>
    run(
      'add',
      async (idOf) => {
        const stored = await photos.upload((base64, _, uri) =>
          mapped(
            uploadPhotoToAlbum(
              albumId,
              getSchoolId(),
              getUserId(),
              base64,
              `photo_${Date.now()}.jpg`,
              undefined,
              idOf(uri),
            ),
            ({ url }) => url,
          ),
        );
        photos.removeStored();
        return stored;
      },
      { success: t('journal.enregistre') },
    );

  // The action's message shows only while photos are left in the list; the one about unreadable
  // photos shows regardless. With neither, `problem` is null, not an empty string.
  return {
    photos,
    busy: photos.reading || running !== null,
    problem: [unreadable, photos.list.length > 0 && problem].filter(Boolean).join('\n') || null,
    send,
    pick: async () => {
      if (await photos.pick('library')) await send();
    },
  };
}

export type AddingPhotos = ReturnType<typeof useAddPhotos>;
