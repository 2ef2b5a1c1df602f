/*
 * Shows one child on the nap board and offers the next step: put to bed, wake, or say how the nap
 * was. The row stores nothing itself; `nap` and `waking` decide what is drawn, and presses go up
 * through the three callbacks. A running nap shows its elapsed time, a finished one its hours and
 * quality. The row is memoized, so the parent must keep the callbacks and the `nap` objects stable
 * for unchanged rows to be skipped.
 */
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import Animated, { LinearTransition } from 'react-native-reanimated';

import { localTime } from '@/data/day';
import type { Student } from '@/data/students';
import { leftToRight } from '@/i18n/leftToRight';
import { ink, R, T } from '@/theme/tokens';
import { AnimatedPress, Avatar, initialsOf, nameOf, useNow } from '@/ui';

import { calcDuration, type Nap } from '../napBoard';
import { hourMinute, journalChoices, normalizeCode } from '../vocabulary';

type Props = {
  child: Student;
  color: string;
  /**
   * Undefined stands for no nap to show, a nap without `nap_end` is running, and one with it is
   * finished.
   */
  nap: Nap | undefined;
  /** Absent, or gone home. */
  away: boolean;
  /** The backend has not answered yet. */
  writing: boolean;
  /** Asked how the nap was; once answered the row keeps its height until it moves. */
  waking: boolean;
  /**
   * Takes a list, as `onEnd` does, though a row sends only its own child; the handlers in
   * `useNaps` accept several at once.
   */
  onStart: (children: Student[]) => void;
  onWake: (napId: string) => void;
  onEnd: (places: { child: Student; nap: Nap }[], quality: string) => void;
};

/** What changes its place on the board is seen moving. */
export const MOVING = LinearTransition.duration(200);

/**
 * Minimum height of the plain row. `NEXT_ROW` adds 8 to it, giving 80, so a change of this height
 * or of the space between rows has to be reflected there.
 */
const HEIGHT = 72;
/**
 * Room for the answers: buttons of 60 and the bottom padding of 10. With the row above, a child
 * being asked takes at least 142.
 */
const ANSWERS = 70;
/** From one child's button to the next one's. */
export const NEXT_ROW = HEIGHT + 8;

/** A child on the nap board, and the one thing that can happen next. */
export const NapRow = memo(function NapRow({
  child,
  color,
  nap,
  away,
  writing,
  waking,
  onStart,
  onWake,
  onEnd,
}: Props) {
  const { t } = useTranslation();
  const name = nameOf(child);
  // Requires a nap and no end time. TypeScript carries this check along with the constant, which
  // is why `nap` can be used without another test wherever `sleeping` or `asked` holds.
  const sleeping = nap && !nap.nap_end;
  // The question needs a nap that is still running, while the taller card depends on `waking`
  // alone. Once the nap has an end, the answers vanish but the minimum of 142 stays as long as
  // `waking` does.
  const asked = sleeping && waking;
  // A finished nap gets the put-to-bed button again, in its light colours, so another nap can be
  // started from the same row. While a write is pending the button is disabled, and while the
  // question is shown it is replaced by the answers. Among those the first is filled with its full
  // colour and the others use it at 20 in hex, 32 of 255 or about 13%.
  return (
    <Animated.View layout={MOVING} style={[styles.card, waking && styles.asked]}>
      <View style={styles.row}>
        <Avatar uri={child.photo_url} initials={initialsOf(child)} size={44} color={color} />
        <View style={styles.texts}>
          <Text style={[styles.name, away && styles.away]}>{name}</Text>
          {asked ? (
            <Text style={styles.running}>{t('journal.commentSieste')}</Text>
          ) : sleeping ? (
            <Running start={hourMinute(nap.nap_start)} />
          ) : (
            nap && <Finished nap={nap} />
          )}
        </View>
        {!asked && (
          <AnimatedPress
            accessibilityRole="button"
            accessibilityLabel={`${t(sleeping ? 'journal.reveiller' : 'journal.coucher')} ${name}`}
            disabled={writing}
            hitSlop={{ top: 10, bottom: 10, right: 12 }}
            onPress={() => (sleeping ? onWake(nap.id) : onStart([child]))}
            style={[styles.button, (sleeping || nap) && styles.light, writing && styles.waiting]}
          >
            <Text style={[styles.label, (sleeping || nap) && styles.lightLabel]}>
              {t(sleeping ? 'journal.reveiller' : 'journal.coucher')}
            </Text>
          </AnimatedPress>
        )}
      </View>
      {asked && (
        <View style={styles.qualities}>
          {journalChoices('napQuality', t).map(({ id, label, color = T.green }, index) => (
            <AnimatedPress
              key={id}
              accessibilityRole="button"
              onPress={() => onEnd([{ child, nap }], id)}
              style={[styles.quality, { backgroundColor: index === 0 ? color : `${color}20` }]}
            >
              <Text style={[styles.label, index > 0 && { color: ink(color) }]}>{label}</Text>
            </AnimatedPress>
          ))}
        </View>
      )}
    </Animated.View>
  );
});

