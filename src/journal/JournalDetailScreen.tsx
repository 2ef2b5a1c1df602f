/*
 * Loads one journal entry by the id in the route and shows it in full, with its photos and, for
 * those allowed, the means to change or delete it. The record is fetched first, since the photo
 * addresses are signed from the paths it holds; both then reach EntryView together. EntryView has
 * the record split into rows, meal rows and free texts, and draws each group in its own way.
 * Deletion runs through Actions, which keeps its own state for the question and the save.
 */
import { Image } from 'expo-image';
import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { errorText } from '@/data/errors';
import { galleryPicture, recordPhotoPaths, signGalleryUrls } from '@/data/gallery';
import { deleteJournalRecord, fetchDailyRecordById } from '@/data/journal';
import { failed, ok } from '@/data/result';
import { isDirection } from '@/session/roles';
import { useAuth } from '@/session/useAuth';
import { F, ink, R, S, T } from '@/theme/tokens';
import {
  Button,
  ConfirmSheet,
  EmptyState,
  Icon,
  LoadScroll,
  nameOf,
  PhotoPosition,
  PhotoViewer,
  ScreenHeader,
  showToast,
  SkeletonBox,
  useLoad,
  useOpen,
  useSave,
} from '@/ui';

import { type DetailRow, entryDetails } from './entryDetails';
import { journalIcon, journalTitle, journalToneColor } from './vocabulary';

/**
 * Joins the record and its photo addresses in one result, so that the screen has a single load to
 * wait for and a single error to show.
 */
async function fetchEntry(id: string) {
  const { data: record, error } = await fetchDailyRecordById(id);
  // Stops before any signing: without a record there are no paths.
  if (error !== null) return failed(error);
  const paths = recordPhotoPaths(record);
  const addresses = await signGalleryUrls(paths);
  // A path that got no address is dropped, because flatMap spreads the empty array into nothing.
  // With paths a, b, c and no address for b, photos holds the addresses of a and c, in that order.
  // The numbering on screen then counts two photos, not three.
  return ok({ record, photos: paths.flatMap((path) => addresses.get(path) ?? []) });
}

/**
 * Derived from what fetchEntry returns, so a field added there reaches EntryView without a second
 * declaration. NonNullable removes the null that stands for a failed load.
 */
type Entry = NonNullable<Awaited<ReturnType<typeof fetchEntry>>['data']>;

/** One journal entry in full. Parents come here too. */
export function JournalDetailScreen() {
  const { t } = useTranslation();
  const { id = '' } = useLocalSearchParams<{ id?: string }>();
  // The id is the dependency, so another id in the route loads again. A route without one asks for
  // the empty string and leaves the outcome to the fetch.
  const entry = useLoad(() => fetchEntry(id), [id]);
  return (
    <>
      <ScreenHeader title={entry.data ? journalTitle(entry.data.record, t) : ''} />
      <LoadScroll
        load={entry}
        skeleton={<Bones />}
        empty={<EmptyState icon="book-outline" iconColor={T.indigo} title={t('common.noData')} />}
        contentContainerStyle={styles.content}
      >
        {(loaded) => <EntryView {...loaded} />}
      </LoadScroll>
    </>
  );
}

/**
 * Runs only with loaded data, so it needs no null checks on the record. Meal rows get a heading of
 * their own, which is left out when there are none.
 */
