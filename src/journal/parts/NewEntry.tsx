/*
 * Runs the form for a new entry, from choosing children to writing one row for each of them. The
 * answers gather in `entry`, the children in `childIds` and the time in `moment`; `ready` opens
 * the save button, and `write` uploads photos before any row is sent. After a failure the
 * selection shrinks to the children who still need a try. For photos the screen can also switch to
 * the albums while the form stays mounted behind them.
 */
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import { localDay } from '@/data/day';
import { uploadPhotoToStorage } from '@/data/journal';
import { ok } from '@/data/result';
import { fetchClassOf } from '@/data/students';
import { getSchoolId, getUserId } from '@/session/useAuth';
import {
  ClassChildList,
  Field,
  FormScroll,
  IconButton,
  type IdOf,
  LoadStates,
  PhotoPicker,
  ScreenHeader,
  SegCtrl,
  SkeletonSec,
  TextField,
  TimePicker,
  useLoad,
  useOpen,
  usePhotos,
  useSave,
} from '@/ui';

import {
  columnsOf,
  type Entry,
  isForOneChild,
  momentNow,
  NEW_ENTRY,
  textIsRequired,
} from '../entry';
import { entryWriter } from '../entryWriter';
import { type EntryType, JOURNAL_TYPES } from '../vocabulary';

import { AlbumBrowser } from './AlbumBrowser';
import { EntryFields } from './EntryFields';
import { MAX_PHOTOS, SaveFooter } from './SaveFooter';

type Props = { type: EntryType; studentId?: string };

