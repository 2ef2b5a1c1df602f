/*
 * Draws a pill with a child's avatar, first name and state of the day, followed by small counters.
 * An unpaid invoice replaces state and counters with a lock and a call to pay. The button for
 * short videos stands beside the main one, so each has its own press handler and spoken label, and
 * it stays available when payment is required.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { leftToRight } from '@/i18n/leftToRight';
import { ink, T } from '@/theme/tokens';
import { AnimatedPress, Avatar, Icon, type IconName, initialsOf } from '@/ui';

import { DayStatusLine } from './DayStatusLine';
import { type DaySummary, dayStatusLabel } from './daySummary';

/**
 * The caller supplies everything; the pill fetches nothing and keeps no state of its own.
 */
type Props = {
  firstName: string;
  lastName: string;
  photoUrl: string | null;
  /**
   * Goes to `dayStatusLabel` together with the status, for the wording of the label.
   */
  isGirl: boolean;
  summary: DaySummary;
  /** The day stays closed until an invoice is paid. */
  paymentRequired: boolean;
  /** Its short videos; without any there is no button for them. */
  momentsTotal: number;
  /**
   * Affects just the colour of the videos button. With 7 videos and 2 unseen it shows 7 in pink;
   * with none unseen it still shows 7, in the placeholder colour.
   */
  momentsUnseen: number;
  /**
   * Also called while payment is required, since the pill is not disabled then; the caller decides
   * where the press leads.
   */
  onPress: () => void;
  onPressMoments: () => void;
};

/**
 * Caps the system's text enlargement so that the pill keeps to one compact row: the name, at 15,
 * grows to 19.5 at most.
 */
const LARGEST_TEXT = 1.3;

/** How a child's day goes, at a glance. */
export function ChildDayPill({
  firstName,
  lastName,
  photoUrl,
  isGirl,
  summary,
  paymentRequired,
  momentsTotal,
  momentsUnseen,
  onPress,
  onPressMoments,
}: Props) {
  const { t } = useTranslation();
  const { status } = summary;
  // Always computed, because the spoken label uses it even where the pill shows a time instead. A
  // status with a `time` field shows that time; any other shows this label.
  const statusLabel = dayStatusLabel(status, isGirl, t);
  const momentsColor = momentsUnseen > 0 ? T.pink : T.placeholder;
  return (
    <View style={styles.pill}>
      <AnimatedPress
        accessibilityRole="button"
        accessibilityLabel={
          paymentRequired
            ? `${firstName} · ${t('reminders.payer')}`
            : `${t('home.journeeDe', { name: firstName })} · ${statusLabel}`
        }
        scaleDown={0.96}
        onPress={onPress}
        style={styles.day}
      >
        <Avatar
          uri={photoUrl}
          initials={initialsOf({ first_name: firstName, last_name: lastName })}
          size={26}
          borderRadius={13}
          color={T.indigo}
        />
        <Text numberOfLines={1} maxFontSizeMultiplier={LARGEST_TEXT} style={styles.name}>
          {firstName}
        </Text>
        {paymentRequired ? (
          <View style={styles.locked}>
            <Icon name="lock-closed" size={13} color={T.orange} />
            <Text numberOfLines={1} maxFontSizeMultiplier={LARGEST_TEXT} style={styles.pay}>
              {t('reminders.payer')}
            </Text>
          </View>
        ) : (
          <DayStatusLine status={status} text={'time' in status ? status.time : statusLabel} />
        )}
        {!paymentRequired && <Counters summary={summary} />}
      </AnimatedPress>
      {momentsTotal > 0 && (
        <AnimatedPress
          accessibilityRole="button"
          accessibilityLabel={t('moments.openFor', { name: firstName })}
          hitSlop={8}
          scaleDown={0.9}
          onPress={onPressMoments}
          style={styles.moments}
        >
          <Icon name="play" size={15} color={momentsColor} />
          <Text
            maxFontSizeMultiplier={LARGEST_TEXT}
            style={[styles.momentsCount, { color: ink(momentsColor) }]}
          >
            {momentsTotal}
          </Text>
        </AnimatedPress>
      )}
    </View>
  );
}

/**
 * With nothing to count it yields `false`, so no lone separator dot is left behind. The numbers
 * are compared with 0 because React Native would try to render a bare `0` as text outside a
 * `Text`. Two meals and nothing else, for instance, give the dot and one counter reading "2". An
 * empty `nap` string means there is no nap to show, and a filled one is wrapped to keep its
 * left-to-right order in Arabic.
 */
const Counters = ({ summary: { mood, meals, nap, diapers } }: { summary: DaySummary }) =>
  (mood || meals > 0 || nap !== '' || diapers > 0) && (
    <View style={styles.counters}>
      <View style={styles.separator} />
      {mood && (
        <View accessible accessibilityLabel={mood.label}>
          <Icon name={mood.icon} size={18} color={T.yellow} />
        </View>
      )}
      {meals > 0 && <Counter icon="restaurant-outline" color={T.green} value={String(meals)} />}
      {nap !== '' && <Counter icon="moon-outline" color={T.indigo} value={leftToRight(nap)} />}
      {diapers > 0 && <Counter icon="water-outline" color={T.teal} value={String(diapers)} />}
    </View>
  );

/**
 * Takes its value as a string, so counts and the nap's text share one layout; callers leave it out
 * when there is nothing to show.
 */
const Counter = ({ icon, color, value }: { icon: IconName; color: string; value: string }) => (
  <View style={styles.counter}>
    <Icon name={icon} size={15} color={color} />
    <Text maxFontSizeMultiplier={LARGEST_TEXT} style={styles.value}>
      {value}
    </Text>
  </View>
);

/**
 * `paddingStart` and `paddingEnd` follow the writing direction, so the spacing mirrors in a
 * right-to-left layout. The radius of 22 is half the minimum height of 44, which makes the ends
 * round. The name is limited to a width of 110 and, being one line, is cut short beyond it.
 * Tabular figures keep digits equally wide, so counters do not shift as their numbers change.
 */
const styles = StyleSheet.create({
  pill: { flexDirection: 'row', borderRadius: 22, backgroundColor: T.card },
  day: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    minHeight: 44,
    paddingStart: 9,
    paddingEnd: 14,
  },
  name: { maxWidth: 110, fontSize: 15, fontWeight: '700', color: T.label },
  locked: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  pay: { fontSize: 14, fontWeight: '700', color: ink(T.orange) },
  counters: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  separator: { width: 3, height: 3, borderRadius: 2, backgroundColor: T.g3 },
  moments: { flexDirection: 'row', alignItems: 'center', gap: 4, paddingEnd: 14 },
  momentsCount: { fontSize: 14, fontWeight: '700', fontVariant: ['tabular-nums'] },
  counter: { flexDirection: 'row', alignItems: 'center', gap: 3 },
  value: { fontSize: 14, fontWeight: '600', color: T.label, fontVariant: ['tabular-nums'] },
});