function EntryView({ record, photos }: Entry) {
  const { t } = useTranslation();
  const { icon, color } = journalIcon(record);
  const { title, rows, meal, texts } = entryDetails(record, t);
  // May be missing, in which case the hero shows the title alone.
  const { student } = record;
  // True for whoever recorded the entry and for the direction; without a profile it is false. The
  // selector returns a plain boolean, so the view depends on the answer and not on the whole
  // profile.
  const mayManage = useAuth(
    ({ profile }) =>
      !!profile && (profile.id === record.recorded_by || isDirection(profile.role_name)),
  );
  // Sections use their title as key, so two texts of one entry must not share a title.
  return (
    <>
      <View style={styles.hero}>
        <View style={[styles.tile, { backgroundColor: `${color}24` }]}>
          <Icon name={icon} size={28} color={color} />
        </View>
        <View style={styles.names}>
          <Text style={styles.title}>{title}</Text>
          {student && <Text style={styles.child}>{nameOf(student)}</Text>}
        </View>
      </View>
      <Rows rows={rows} />
      {meal.length > 0 && (
        <Section title={t('journal.detailRepas')}>
          <Rows rows={meal} strong />
        </Section>
      )}
      {texts.map(({ title, text }) => (
        <Section key={title} title={title}>
          <Text selectable style={[styles.card, styles.text]}>
            {text}
          </Text>
        </Section>
      ))}
      <PhotoList photos={photos} />
      {mayManage && <Actions record={record} />}
    </>
  );
}

const Section = ({ title, children }: { title: string; children: React.ReactNode }) => (
  <View>
    <Text accessibilityRole="header" style={styles.heading}>
      {title}
    </Text>
    {children}
  </View>
);

/**
 * Labels serve as keys and must differ within one list. With strong, the label takes the main text
 * colour instead of the muted one, as the meal rows do.
 */
const Rows = ({ rows, strong = false }: { rows: readonly DetailRow[]; strong?: boolean }) => (
  <View style={styles.card}>
    {rows.map(({ label, value, tone }, index) => {
      // A row with a tone is drawn as a pill, with 1A as hex alpha behind it, about 10 %; a row
      // without one is plain text and leaves this colour unused. Null stands in for a missing
      // tone.
      const color = journalToneColor(tone ?? null);
      return (
        <View key={label} style={[styles.row, index > 0 && styles.parted]}>
          <Text style={[styles.label, strong && styles.strong]}>{label}</Text>
          {tone ? (
            <Text
              numberOfLines={1}
              style={[styles.pill, { color: ink(color), backgroundColor: `${color}1A` }]}
            >
              {value}
            </Text>
          ) : (
            <Text numberOfLines={2} style={styles.value}>
              {value}
            </Text>
          )}
        </View>
      );
    })}
  </View>
);

/**
 * Stacks the photos at full width and opens the viewer on the one pressed. Both use the same
 * array, so an index here means the same photo there.
 */
function PhotoList({ photos }: { photos: readonly string[] }) {
  const { t } = useTranslation();
  // The index of the photo on view, or null when the viewer is closed. The first photo is index 0,
  // so the test must be against null and not for truthiness.
  const [open, setOpen] = useState<number | null>(null);
  // The second of three photos is marked "2 / 3"; a single photo gets no mark.
  return (
    <>
      {photos.map((photo, index) => (
        <Pressable
          key={photo}
          accessibilityRole="button"
          accessibilityLabel={`${t('journal.photo')} ${index + 1}`}
          onPress={() => setOpen(index)}
        >
          <Image
            accessibilityLabel=""
            source={galleryPicture(photo)}
            contentFit="cover"
            transition={120}
            style={styles.photo}
          />
          {photos.length > 1 && <PhotoPosition>{`${index + 1} / ${photos.length}`}</PhotoPosition>}
        </Pressable>
      ))}
      <PhotoViewer
        visible={open !== null}
        photos={photos}
        initialIndex={open ?? 0}
        onClose={() => setOpen(null)}
      />
    </>
  );
}

