/*
 * Edits a photo entry that already exists. The record and displayable addresses for its photos are
 * loaded first, and only then is the form mounted, so its state can start from them. Saving
 * uploads the photos, then gives `saveTyped` the form as opened, as typed and as stored now, and
 * updates the record with what comes back.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import { getPhotoSignedUrl, recordPhotoPaths, resolveGalleryUrl } from '@/data/gallery';
import {
  type DailyRecord,
  fetchDailyRecordById,
  updateJournalPhotos,
  uploadPhotoToStorage,
} from '@/data/journal';
import { type Answered, failed, mapped, ok } from '@/data/result';
import { saveTyped } from '@/data/saveTyped';
import { inLine } from '@/i18n/leftToRight';
import { getSchoolId } from '@/session/useAuth';
import {
  FormScroll,
  LoadStates,
  type PendingPhoto,
  PhotoPicker,
  ScreenHeader,
  SkeletonBox,
  TextField,
  useLoad,
  usePhotos,
  useSave,
} from '@/ui';

import { MAX_PHOTOS, SaveFooter } from './SaveFooter';

/**
 * Each photo keeps its stored `path` beside the address used to show it. The signed address is
 * preferred, then the gallery one, then an empty string, so a photo without an address stays in
 * the list. `Promise.all` keeps the order of the record.
 */
async function fetchPublication(recordId: string) {
  const { data: record, error } = await fetchDailyRecordById(recordId);
  if (error !== null) return failed(error);
  const photos = recordPhotoPaths(record).map(async (path): Promise<PendingPhoto> => ({
    uri: (await getPhotoSignedUrl(path)) ?? resolveGalleryUrl(path) ?? '',
    path,
  }));
  return ok({ record, photos: await Promise.all(photos) });
}

/**
 * Brings a record into the shape of the form, so that the opened and the stored version can be
 * compared with the typed one. A missing caption becomes an empty string, as in an untouched
 * input.
 */
const formOf = (record: DailyRecord) => ({
  photos: recordPhotoPaths(record),
  caption: record.photo_caption ?? '',
});

/** Changes the photos and the caption of a published entry. */
export function PhotoEntryEdit({ recordId }: { recordId: string }) {
  const { t } = useTranslation();
  const publication = useLoad(() => fetchPublication(recordId), [recordId]);
  return (
    <>
      <ScreenHeader title={t('journal.modifierPublication')} />
      <LoadStates
        load={publication}
        skeleton={<SkeletonBox height={280} borderRadius={16} style={styles.bones} />}
      >
        {(loaded) => <Publication {...loaded} />}
      </LoadStates>
    </>
  );
}

function Publication({ record, photos: stored }: Answered<typeof fetchPublication>) {
  const { t } = useTranslation();
  // Taken once, at the first render, and kept even if `record` is loaded again: it has to describe
  // what the user started from.
  const [opened] = useState(() => formOf(record));
  const [caption, setCaption] = useState(opened.caption);
  const saving = useSave({
    title: inLine(t('journal.modifierPublication'), record.student.first_name),
    leaveAfter: 1200,
  });
  const photos = usePhotos(MAX_PHOTOS, saving.setProblem, stored);

  // Handed to `saving.save`. The photo names use the child of the record, and the paths that come
  // back replace the list of the form.
  async function write() {
    const paths = await photos.upload((base64, position) =>
      uploadPhotoToStorage(getSchoolId(), base64, `photo_${record.student_id}_${position}.jpg`),
    );
    // A failed upload skips the update: `paths` then already carries the error, and the record is
    // left untouched.
    const { error } =
      paths.error === null
        ? await saveTyped({
            opened,
            typed: { photos: paths.data, caption },
            stored: mapped(fetchDailyRecordById(record.id), formOf),
            // Writes the values that `saveTyped` hands over, not `caption` and `paths` directly,
            // because the stored record is read again as part of the save.
            write: (latest) => updateJournalPhotos(record.id, latest.photos, latest.caption),
          })
        : paths;
    // Whatever the cause, the user sees one translated sentence; `null` passes through unchanged
    // and means success.
    return { error: error && t('journal.erreurSauvegarde') };
  }

  return (
    <FormScroll
      inert={saving.state !== 'ready'}
      footer={
        <SaveFooter
          saving={saving}
          photos={photos}
          ready={photos.list.length > 0 && !photos.reading}
          onSave={() => saving.save(write)}
        />
      }
    >
      <View style={styles.photos}>
        <PhotoPicker photos={photos} />
      </View>
      <TextField
        title={t('journal.legende')}
        value={caption}
        onChangeText={setCaption}
        placeholder={t('journal.facultatif')}
      />
    </FormScroll>
  );
}

const styles = StyleSheet.create({ bones: { margin: 16 }, photos: { paddingTop: 16 } });
