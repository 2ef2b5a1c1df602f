/*
 * Shows the form in which an announcement is written or changed. One draft in state holds all its
 * values; the fields, the file pickers and the class choice change it, and saving hands it to
 * sendDraft. The draft that comes back replaces the one in state, so a further try continues from
 * what is already stored. Picking files and saving report their problems in the same place above
 * the button.
 */
import { Image } from 'expo-image';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';

import type { AnnouncementType } from '@/data/announcements';
import { fetchAccessibleClasses } from '@/data/classes';
import { ok } from '@/data/result';
import { choosePhotos } from '@/device/camera';
import { chooseDocuments } from '@/device/documents';
import { compressImage } from '@/device/photos';
import { inLine } from '@/i18n/leftToRight';
import { withSystemUi } from '@/session/appLock';
import { getSchoolId, getUserId } from '@/session/useAuth';
import { ink, R, T } from '@/theme/tokens';
import {
  Button,
  ConfirmSheet,
  Field,
  FormScroll,
  groupNameOf,
  Icon,
  IconButton,
  type IconName,
  LevelClassPicker,
  type Load,
  LoadStates,
  Pills,
  Problem,
  showToast,
  SkeletonFilterChips,
  TextField,
  Toggle,
  useLoad,
  useOneAction,
  useSave,
} from '@/ui';

import { ANNOUNCEMENT_TYPES } from '../announcement';
import { type Draft, type DraftFile, isComplete, sendDraft, toggleClasses } from '../draft';
import { AttachmentRow } from './AttachmentRow';

type Props = {
  /**
   * Read on the first render only: a later change of this prop does not reach a form that is
   * already open. For another announcement the form has to be mounted anew, for example with a
   * key.
   */
  start: Draft;
  /** The announcement stands, but a file is missing. */
  onIncomplete?: () => void;
};

