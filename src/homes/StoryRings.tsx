/*
 * Draws a row of children's pictures, ringed where there are Moments, and plays a child's story in
 * a viewer over the page. Counts, the open story and the loading state all live in the moments
 * object from the caller; only the tip about the long press has its state here. A press asks that
 * object to open a story, and the viewer shows once the story has come and its child is found in
 * the list. Each way out of the viewer closes the story and loads the counts again.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text, View } from 'react-native';

import type { Student } from '@/data/students';
import { storage } from '@/device/storage';
import { MomentRing } from '@/moments/MomentRing';
import { R, T } from '@/theme/tokens';
import { AnimatedPress, Avatar, Icon, initialsOf, MomentViewer, nameOf, useOpen } from '@/ui';

import { storyOrder } from './storyOrder';
import type { ChildrenMoments } from './useChildrenMoments';

type Props = {
  kids: readonly Student[];
  moments: ChildrenMoments;
  onOpenProfile: (childId: string) => void;
};

/**
 * Names the stored mark. With another key the tip would come back on phones where it was already
 * closed.
 */
const TIP = 'tip_longpress_profile_v1';

/** Shown until it was closed once on this phone. */
function useTip() {
  // Hidden until the storage has answered, so the tip does not flash up for those who closed it
  // before. A read that fails leaves it hidden.
  const [shown, setShown] = useState(false);
  useEffect(() => {
    storage.getItem(TIP).then(
      (value) => setShown(value !== '1'),
      () => {},
    );
  }, []);
  // Disappears at once, without waiting for the storage. If the mark cannot be written, the tip is
  // back the next time this mounts.
  const dismiss = () => {
    setShown(false);
    storage.setItem(TIP, '1').catch(() => {});
  };
  return { shown, dismiss };
}

/** The children's pictures: a press plays their Moments, a long one opens their profile. */
export function StoryRings({ kids, moments, onOpenProfile }: Props) {
  const { t } = useTranslation();
  const openScreen = useOpen();
  const tip = useTip();
  const { counts, story, loadingId } = moments;
  // A child without counts and one with a total of 0 are treated alike: no ring, and a press opens
  // the profile.
  const hasMoments = ({ id }: Student) => !!counts[id]?.total;
  // Undefined without a story, and also when the story's child is no longer in the list; the
  // viewer then stays closed.
  const child = kids.find(({ id }) => id === story?.studentId);
  // Loads again after closing, so that a ring can turn from unseen to seen.
  const leave = () => {
    moments.close();
    moments.reload();
  };
  return (
    <>
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        contentContainerStyle={styles.rings}
      >
        {storyOrder(kids, counts).map((kid) => {
          // Used with and without a ring. The plain frame is as large as the ring, 72, so the
          // names below stay on one line.
          const picture = (
            <Avatar
              uri={kid.photo_url}
              initials={initialsOf(kid)}
              size={62}
              borderRadius={31}
              color={T.indigo}
            />
          );
          return (
            <AnimatedPress
              key={kid.id}
              accessibilityRole="button"
              accessibilityLabel={
                hasMoments(kid) ? t('moments.openFor', { name: kid.first_name }) : nameOf(kid)
              }
              scaleDown={0.95}
              onPress={() => (hasMoments(kid) ? moments.open(kid.id) : onOpenProfile(kid.id))}
              onLongPress={() => {
                // Whoever has found the long press no longer needs the tip, so it is closed for
                // good here too.
                tip.dismiss();
                onOpenProfile(kid.id);
              }}
              style={styles.child}
            >
              {hasMoments(kid) ? (
                <MomentRing
                  state={counts[kid.id]!.unseen > 0 ? 'unseen' : 'seen'}
                  size={72}
                  loading={loadingId === kid.id}
                >
                  {picture}
                </MomentRing>
              ) : (
                <View style={styles.plain}>{picture}</View>
              )}
              <Text numberOfLines={1} style={styles.name}>
                {kid.first_name}
              </Text>
            </AnimatedPress>
          );
        })}
      </ScrollView>
      {tip.shown && kids.some(hasMoments) && (
        <View style={styles.tip}>
          <Icon name="bulb-outline" size={20} color={T.orange} />
          <Text style={styles.tipText}>{t('home.astuceMomentsProfil')}</Text>
          <AnimatedPress
            accessibilityRole="button"
            accessibilityLabel={t('home.fermerAstuce')}
            hitSlop={10}
            onPress={tip.dismiss}
          >
            <Icon name="close" size={18} color={T.placeholder} />
          </AnimatedPress>
        </View>
      )}
      <MomentViewer
        visible={!!story && !!child}
        items={story?.items ?? []}
        mode={story?.mode ?? 'browse'}
        childName={child?.first_name ?? ''}
        childInitials={child ? initialsOf(child) : ''}
        childPhotoUrl={child?.photo_url}
        onClose={leave}
        onSeen={() => child && moments.markSeen(child.id)}
        onSeeAll={() => {
          // Leaving clears the story in the caller's state, but this render still holds its child,
          // so the child can be used afterwards.
          leave();
          if (!child) return;
          const params = { studentId: child.id, studentName: nameOf(child) };
          openScreen({ pathname: '/moments', params });
        }}
        onOpenProfile={() => {
          leave();
          if (child) onOpenProfile(child.id);
        }}
      />
    </>
  );
}

/**
 * The tip's background is the orange with hex 12 as its opacity, 18 of 255 or about 7%.
 */
const styles = StyleSheet.create({
  rings: { gap: 12, paddingHorizontal: 16, paddingTop: 10, paddingBottom: 4 },
  child: { minWidth: 76, maxWidth: 152, alignItems: 'center', gap: 5 },
  plain: { width: 72, height: 72, alignItems: 'center', justifyContent: 'center' },
  name: { fontSize: 13, fontWeight: '600', color: T.label },
  tip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    marginHorizontal: 16,
    marginTop: 6,
    padding: 12,
    borderRadius: R.cell,
    backgroundColor: `${T.orange}12`,
  },
  tipText: { flex: 1, fontSize: 13, lineHeight: 18, color: T.secondary },
});