/** For the author of the entry and the direction. */
function Actions({ record }: Pick<Entry, 'record'>) {
  const { t } = useTranslation();
  const openScreen = useOpen();
  const [asking, setAsking] = useState(false);
  // Keeps the state of the deletion; the message is for success only, as failures are told by a
  // toast in remove.
  const removal = useSave({ message: `${t('common.delete')} ✓`, leaveAfter: 1000 });
  // After a successful deletion the screen stays for a moment before leaving. Both buttons are
  // disabled in that time, so that nobody edits or deletes an entry that is gone.
  const over = removal.state === 'saved';

  // Runs inside save, whose saving state drives the loading mark of the confirmation.
  const remove = () =>
    removal.save(async () => {
      // The confirmation closes after the answer has come, not before, or its loading mark would
      // never be seen. It closes on failure too, and the toast then says why. The answer is
      // returned so that save can tell success from failure.
      const answer = await deleteJournalRecord(record.id);
      setAsking(false);
      if (answer.error !== null) showToast(errorText(answer.error), 'error');
      return answer;
    });

  // Only photo entries can be edited. The form opens its editing view when the type is photo and a
  // recordId comes with it, so both parameters must be sent.
  return (
    <View style={styles.actions}>
      {record.record_type === 'photo' && (
        <Button
          icon="create-outline"
          label={t('journal.modifier')}
          disabled={over}
          onPress={() =>
            openScreen({
              pathname: '/(screens)/journal-form',
              params: { type: 'photo', recordId: record.id, studentId: record.student_id },
            })
          }
        />
      )}
      <Button
        icon="trash-outline"
        label={t('common.delete')}
        color={`${T.red}12`}
        textColor={T.red}
        disabled={over}
        onPress={() => setAsking(true)}
      />
      <ConfirmSheet
        visible={asking}
        onClose={() => setAsking(false)}
        message={t('journal.supprimerEntreeMsg')}
        confirmLabel={t('common.delete')}
        cancelLabel={t('common.cancel')}
        loading={removal.state === 'saving'}
        onConfirm={remove}
      />
    </View>
  );
}

const Bones = () => (
  <>
    <View style={styles.hero}>
      <SkeletonBox width={56} height={56} borderRadius={R.card} />
      <View style={styles.names}>
        <SkeletonBox width="55%" height={20} />
        <SkeletonBox width="40%" height={14} />
      </View>
    </View>
    <View style={styles.card}>
      {[0, 1, 2].map((index) => (
        <View key={index} style={[styles.row, index > 0 && styles.parted]}>
          <SkeletonBox width="30%" height={14} />
          <SkeletonBox width="25%" height={14} />
        </View>
      ))}
    </View>
  </>
);

/**
 * The pill needs its hidden overflow for the background to follow the rounded corners of a Text. A
 * photo's height comes from its width: 360 wide gives 270 high.
 */
const styles = StyleSheet.create({
  content: { gap: 16, paddingHorizontal: 16 },
  hero: { flexDirection: 'row', alignItems: 'center', gap: 14 },
  tile: {
    width: 56,
    height: 56,
    borderRadius: R.card,
    alignItems: 'center',
    justifyContent: 'center',
  },
  names: { flex: 1, gap: 4 },
  title: { fontSize: 22, fontWeight: '700', color: T.label },
  child: { fontSize: 15, color: ink(T.placeholder) },
  card: { borderRadius: R.card, overflow: 'hidden', backgroundColor: T.card },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 16,
    minHeight: 48,
    paddingHorizontal: 16,
    paddingVertical: 10,
  },
  parted: { borderTopWidth: S.separator, borderTopColor: T.separator },
  label: { fontSize: 15, color: ink(T.placeholder) },
  strong: { color: T.label },
  value: { flexShrink: 1, fontSize: 15, fontWeight: '500', color: T.label },
  pill: {
    flexShrink: 1,
    paddingHorizontal: 10,
    paddingVertical: 4,
    borderRadius: 12,
    overflow: 'hidden',
    fontSize: 14,
    fontWeight: '600',
  },
  heading: { ...F.sectionTitle, paddingHorizontal: 0, paddingTop: 0, paddingBottom: 8 },
  text: { padding: 16, fontSize: 16, lineHeight: 23, color: T.label },
  photo: { width: '100%', aspectRatio: 4 / 3, borderRadius: R.card, backgroundColor: T.g5 },
  actions: { gap: 10 },
});
