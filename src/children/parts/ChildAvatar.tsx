/*
 * Shows a child's photo with two places to press: the photo and the camera badge on its corner.
 * The photo opens the child's Moments if there are some, else the full picture for those who may
 * view it, else the photo picker; the badge goes to the picker in each case. A new photo passes
 * through picking, upload and the student's row before the parents' store and the page hear of it.
 * Both places are disabled while that runs.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import Animated, { interpolate, type SharedValue, useAnimatedStyle } from 'react-native-reanimated';

import { signGalleryUrl } from '@/data/gallery';
import { uploadPhotoToStorage } from '@/data/journal';
import { updateStudent } from '@/data/students';
import { MOMENT_RING_COLORS, T } from '@/theme/tokens';
import {
  AnimatedPress,
  CameraBadge,
  initialsOf,
  nameOf,
  PhotoViewer,
  pickPhoto,
  ProfileAvatar,
  useOneAction,
} from '@/ui';

import { type ChildDetail, profileColor } from '../childFacts';
import { setPhoto } from '../parentKids';
import type { ChildMoments } from '../useChildMoments';

type Props = {
  child: ChildDetail;
  moments: ChildMoments;
  /** How far the page is scrolled. */
  offset: SharedValue<number>;
  /** Parents see the photo in full; staff change it wherever they press. */
  viewable: boolean;
  /**
   * Called once the new photo_url is stored, so the owner of child can fetch it again; this
   * component does not alter child.
   */
  onChanged: () => void;
};

/**
 * Ring and gap together, so that their sum stays the same when the ring changes.
 */
const ROOM_FOR_RING = 6;

/** A child's photo, the way to another one, and to its Moments. */
export function ChildAvatar({ child, moments, offset, viewable, onChanged }: Props) {
  const { t } = useTranslation();
  const { running, run } = useOneAction();
  const busy = running !== null;
  // The signed address that the viewer shows; null keeps it closed.
  const [viewed, setViewed] = useState<string | null>(null);
  // Full size at the top, 0.825 at an offset of 70, and 0.65 from 140 on. Without 'clamp' the
  // photo would grow when the page is pulled down past its top.
  const shrinking = useAnimatedStyle(() => ({
    transform: [{ scale: interpolate(offset.get(), [0, 140], [1, 0.65], 'clamp') }],
  }));

  const handleUploadAvatar = () =>
    run<unknown>('replace', async () => {
      const photo = await pickPhoto();
      // Without data there is nothing to upload, so the picker's own result goes back to run
      // unchanged.
      if (!photo.data) return photo;
      // The time in the name keeps a later photo of the same child from reusing the name of an
      // earlier one.
      const name = `avatar_${child.id}_${Date.now()}.jpg`;
      const stored = await uploadPhotoToStorage(child.school_id, photo.data.base64, name);
      // Leaves before the row is touched, so the child keeps its old photo when the upload fails.
      if (stored.error !== null) return stored;
      const answer = await updateStudent(child.id, { photo_url: stored.data });
      // Only a stored address may reach the screens. setPhoto matches by id, so a child that the
      // parents' store does not hold changes nothing there.
      if (answer.error === null) {
        setPhoto(child.id, stored.data);
        onChanged();
      }
      return answer;
    });

  const { total, unseen } = moments;
  // Handler and label are chosen as a pair, so a screen reader announces what the press will do.
  // Staff with no Moments to open get the picker, even where a photo exists.
  const [press, accessibility] =
    total > 0
      ? ([
          () => moments.open(child.id),
          { role: 'button', label: t('moments.openFor', { name: child.first_name }) },
        ] as const)
      : viewable && child.photo_url
        ? ([
            async () => setViewed(await signGalleryUrl(child.photo_url)),
            { role: 'button', label: nameOf(child) },
          ] as const)
        : ([handleUploadAvatar, { role: 'button', label: t('moments.changePhoto') }] as const);
  // Unseen Moments give a ring of 3.5 and a gap of 2.5, seen ones 2 and 4, none 0 and 6.
  const ring = total === 0 ? 0 : unseen > 0 ? 3.5 : 2;
  return (
    <Animated.View style={shrinking}>
      <AnimatedPress
        accessibilityRole={accessibility.role}
        accessibilityLabel={accessibility.label}
        disabled={busy}
        scaleDown={0.95}
        onPress={press}
      >
        <ProfileAvatar
          uri={child.photo_url}
          initials={initialsOf(child)}
          size={86}
          ringWidth={ring}
          ringGap={ROOM_FOR_RING - ring}
          ringColors={unseen > 0 ? [MOMENT_RING_COLORS[0], MOMENT_RING_COLORS[2]] : [T.g3, T.g3]}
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
        >
          <CameraBadge busy={busy} />
        </AnimatedPress>
      </View>
      <PhotoViewer
        visible={viewed !== null}
        photos={viewed ? [viewed] : []}
        onClose={() => setViewed(null)}
      />
    </Animated.View>
  );
}

const styles = StyleSheet.create({ corner: { position: 'absolute', end: 2, bottom: 2 } });
