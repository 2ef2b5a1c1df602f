/*
 * Collects a title, an audience and photos, then creates the album and uploads the photos in one
 * save that can be tried again. A save runs in a fixed order: create the album, delete photos that
 * were sent and then taken out, upload the others, and last correct the title. What earlier tries
 * achieved is kept in sent, made and tried, so that a new try carries on with the same album
 * instead of starting a second one. The audience is locked as soon as the album row has been sent.
 */
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { createAlbum, deletePhoto, updateAlbum, uploadPhotoToAlbum } from '@/data/albums';
import { fetchAccessibleClasses } from '@/data/classes';
import type { TablesInsert } from '@/data/database.types';
import { isOffline } from '@/data/errors';
import { failed, mapped, ok } from '@/data/result';
import type { Student } from '@/data/students';
import { getSchoolId, getUserId } from '@/session/useAuth';
import { ink, T } from '@/theme/tokens';
import {
  Button,
  Field,
  FormScroll,
  type IdOf,
  LevelClassPicker,
  LoadStates,
  Pills,
  Problem,
  ScreenHeader,
  SkeletonBox,
  TextField,
  useLoad,
  usePhotos,
  useSave,
} from '@/ui';

import { ChildOfClass } from './parts/ChildOfClass';
import { PendingPhotos } from './parts/PendingPhotos';

/**
 * The order here is the order of the pills, and the ids are what the audience state holds.
 */
const AUDIENCES = [
  { id: 'classe', label: 'annonces.classe', color: T.blue },
  { id: 'ecole', label: 'album.touteEcole', color: T.green },
  { id: 'eleve', label: 'album.personnel', color: T.orange },
] as const;
type Audience = (typeof AUDIENCES)[number]['id'];

/**
 * The category stored for an audience. The keys must match the ids in AUDIENCES, since write looks
 * the category up by audience: eleve is stored as prive.
 */
const CATEGORIES = { classe: 'classe', ecole: 'officiel', eleve: 'prive' };

