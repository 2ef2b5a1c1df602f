/*
 * Draws the bottom of a photo or entry form: the problem, the progress of an upload and the save
 * button. It only reflects `saving` and `photos`; the caller decides when the form is `ready`.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';

import { ink, T } from '@/theme/tokens';
import { Button, type Photos, type Saving } from '@/ui';

/**
 * Shared by the new and the edited entry, so both pickers stop at the same number.
 */
export const MAX_PHOTOS = 10;

type Props = { saving: Saving; photos: Photos; ready: boolean; onSave: () => void };

/** The save button, with what went wrong and how far the photos are. */
export function SaveFooter({ saving: { state, problem }, photos, ready, onSave }: Props) {
  const { t } = useTranslation();
  const { progress, list } = photos;
  // The saved state comes before the count. With three photos the label is the plural one with a
  // count of 3; with one or none it is the plain save.
  const label =
    state === 'saved'
      ? t('journal.enregistre')
      : list.length > 1
        ? t('journal.publierPhotos', { count: list.length })
        : t('common.save');
  return (
    <>
      {problem && (
        <Text accessibilityLiveRegion="polite" style={[styles.line, styles.problem]}>
          {problem}
        </Text>
      )}
      {progress && progress.total > 1 && (
        <Text style={styles.line}>{t('journal.envoiPhotos', progress)}</Text>
      )}
      <Button
        label={label}
        color={state === 'saved' ? T.green : T.blue}
        loading={state === 'saving'}
        disabled={!ready || state === 'saved'}
        onPress={onSave}
        style={[styles.button, state === 'saved' && styles.saved]}
      />
    </>
  );
}

/**
 * `saved` sets full opacity because the button is also disabled in that state, which blocks a
 * second press.
 */
const styles = StyleSheet.create({
  line: { fontSize: 14, lineHeight: 20, textAlign: 'center', color: T.secondary },
  problem: { color: ink(T.red) },
  button: { minHeight: 54 },
  saved: { opacity: 1 },
});
