/*
 * Shows one child's latest Moments as a card with a row of tiles that scrolls sideways. A hook
 * asks for them each time the screen gains focus and when the child or refreshKey changes, and
 * keeps the answer together with the child it belongs to. Until the first answer null stands for
 * "not known yet" and draws placeholders; an empty list removes the card. Thumbnails come from a
 * second hook fed with that list, and presses are handed to the parent, which does the playing and
 * the navigation.
 */
import { isToday, isYesterday } from 'date-fns';
import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text, View } from 'react-native';

import { fetchMoments, type Moment } from '@/data/moments';
import { t } from '@/i18n';
import { inWords } from '@/i18n/dates';
import { ink, R, T } from '@/theme/tokens';
import { AnimatedPress, Icon, SkeletonBox } from '@/ui';

import { daysFromTheirMorning } from './momentTimes';
import { MomentLength, MomentThumb } from './parts/MomentThumb';
import { useThumbs } from './useThumbs';

type Props = {
  studentId: string;
  /**
   * Shown on the "see all" button, and independent of how many tiles are loaded.
   */
  total: number;
  /** Another one loads anew. */
  refreshKey?: number;
  onPlay: (items: Moment[], startId: string) => void;
  onSeeAll: () => void;
};

/**
 * The most that is asked for in one go; the rest is reached through onSeeAll.
 */
const SHOWN = 12;

/**
 * Uses the imported t, as this is no component and cannot call the hook.
 */
function shortDay(time: string) {
  if (isToday(time)) return t('moments.todayShort');
  if (isYesterday(time)) return t('moments.yesterday');
  return inWords(time, 'EEE d');
}

/** What is shown belongs to one child: an answer for another one comes too late. */
function useLatest(studentId: string, refreshKey: number) {
  const [shown, setShown] = useState({ studentId, moments: null as Moment[] | null });
  // Setting state while rendering makes React start over before anything is painted, so one
  // child's tiles do not flash under another. The second pass finds the ids equal, which ends the
  // loop.
  if (shown.studentId !== studentId) setShown({ studentId, moments: null });
  // The callback must keep its identity between renders, or the effect would run again after each
  // one. On a return to the screen the old tiles stay until the new answer replaces them.
  useFocusEffect(
    useCallback(() => {
      // Each run has its own flag. Losing focus or changing the child clears it, so a slow answer
      // from the run before cannot overwrite a later one.
      let wanted = true;
      fetchMoments(studentId, undefined, SHOWN).then(({ data }) => {
        // An answer without data counts as an empty list, which hides the card instead of leaving
        // the placeholders up.
        if (wanted) setShown({ studentId, moments: data ?? [] });
      });
      return () => {
        wanted = false;
      };
      // eslint-disable-next-line react-hooks/exhaustive-deps -- another key asks anew
    }, [studentId, refreshKey]),
  );
  return shown.moments;
}

/** A child's latest Moments; nothing when there are none. */
export function MomentStrip({ studentId, total, refreshKey = 0, onPlay, onSeeAll }: Props) {
  const { t } = useTranslation();
  const moments = useLatest(studentId, refreshKey);
  const thumbs = useThumbs(moments);
  // While loading, moments is null and the comparison gives undefined, so the card stays. This
  // must come after the hooks, whose order may not change between renders.
  if (moments?.length === 0) return null;
  // A press hands over the whole list, put in order by daysFromTheirMorning, plus the id of the
  // tile pressed. The player can thus find its start by id though the order may differ from that
  // of the tiles. The placeholders carry a blank line of text so that the card keeps its height
  // when the days appear.
  return (
    <View style={styles.card}>
      <View style={styles.head}>
        <Icon name="videocam" size={18} color={T.pink} />
        <Text accessibilityRole="header" style={styles.title}>
          {t('moments.title')}
        </Text>
        <AnimatedPress
          accessibilityRole="button"
          hitSlop={12}
          onPress={onSeeAll}
          style={styles.seeAll}
        >
          <Text style={styles.seeAllLabel}>{t('moments.seeAll', { count: total })}</Text>
          <Icon name="chevron-forward" size={15} color={T.blue} />
        </AnimatedPress>
      </View>
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        contentContainerStyle={styles.tiles}
      >
        {moments === null
          ? [0, 1, 2, 3].map((place) => (
              <View key={place}>
                <SkeletonBox {...TILE} borderRadius={R.cell} />
                <Text style={styles.day}> </Text>
              </View>
            ))
          : moments.map((moment) => (
              <AnimatedPress
                key={moment.id}
                accessibilityRole="button"
                accessibilityLabel={moment.caption || t('moments.title')}
                scaleDown={0.95}
                onPress={() => onPlay(daysFromTheirMorning(moments), moment.id)}
              >
                <View style={styles.tile}>
                  <MomentThumb moment={moment} thumbUrl={thumbs[moment.id]?.thumbUrl} />
                  <View style={styles.band}>
                    <MomentLength moment={moment} />
                  </View>
                  {!moment.seen && <View style={styles.unseen} />}
                </View>
                <Text numberOfLines={1} style={[styles.day, !moment.seen && styles.newDay]}>
                  {shortDay(moment.ready_at)}
                </Text>
              </AnimatedPress>
            ))}
      </ScrollView>
    </View>
  );
}

/**
 * Must stand above the styles, which spread it as they are created; the component reads it only
 * when it renders, so it may come later than that.
 */
const TILE = { width: 78, height: 104 };

const styles = StyleSheet.create({
  card: {
    marginHorizontal: 16,
    marginTop: 12,
    marginBottom: 8,
    paddingVertical: 14,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  head: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: 14 },
  title: { flex: 1, fontSize: 16, fontWeight: '700', color: T.label },
  seeAll: { flexDirection: 'row', alignItems: 'center', gap: 2 },
  seeAllLabel: { fontSize: 14, fontWeight: '600', color: ink(T.blue) },
  tiles: { gap: 8, paddingTop: 12, paddingHorizontal: 14 },
  tile: { ...TILE, borderRadius: R.cell, overflow: 'hidden', backgroundColor: T.g5 },
  band: {
    position: 'absolute',
    start: 0,
    end: 0,
    bottom: 0,
    height: 30,
    justifyContent: 'center',
    paddingHorizontal: 7,
    backgroundColor: 'rgba(0,0,0,0.28)',
  },
  unseen: {
    position: 'absolute',
    top: 6,
    end: 6,
    width: 14,
    height: 14,
    borderRadius: 7,
    borderWidth: 2,
    borderColor: T.card,
    backgroundColor: T.pink,
  },
  day: { marginTop: 5, fontSize: 12, textAlign: 'center', color: ink(T.placeholder) },
  newDay: { fontWeight: '600', color: T.label },
});