export function AnnouncementForm({ start, onIncomplete }: Props) {
  const { t } = useTranslation();
  const [draft, setDraft] = useState(start);
  const [asking, setAsking] = useState(false);
  // Follows the draft and not `start`: once a new announcement has been saved it has an id, and
  // the title and button change from publishing to saving, even when a file is still missing.
  const isNew = draft.id === null;
  const saving = useSave({
    title: inLine(t(isNew ? 'annonces.nouvelle' : 'enfant.modifier'), draft.title.trim()),
    wording: 'annonces.err_',
  });
  // Tells which picker is running, "cover" or "files", and shows its problems where those of
  // saving appear.
  const { running: picking, run: pick } = useOneAction({ tell: saving.setProblem });
  const classes = useLoad(async () => fetchAccessibleClasses(getSchoolId(), getUserId()), []);
  // Builds on the newest draft, not on the one from the render in which the handler was made. A
  // cover that is ready only after compressing therefore does not undo what was typed in the
  // meantime.
  const change = (values: Partial<Draft>) => setDraft((now) => ({ ...now, ...values }));

  const chooseCover = async () => {
    // Both pickers open a system screen, which is why they run inside withSystemUi. Only the first
    // photo is used.
    const [photo] = await withSystemUi(() => choosePhotos());
    // Without a photo, as when the choice was cancelled, the present cover stays and the action
    // still counts as done.
    if (photo) {
      const { uri } = await compressImage(photo.uri, photo.base64);
      // The name is made from the time, since the compressed picture is a new file. It is uploaded
      // only when the form is saved, as `stored: false` tells sendDraft.
      change({ cover: { uri, name: `cover_${Date.now()}.jpg`, stored: false } });
    }
    return ok(null);
  };
  const chooseFiles = async () => {
    const files = await withSystemUi(chooseDocuments);
    // Documents keep the name that they have on the phone, because it is what readers of the
    // announcement will see.
    const added = files.map(({ uri, name }): DraftFile => ({ uri, name, stored: false }));
    // Adds to the files already there, so several rounds of choosing add up: two files and then
    // one make three. An empty choice changes nothing.
    setDraft((now) => ({ ...now, attachments: [...now.attachments, ...added] }));
    return ok(null);
  };

  // Runs from the button or from the confirmation, so it closes the sheet first in either case.
  const save = () => {
    setAsking(false);
    saving.save(async (idOf) => {
      const { draft: sent, error, saved } = await sendDraft(draft, idOf(), t);
      // Taken over after a failure as well. If one of three files did not get through, the other
      // two are marked as stored here, and the next press uploads only the missing one.
      setDraft(sent);
      // The announcement is saved but incomplete. The caller learns that it exists, and the toast
      // says so, while the error returned below still names the missing files.
      if (saved && error !== null) {
        onIncomplete?.();
        showToast(t('journal.enregistre'));
      }
      return { error };
    });
  };
  const saved = saving.state === 'saved';
  // Only a new urgent announcement that is published right away asks for confirmation. Kept
  // unpublished, or changed later, it is saved without asking.
  const reachesEverybodyNow = isNew && draft.publish && draft.type === 'urgence';

  // The fields are locked while saving and after it. The button also waits for a cover that is
  // being prepared, since pressing it earlier would send the announcement without that picture.
  // The class choice appears for the type "classe" only, but the chosen classes stay in the draft
  // when another type is tried. Removing a file compares the objects themselves, so two files of
  // the same name are told apart.
  return (
    <FormScroll
      inert={saving.state !== 'ready'}
      footer={
        <>
          <Problem text={saving.problem} />
          <Button
            icon={saved ? undefined : isNew ? 'megaphone-outline' : 'checkmark'}
            label={t(saved ? 'journal.enregistre' : isNew ? 'annonces.publier' : 'common.save')}
            color={saved ? T.green : T.blue}
            loading={saving.state === 'saving'}
            disabled={!isComplete(draft) || picking === 'cover' || saved}
            onPress={() => (reachesEverybodyNow ? setAsking(true) : save())}
            style={[styles.save, saved && styles.saved]}
          />
        </>
      }
    >
      <Field title={t('journal.type')}>
        <Pills
          items={Object.entries(ANNOUNCEMENT_TYPES).map(([id, { label, color }]) => ({
            id: id as AnnouncementType,
            label: t(label),
            color,
          }))}
          selected={draft.type}
          onChange={(type) => change({ type })}
        />
      </Field>
      {draft.type === 'classe' && (
        <Field title={t('annonces.ciblerClasses')}>
          <ClassTargets
            classes={classes}
            chosen={draft.classIds}
            onChange={(classIds) => change({ classIds })}
          />
        </Field>
      )}
      <TextField
        title={t('annonces.titre')}
        value={draft.title}
        onChangeText={(title) => change({ title })}
        placeholder={t('annonces.titreAnnonce')}
      />
      <TextField
        title={t('annonces.message')}
        value={draft.body}
        onChangeText={(body) => change({ body })}
        placeholder={t('annonces.votreMessage')}
        multiline
      />
      <Field title={t('annonces.photoArticle')}>
        {draft.cover ? (
          <View>
            <Image
              accessibilityLabel=""
              source={draft.cover.uri}
              contentFit="cover"
              style={styles.cover}
            />
            <IconButton
              icon="close"
              label={t('journal.retirerPhoto')}
              size={20}
              color={T.card}
              hitSlop={10}
              onPress={() => change({ cover: null })}
              style={styles.remove}
            />
          </View>
        ) : (
          <Add
            icon="image-outline"
            label={t('annonces.ajouterPhoto')}
            busy={picking === 'cover'}
            onPress={() => pick('cover', chooseCover, { stores: false })}
          />
        )}
      </Field>
      <Field title={t('annonces.piecesJointes')}>
        <View style={styles.files}>
          {draft.attachments.map((file) => (
            <AttachmentRow
              key={file.uri}
              name={file.name}
              onRemove={() =>
                change({ attachments: draft.attachments.filter((other) => other !== file) })
              }
            />
          ))}
          <Add
            icon="add-circle-outline"
            label={t('annonces.ajouterDocument')}
            busy={picking === 'files'}
            onPress={() => pick('files', chooseFiles, { stores: false })}
          />
        </View>
      </Field>
      <Toggle
        label={t('annonces.publierMaintenant')}
        value={draft.publish}
        onChange={(publish) => change({ publish })}
      />
      <Toggle
        label={t('annonces.autoriserCommentaires')}
        value={draft.allowReplies}
        onChange={(allowReplies) => change({ allowReplies })}
      />
      <ConfirmSheet
        visible={asking}
        onClose={() => setAsking(false)}
        title={t('annonces.publier')}
        message={t('annonces.confirmPublishMsg')}
        confirmLabel={t('annonces.publier')}
        onConfirm={save}
      />
    </FormScroll>
  );
}

