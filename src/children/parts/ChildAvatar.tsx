import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import Animated, { interpolate, type SharedValue, useAnimatedStyle } from 'react-native-reanimated';

import { signGalleryUrl } from '@/data/gallery';
import { uploadPhotoToStorage } from '@/data/journal';
import { updateStudent } from '@/data/students';
import { T } from '@/theme/tokens';
import {
  AnimatedPress,
  Icon,
  initialsOf,
  PhotoViewer,
  pickPhoto,
  ProfileAvatar,
  useOneAction,
} from '@/ui';

import { type ChildDetail, profileColor } from '../childFacts';

type Props = {
  child: ChildDetail;
  /** How far the page is scrolled. */
  offset: SharedValue<number>;
  /** Parents see the photo in full; staff change it wherever they press. */
  viewable: boolean;
  onChanged: () => void;
};

/** A child's photo, and the way to another one. */
export function ChildAvatar({ child, offset, viewable, onChanged }: Props) {
  const { t } = useTranslation();
  const { running, run } = useOneAction();
  const busy = running !== null;
  const [photo, setPhoto] = useState<string | null>(null);
  const shrinking = useAnimatedStyle(() => ({
    transform: [{ scale: interpolate(offset.get(), [0, 140], [1, 0.65], 'clamp') }],
  }));

  const handleUploadAvatar = () =>
    run<unknown>('replace', async () => {
      const photo = await pickPhoto();
      if (!photo.data) return photo;
      const name = `avatar_${child.id}_${Date.now()}.jpg`;
      const stored = await uploadPhotoToStorage(child.school_id, photo.data.base64, name);
      if (stored.error !== null) return stored;
      const answer = await updateStudent(child.id, { photo_url: stored.data });
      if (answer.error === null) onChanged();
      return answer;
    });

  const showsPhoto = viewable && !!child.photo_url;
  return (
    <Animated.View style={shrinking}>
      <AnimatedPress
        accessibilityRole={showsPhoto ? 'imagebutton' : 'button'}
        accessibilityLabel={
          showsPhoto ? `${child.first_name} ${child.last_name}` : t('moments.changePhoto')
        }
        disabled={busy}
        scaleDown={0.95}
        onPress={
          showsPhoto
            ? async () => setPhoto(await signGalleryUrl(child.photo_url))
            : handleUploadAvatar
        }
      >
        <ProfileAvatar
          uri={child.photo_url}
          initials={initialsOf(child)}
          size={86}
          ringWidth={0}
          ringGap={6}
          fallbackColor={profileColor(child)}
        />
      </AnimatedPress>
      <View style={styles.corner}>
        <AnimatedPress
          accessibilityRole="button"
          accessibilityLabel={t('moments.changePhoto')}
          accessibilityState={{ busy }}
          disabled={busy}
          hitSlop={10}
          scaleDown={0.9}
          onPress={handleUploadAvatar}
          style={styles.camera}
        >
          {busy ? (
            <ActivityIndicator size={14} color={T.card} />
          ) : (
            <Icon name="camera" size={14} color={T.card} />
          )}
        </AnimatedPress>
      </View>
      <PhotoViewer
        visible={photo !== null}
        photos={photo ? [photo] : []}
        onClose={() => setPhoto(null)}
      />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  corner: { position: 'absolute', end: 2, bottom: 2 },
  camera: {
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
