/*
 * Shows the signed-in person's picture as a button that replaces it. A press runs three steps in
 * order: pick a photo, upload it, then write its address to the profile. A step that yields
 * nothing usable ends the run with its own answer, so the profile never points to a picture that
 * failed to upload.
 */
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, StyleSheet, View } from 'react-native';

import { uploadPhotoToStorage } from '@/data/journal';
import type { Profile } from '@/session/useAuth';
import { T } from '@/theme/tokens';
import { AnimatedPress, Avatar, CameraBadge, initialsOf, pickPhoto, useOneAction } from '@/ui';

import { updateOwnProfile } from '../ownProfile';

/**
 * The avatar and the waiting box share this size, so the layout does not jump while a photo is
 * sent.
 */
const SIZE = 80;

type Props = { profile: Profile; borderRadius: number; onChanged?: () => void };

/** The signed-in person's picture. A tap replaces it. */
export function OwnPhoto({ profile, borderRadius, onChanged }: Props) {
  const { t } = useTranslation();
  const { running, run } = useOneAction();
  const busy = running !== null;

  // The early returns carry answers of different types, hence the unknown. onChanged is called
  // after the profile write has succeeded, not after the upload alone.
  const press = () =>
    run<unknown>('replace', async () => {
      // Without data there is nothing to upload, and the picker's answer is returned as it is. The
      // file name depends on the person's id alone, so each new photo is uploaded under the same
      // name.
      const photo = await pickPhoto();
      if (!photo.data) return photo;
      const name = `avatar_user_${profile.id}.jpg`;
      const stored = await uploadPhotoToStorage(profile.school_id, photo.data.base64, name);
      if (stored.error !== null) return stored;
      const answer = await updateOwnProfile('avatar_url', stored.data);
      if (answer.error === null) onChanged?.();
      return answer;
    });

  return (
    <AnimatedPress
      accessibilityRole="button"
      accessibilityLabel={t('common.gallery')}
      accessibilityState={{ busy }}
      disabled={busy}
      scaleDown={0.92}
      onPress={press}
    >
      {busy ? (
        <View style={[styles.waiting, { borderRadius }]}>
          <ActivityIndicator color={T.blue} />
        </View>
      ) : (
        <Avatar
          uri={profile.avatar_url}
          initials={initialsOf(profile)}
          size={SIZE}
          borderRadius={borderRadius}
        />
      )}
      <View style={styles.corner}>
        <CameraBadge />
      </View>
    </AnimatedPress>
  );
}

const styles = StyleSheet.create({
  waiting: {
    width: SIZE,
    height: SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: `${T.blue}12`,
  },
  corner: { position: 'absolute', end: -4, bottom: -4 },
});