/** "< 1 min" on one line. */
const together = (duration: string) => leftToRight(duration.replaceAll(' ', '\u00a0'));

/**
 * The clock is read here and not in `NapRow`, so an update of `useNow` redraws this line and not
 * the whole row with its avatar and buttons.
 */
function Running({ start }: { start: string }) {
  const { t } = useTranslation();
  const now = useNow(localTime);
  return (
    <Text style={styles.running}>
      {`${t('journal.dortDepuis', { time: start })} · `}
      <Text style={styles.duration}>{together(calcDuration(start, now))}</Text>
    </Text>
  );
}

/**
 * Draws the hours and the duration, then a badge for the quality when there is one to show.
 */
function Finished({ nap }: { nap: Nap }) {
  const { t } = useTranslation();
  const [start, end] = [hourMinute(nap.nap_start), hourMinute(nap.nap_end)];
  // The stored code is normalized before the search among the choices. When none matches,
  // `quality` is undefined and the row shows the times without a badge.
  const code = normalizeCode(nap.nap_quality ?? '');
  const quality = journalChoices('napQuality', t).find(
    // Older rows say "bon" for the first of them.
    ({ id }) => id === (code === 'bon' ? 'paisible' : code),
  );
  return (
    <View style={styles.finished}>
      <Text style={styles.range}>
        {`${t('journal.plageHoraire', { start, end })} · ${together(calcDuration(start, end))}`}
      </Text>
      {quality && (
        <Text
          style={[
            styles.badge,
            { color: ink(quality.color), backgroundColor: `${quality.color}18` },
          ]}
        >
          {quality.label}
        </Text>
      )}
    </View>
  );
}

/**
 * The button's minimum of 56 and its `hitSlop` of 10 above and below make 76 to touch, less than
 * the 80 between rows, so the areas of neighbours do not overlap.
 */
const styles = StyleSheet.create({
  card: { borderRadius: R.card, backgroundColor: T.card },
  asked: { minHeight: HEIGHT + ANSWERS },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: HEIGHT,
    paddingHorizontal: 10,
    paddingVertical: 8,
  },
  texts: { flex: 1, gap: 3 },
  name: { fontSize: 17, fontWeight: '700', color: T.label },
  away: { color: ink(T.placeholder) },
  running: { fontSize: 14, lineHeight: 21, color: ink(T.indigo), fontVariant: ['tabular-nums'] },
  duration: { fontSize: 15, fontWeight: '800' },
  finished: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 6 },
  range: { fontSize: 14, color: ink(T.placeholder), fontVariant: ['tabular-nums'] },
  badge: {
    paddingHorizontal: 8,
    paddingVertical: 2,
    borderRadius: 9,
    overflow: 'hidden',
    fontSize: 12,
    fontWeight: '600',
  },
  button: {
    minWidth: 104,
    minHeight: 56,
    paddingHorizontal: 14,
    borderRadius: 28,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: T.indigo,
  },
  light: { backgroundColor: `${T.indigo}15` },
  waiting: { opacity: 0.5 },
  label: { fontSize: 16, fontWeight: '700', color: T.card },
  lightLabel: { color: ink(T.indigo) },
  qualities: { flexDirection: 'row', gap: 8, paddingHorizontal: 10, paddingBottom: 10 },
  quality: {
    flex: 1,
    minHeight: 60,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: R.cell,
  },
});
