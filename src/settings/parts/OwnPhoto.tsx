import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, StyleSheet, View } from 'react-native';

import { errorText } from '@/data/errors';
import { uploadPhotoToStorage } from '@/data/journal';
import { failed } from '@/data/result';
import { choosePhotos } from '@/device/camera';
import { compressImage } from '@/device/photos';
import { withSystemUi } from '@/session/appLock';
import type { Profile } from '@/session/useAuth';
import { T } from '@/theme/tokens';
import { AnimatedPress, Avatar, Icon, initialsOf, showToast } from '@/ui';

import { updateOwnProfile } from '../ownProfile';

const SIZE = 80;

type Props = { profile: Profile; borderRadius: number; onChanged?: () => void };

/** The signed-in person's picture. A tap replaces it. */
export function OwnPhoto({ profile, borderRadius, onChanged }: Props) {
  const { t } = useTranslation();
  const [busy, setBusy] = useState(false);

  async function replace() {
    const [picked] = await withSystemUi(() => choosePhotos());
    if (!picked) return null;
    const { base64 } = await compressImage(picked.uri, picked.base64);
    if (!base64) return failed(t('journal.photosIllisibles', { count: 1 }));
    const name = `avatar_user_${profile.id}.jpg`;
    const stored = await uploadPhotoToStorage(profile.school_id, base64, name);
    return stored.error === null ? updateOwnProfile('avatar_url', stored.data) : stored;
  }

  const press = async () => {
    setBusy(true);
    const answer = await replace().catch(() => failed(t('common.error')));
    setBusy(false);
    if (!answer) return;
    if (answer.error === null) onChanged?.();
    else showToast(errorText(answer.error), 'error');
  };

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
      <View style={styles.badge}>
        <Icon name="camera" size={14} color={T.card} />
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
  badge: {
    position: 'absolute',
    end: -4,
    bottom: -4,
    width: 28,
    height: 28,
    borderRadius: 14,
    borderWidth: 2,
    borderColor: T.card,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: T.blue,
  },
});
