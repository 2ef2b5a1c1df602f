/*
 * Shows the state of adding photos to an album, as held by `AddingPhotos`. While it is busy there
 * is a single line of progress; afterwards come the problem, if any, and the photos still in the
 * list, which can be removed one by one or sent again with `send`. The component keeps no state of
 * its own.
 */
import { Image } from 'expo-image';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { R, T } from '@/theme/tokens';
import { Button, Picked, PickedStrip, Problem } from '@/ui';

import type { AddingPhotos } from '../useAddPhotos';

/** How far the photos are that were chosen for an album, then those that did not arrive. */
export function AddedPhotos({ adding: { photos, busy, problem, send } }: { adding: AddingPhotos }) {
  const { t } = useTranslation();
  const { list, read, progress, remove } = photos;
  if (busy) {
    // `read` takes precedence over `progress`, so the sending text appears once `read` is empty.
    // With neither set, `step` is falsy and nothing is drawn.
    const step = read
      ? t('album.compression', read)
      : progress && t('journal.envoiPhotos', progress);
    return (
      step && (
        <Text accessibilityLiveRegion="polite" style={styles.step}>
          {step}
        </Text>
      )
    );
  }
  // Reached when nothing is running. An empty `list` hides the strip together with the retry
  // button, since there would be nothing left to send. `remove` takes a position, so the strip
  // must map the list unfiltered and in its own order.
  return (
    <View style={styles.left}>
      <Problem text={problem} />
      {list.length > 0 && (
        <>
          <PickedStrip>
            {list.map(({ uri }, index) => (
              <Picked
                key={uri}
                removeLabel={t('journal.retirerPhoto')}
                onRemove={() => remove(index)}
              >
                <Image accessibilityLabel="" source={uri} contentFit="cover" style={styles.photo} />
              </Picked>
            ))}
          </PickedStrip>
          <Button
            icon="refresh-outline"
            label={t('common.retry')}
            onPress={send}
            style={styles.retry}
          />
        </>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  step: { padding: 12, fontSize: 14, textAlign: 'center', color: T.secondary },
  left: { gap: 12, paddingHorizontal: 16 },
  retry: { marginBottom: 12 },
  photo: { width: 76, height: 76, borderRadius: R.cell, backgroundColor: T.g5 },
});