/** Writes one entry of a kind, for one child or for several at once. */
export function NewEntry({ type, studentId }: Props) {
  const { t } = useTranslation();
  const openScreen = useOpen();
  const title = t(JOURNAL_TYPES[type].title);
  const [moment, setMoment] = useState(momentNow);
  const [childIds, setChildIds] = useState<string[]>([]);
  const [entry, setEntry] = useState<Entry>(NEW_ENTRY);
  const [view, setView] = useState<'capture' | 'albums'>('capture');
  // A counter whose value has no meaning: a change of it tells `ClassChildList`, through
  // `version`, that children have left.
  const [departures, setDepartures] = useState(0);
  const saving = useSave({ title });
  // State is used here to keep one writer for the life of the form. It must stay the same object,
  // because the list hands it the loaded students through `know` and `write` relies on it later;
  // it is also a dependency of the memoized list.
  const [entries] = useState(() => entryWriter(title));
  const photos = usePhotos(MAX_PHOTOS, saving.setProblem);
  const isPhoto = type === 'photo';
  // Merges into the latest state and not into the `entry` of this render, so two patches in quick
  // succession both survive.
  const change = (values: Partial<Entry>) => setEntry((now) => ({ ...now, ...values }));

  // At least one child is needed in every case. A required text must hold more than spaces, and a
  // photo entry needs one picture or more with none still being read: three photos without a child
  // are not enough.
  const ready =
    childIds.length > 0 &&
    (!textIsRequired(type) || entry.text.trim() !== '') &&
    (!isPhoto || (photos.list.length > 0 && !photos.reading));

  // Photos go first because their stored paths become part of the rows. They are uploaded once,
  // named after the first child, and shared by the rows of all the chosen children.
  async function write(idOf: IdOf) {
    const [schoolId, userId] = [getSchoolId(), getUserId()];
    // A form that was left open overnight still shows yesterday's time.
    const { date, time } = moment.date === localDay() ? moment : momentNow();
    // Puts the time that is really written on screen. The rows below use the local `date` and
    // `time`, since the state changes only with the next render.
    setMoment({ date, time });
    const stored = isPhoto
      ? await photos.upload((base64, position) =>
          uploadPhotoToStorage(schoolId, base64, `photo_${childIds[0]}_${position}.jpg`),
        )
      : ok([]);
    // An upload error ends the save before a row is sent. The first child can be taken for granted
    // because `ready` demands a selection.
    if (stored.error !== null) return entries.unsent(childIds[0]!, stored.error);

    // These columns are the same for all children; the identifiers, date and time are added after
    // the spread, so they win over a column of the same name. `idOf` supplies the id of the row
    // for each child.
    const columns = columnsOf(type, entry, time, stored.data);
    const { again, hasLeft, error, missed } = await entries.write(
      childIds.map((student_id) => ({
        ...columns,
        id: idOf(student_id),
        school_id: schoolId,
        student_id,
        recorded_by: userId,
        date,
        time,
      })),
    );
    // The next try is for these alone.
    if (error !== null) setChildIds(again);
    // Done whether or not the write failed, since a child can have left in either case.
    if (hasLeft) setDepartures(departures + 1);
    return { error, missed };
  }

  const classOf = useLoad(() => fetchClassOf(studentId), [studentId], { onFocus: false });
  // Kept as it is while a text is typed: a class is a long list to draw.
  const children = useMemo(
    () => (
      <ClassChildList
        variant="journal"
        multi={!isForOneChild(type)}
        // An activity is often written down when the first children have gone home.
        allHere={type === 'activity' ? 'today' : 'now'}
        selected={childIds}
        onChange={setChildIds}
        initialStudentId={studentId}
        initialClassId={classOf.data}
        onStudentsLoaded={entries.know}
        version={departures}
      />
    ),
    [type, childIds, studentId, classOf.data, entries, departures],
  );
  // The albums replace the form on screen, but the form is only hidden with `display: 'none'`.
  // Unmounting it would lose what its controls hold themselves, and the list of children would
  // have to be built again on the way back.
  const inAlbums = view === 'albums';
  return (
    <>
      <ScreenHeader
        title={title}
        right={
          inAlbums && (
            <IconButton
              icon="add"
              label={t('search.items.albumNew')}
              size={26}
              onPress={() => openScreen('/(screens)/album-new')}
            />
          )
        }
      />
      {isPhoto && (
        <View style={styles.views}>
          <SegCtrl
            items={[
              { id: 'capture', label: t('journal.photo') },
              { id: 'albums', label: t('profil.albumsPhotos') },
            ]}
            active={view}
            onChange={setView}
          />
        </View>
      )}
      {inAlbums && (
        <AlbumBrowser
          onOpen={({ id, title }) =>
            openScreen({ pathname: '/(screens)/album', params: { id, title } })
          }
        />
      )}
      <View style={inAlbums ? styles.hidden : styles.page}>
        <FormScroll
          inert={saving.state !== 'ready'}
          footer={
            <SaveFooter
              saving={saving}
              photos={photos}
              ready={ready}
              onSave={() => saving.save(write)}
            />
          }
        >
          {isPhoto && (
            <View style={styles.photos}>
              <PhotoPicker photos={photos} />
            </View>
          )}
          <LoadStates load={classOf} skeleton={<SkeletonSec cells={10} />}>
            {() => children}
          </LoadStates>
          <EntryFields type={type} entry={entry} onChange={change} />
          <Field title={t('journal.heure')}>
            <TimePicker value={moment.time} onChange={(time) => setMoment({ ...moment, time })} />
          </Field>
          {HAS_NOTE.includes(type) && (
            <TextField
              title={t(isPhoto ? 'journal.legende' : 'journal.note')}
              value={entry.text}
              onChangeText={(text) => change({ text })}
              placeholder={t('journal.facultatif')}
            />
          )}
        </FormScroll>
      </View>
    </>
  );
}

/**
 * Types that get an optional note, or a caption for a photo, stored in `entry.text`. Mood,
 * activity, observation and incident already edit that text in `EntryFields`, so adding one of
 * them here would show two inputs for one value. The list may stand below the component because it
 * is read only when the form renders.
 */
const HAS_NOTE: EntryType[] = ['bottle', 'meal', 'nap', 'diaper', 'photo'];

const styles = StyleSheet.create({
  page: { flex: 1 },
  hidden: { display: 'none' },
  views: { paddingHorizontal: 16, paddingVertical: 12 },
  photos: { paddingTop: 4 },
});