/**
 * Taken from the picker's own props, so the loaded rows have to fit what it accepts.
 */
type Classes = Parameters<typeof LevelClassPicker>[0]['classes'];
type TargetProps = {
  classes: Load<Classes>;
  /**
   * Ids in the order of choosing, which is also the order of the chips.
   */
  chosen: string[];
  /**
   * Receives the whole new list, not the one class that changed.
   */
  onChange: (classIds: string[]) => void;
};

/** The chosen classes stand below the picker, which shows one level at a time. */
const ClassTargets = ({ classes, chosen, onChange }: TargetProps) => {
  const { t } = useTranslation();
  return (
    <LoadStates load={classes} skeleton={<SkeletonFilterChips count={3} />}>
      {(rows) => {
        // Looks up each chosen id among the loaded classes and leaves out those not found. With a
        // and z chosen but only a and b loaded, a alone gets a chip; z remains in the draft,
        // though it is not shown.
        const named = chosen.flatMap((id) => rows.find((row) => row.id === id) ?? []);
        return (
          <View style={styles.targets}>
            <LevelClassPicker
              classes={rows}
              selectedClassIds={chosen}
              onToggleClass={(id) => onChange(toggleClasses(chosen, [id]))}
              onToggleLevel={(ids) => onChange(toggleClasses(chosen, ids))}
            />
            {named.length === 0 && <Text style={styles.hint}>{t('annonces.aucuneClasse')}</Text>}
            <View style={styles.chips}>
              {named.map((group) => (
                <Pressable
                  key={group.id}
                  accessibilityRole="button"
                  accessibilityLabel={`${t('common.delete')} ${groupNameOf(group)}`}
                  hitSlop={4}
                  onPress={() => onChange(toggleClasses(chosen, [group.id]))}
                  style={({ pressed }) => [styles.chip, pressed && styles.pressed]}
                >
                  <Text numberOfLines={1} style={styles.chipText}>
                    {groupNameOf(group)}
                  </Text>
                  <Icon name="close" size={16} color={T.indigo} />
                </Pressable>
              ))}
            </View>
          </View>
        );
      }}
    </LoadStates>
  );
};

/**
 * `busy` both shows the spinner and blocks a second press while the picker is open.
 */
type AddProps = { icon: IconName; label: string; busy: boolean; onPress: () => void };

/**
 * Used for the cover and for documents. The spinner takes the place of the icon, and the label
 * stays.
 */
const Add = ({ icon, label, busy, onPress }: AddProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityState={{ busy }}
    disabled={busy}
    onPress={onPress}
    style={({ pressed }) => [styles.add, pressed && styles.pressed]}
  >
    {busy ? <ActivityIndicator color={T.blue} /> : <Icon name={icon} size={22} color={T.blue} />}
    <Text style={styles.addText}>{label}</Text>
  </Pressable>
);

/**
 * The radius of the remove button is half its size, which makes it a circle; that of a chip is
 * half its minimum height, which gives round ends. `end` instead of `right` puts the remove button
 * on the correct side in right-to-left languages. The chip's background appends two hex digits for
 * opacity, so that colour token has to be a six-digit hex value.
 */
const styles = StyleSheet.create({
  save: { minHeight: 54 },
  saved: { opacity: 1 },
  cover: { width: '100%', height: 180, borderRadius: R.card, backgroundColor: T.g5 },
  remove: {
    position: 'absolute',
    top: 10,
    end: 10,
    width: 34,
    height: 34,
    borderRadius: 17,
    backgroundColor: T.red,
  },
  files: { gap: 8 },
  targets: { gap: 10 },
  hint: { fontSize: 14, color: ink(T.placeholder) },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    maxWidth: '100%',
    minHeight: 36,
    paddingHorizontal: 12,
    borderRadius: 18,
    backgroundColor: `${T.indigo}15`,
  },
  chipText: { flexShrink: 1, fontSize: 14, fontWeight: '600', color: ink(T.indigo) },
  add: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    minHeight: 56,
    paddingHorizontal: 12,
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: T.g4,
    borderRadius: R.cell,
  },
  addText: { flexShrink: 1, fontSize: 15, fontWeight: '600', color: ink(T.blue) },
  pressed: { opacity: 0.6 },
});
