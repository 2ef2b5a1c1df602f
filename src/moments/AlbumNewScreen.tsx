import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { createAlbum, updateAlbum, uploadPhotoToAlbum } from '@/data/albums';
import { fetchAccessibleClasses } from '@/data/classes';
import { isOffline } from '@/data/errors';
import { mapped, ok } from '@/data/result';
import type { Student } from '@/data/students';
import { getSchoolId, getUserId } from '@/session/useAuth';
import { T } from '@/theme/tokens';
import {
  Button,
  Field,
  FormScroll,
  LevelClassPicker,
  LoadStates,
  Pills,
  ScreenHeader,
  SkeletonBox,
  TextField,
  useLoad,
  usePhotos,
  useSave,
} from '@/ui';

import { ChildOfClass } from './parts/ChildOfClass';
import { PendingPhotos } from './parts/PendingPhotos';

const AUDIENCES = [
  { id: 'classe', label: 'annonces.classe', color: T.blue },
  { id: 'ecole', label: 'album.touteEcole', color: T.green },
  { id: 'eleve', label: 'album.personnel', color: T.orange },
] as const;
type Audience = (typeof AUDIENCES)[number]['id'];

const CATEGORIES = { classe: 'classe', ecole: 'officiel', eleve: 'prive' };

/** Makes an album with its first photos. */
export function AlbumNewScreen() {
  const { t } = useTranslation();
  const [title, setTitle] = useState('');
  const [audience, setAudience] = useState<Audience>('ecole');
  const [chosenClass, setChosenClass] = useState<string>();
  const [child, setChild] = useState<Student | null>(null);
  const classes = useLoad(async () => fetchAccessibleClasses(getSchoolId(), getUserId()), []);
  const classId = (classes.data?.find(({ id }) => id === chosenClass) ?? classes.data?.[0])?.id;

  const saving = useSave();
  const photos = usePhotos(Infinity, saving.setProblem);
  const [album, setAlbum] = useState<{ id: string } | null>(null);
  /** Whoever may see the album is settled with the first try. */
  const [fixed, setFixed] = useState(false);

  const ready =
    title.trim() !== '' &&
    !photos.reading &&
    (audience === 'ecole' || (audience === 'classe' ? classes.data !== undefined : child !== null));

  async function make() {
    if (album) return ok(album);
    setFixed(true);
    const made = await createAlbum({
      title: title.trim(),
      category: CATEGORIES[audience],
      school_id: getSchoolId(),
      created_by: getUserId(),
      is_published: audience !== 'eleve',
      class_id: audience === 'classe' ? classId : null,
      student_id: audience === 'eleve' ? child!.id : null,
    });
    if (made.error === null) setAlbum(made.data);
    // Without an answer the album may stand all the same.
    else if (!isOffline(made.error)) setFixed(false);
    return made;
  }

  async function write() {
    const made = await make();
    if (made.error !== null) return made;
    const { id } = made.data;
    const stored = await photos.upload((base64) =>
      mapped(
        uploadPhotoToAlbum(id, getSchoolId(), getUserId(), base64, `photo_${Date.now()}.jpg`),
        ({ url }) => url,
      ),
    );
    if (stored.error !== null) return stored;
    // The title may have been changed since the first try.
    return updateAlbum(id, { title: title.trim(), cover_photo_url: stored.data[0] ?? null });
  }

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
            {saving.problem && (
              <Text accessibilityLiveRegion="polite" style={[styles.line, styles.problem]}>
                {saving.problem}
              </Text>
            )}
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
        <View pointerEvents={fixed ? 'none' : 'auto'} style={fixed && styles.fixed}>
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
  problem: { color: T.red },
  none: { paddingTop: 20, fontSize: 15, color: T.placeholder },
});