/** Makes an album with its first photos. */
export function AlbumNewScreen() {
  const { t } = useTranslation();
  const [title, setTitle] = useState('');
  const [audience, setAudience] = useState<Audience>('ecole');
  const [chosenClass, setChosenClass] = useState<string>();
  const [child, setChild] = useState<Student | null>(null);
  // Loaded on opening, even though the default audience needs no class, so the picker may be
  // filled by the time it is shown.
  const classes = useLoad(async () => fetchAccessibleClasses(getSchoolId(), getUserId()), []);
  // A choice counts just while it is in the loaded list; otherwise the first class stands in. It
  // is undefined while nothing is loaded or when the list is empty.
  const classId = (classes.data?.find(({ id }) => id === chosenClass) ?? classes.data?.[0])?.id;

  // Comes before usePhotos, which takes setProblem so that its messages land in the same line
  // above the button.
  const saving = useSave({ title: t('profil.galerie') });
  const photos = usePhotos(Infinity, saving.setProblem);
  /** What the first try has sent: from then on it is settled who sees the album. */
  const [sent, setSent] = useState<(TablesInsert<'albums'> & { id: string }) | null>(null);
  // Set after a confirmed creation, so that later tries skip createAlbum. Until then a retry sends
  // the row in sent again, under the same id.
  const [made, setMade] = useState(false);
  /** The photos that any try has sent, by their address on the phone. */
  const tried = useRef(new Map<string, string>());

  // For a class the list must have loaded; for a child one must be chosen, which is what makes
  // child! in write hold. Photos are not required, but none may still be being read.
  const ready =
    title.trim() !== '' &&
    !photos.reading &&
    (audience === 'ecole' || (audience === 'classe' ? classes.data !== undefined : child !== null));

  // Each failure returns at once and leaves the later steps for the next try, which walks through
  // the same order again.
  async function write(idOf: IdOf) {
    // The first row sent is reused as it was, id and audience included. Class and student exclude
    // each other: one for the whole school has null for both, and one for a child starts
    // unpublished.
    const album = sent ?? {
      id: idOf(),
      title: title.trim(),
      category: CATEGORIES[audience],
      school_id: getSchoolId(),
      created_by: getUserId(),
      is_published: audience !== 'eleve',
      class_id: audience === 'classe' ? classId : null,
      student_id: audience === 'eleve' ? child!.id : null,
    };
    if (!made) {
      setSent(album);
      const { error } = await createAlbum(album);
      // Without an answer the album may stand all the same.
      if (error !== null && !isOffline(error)) setSent(null);
      // Offline, sent stays set and the audience locked; after any other error it was cleared
      // above, so the audience can be changed again.
      if (error !== null) return failed(error);
      setMade(true);
    }
    // One that was taken out again may have arrived without an answer.
    for (const [uri, id] of tried.current) {
      // Photos still in the list are left to the upload below. A failed delete ends the save with
      // its entry still in the map, so the next try repeats it.
      if (photos.list.some((photo) => photo.uri === uri)) continue;
      const gone = await deletePhoto(id);
      if (gone.error !== null) return gone;
      tried.current.delete(uri);
    }
    const stored = await photos.upload(async (base64, position, uri) => {
      // Noted before the upload starts, because afterwards would be too late if no answer comes.
      // The id must be the one given to uploadPhotoToAlbum, hence the same key for idOf in both
      // places.
      tried.current.set(uri, idOf(uri));
      const { data, error } = await uploadPhotoToAlbum(
        album.id,
        album.school_id,
        album.created_by,
        base64,
        `photo_${Date.now()}.jpg`,
        undefined,
        idOf(uri),
      );
      if (error !== null) return failed(error);
      // At once: no other screen gives the album a cover, should the rest not arrive.
      return position === 1
        ? mapped(updateAlbum(album.id, { cover_photo_url: data.url }), () => data.url)
        : ok(data.url);
    });
    if (stored.error !== null) return stored;
    // The title may have been changed since the first try, and put back since the last one.
    if (title.trim() === album.title && !saving.unanswered) return stored;
    // Example: "Zoo" is sent first, then "Zoo 2" gets no answer, then the field is put back to
    // "Zoo". It equals album.title, yet saving.unanswered still leads here and "Zoo" is written
    // again.
    return updateAlbum(album.id, { title: title.trim() });
  }

  // Shared by the class and the child audience. With no classes, the child audience gets a text
  // and the class audience an empty space.
  const classPicker = (
    <LoadStates
      load={classes}
      skeleton={<SkeletonBox width={220} height={34} borderRadius={17} />}
      empty={
        audience === 'eleve' ? <Text style={styles.none}>{t('journal.aucunEnfant')}</Text> : <></>
      }
    >
      {(list) => (
        <Field title={t('enfant.classe')}>
          <LevelClassPicker
            classes={list}
            selectedClassId={classId}
            onSelect={(id) => {
              // The chosen child belongs to the class shown before, so it must go with it, or the
              // album could be stored for a child no longer on screen.
              setChosenClass(id);
              setChild(null);
            }}
          />
        </Field>
      )}
    </LoadStates>
  );
  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('profil.galerie')} />
      <FormScroll
        inert={saving.state !== 'ready'}
        footer={
          <>
            <Problem text={saving.problem} />
            {photos.progress && photos.progress.total > 1 && (
              <Text style={styles.line}>{t('journal.envoiPhotos', photos.progress)}</Text>
            )}
            <Button
              label={t('common.save')}
              loading={saving.state === 'saving'}
              disabled={!ready || saving.state === 'saved'}
              onPress={() => saving.save(write)}
            />
          </>
        }
      >
        <TextField
          title={t('album.titre')}
          value={title}
          onChangeText={setTitle}
          placeholder={t('album.titreExemple')}
        />
        <View pointerEvents={sent ? 'none' : 'auto'} style={sent && styles.fixed}>
          <Field title={t('album.visibilite')}>
            <Pills
              items={AUDIENCES.map(({ label, ...item }) => ({ ...item, label: t(label) }))}
              selected={audience}
              onChange={setAudience}
            />
          </Field>
          {audience !== 'ecole' && classPicker}
          {audience === 'eleve' && classId && (
            <Field title={t('enfant.eleve')}>
              <ChildOfClass key={classId} classId={classId} chosen={child} onChoose={setChild} />
            </Field>
          )}
        </View>
        <Field title={t('home.photos')}>
          <PendingPhotos photos={photos} />
        </Field>
      </FormScroll>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  fixed: { opacity: 0.5 },
  line: { fontSize: 14, lineHeight: 20, textAlign: 'center', color: T.secondary },
  none: { paddingTop: 20, fontSize: 15, color: ink(T.placeholder) },
});
