/*
 * Draws one child of the class list with its picture, name, arrival time and the actions its state
 * allows. An expected child gets a check-in button; any other state gets a badge, and an arrived
 * child a departure button as well. Pressing an action writes nothing: it hands a question and the
 * child to onAsk, and the caller takes it from there.
 */
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import type { Student } from '@/data/students';
import { ink, T } from '@/theme/tokens';
import { Avatar, CardRow, Icon, IconButton, initialsOf, nameOf } from '@/ui';

import type { ChildState } from '../classDay';
import { STATES } from './states';

/**
 * This row asks three of these; 'absence' has no button here and must be asked elsewhere.
 */
export type Question = 'arrival' | 'absence' | 'departure' | 'cancellation';

type Props = {
  child: Student;
  /**
   * The name used in the departure button's label; the row itself shows the full name.
   */
  called: string;
  color: string;
  state: ChildState;
  /**
   * Shown whenever it is set, whatever the state, so a child who has left keeps its arrival time.
   */
  arrival: string | null;
  /**
   * Adds the small code sign to the corner of the picture and changes nothing else.
   */
  authorised: boolean;
  /** The backend has not answered yet. */
  writing: boolean;
  /**
   * Turns the badge into a button that asks for a cancellation. Otherwise it is disabled and
   * announced as plain text.
   */
  mayCancel: boolean;
  first: boolean;
  last: boolean;
  /**
   * This and onAsk receive the child as an argument, so one function can serve all rows. Both must
   * keep their identity between renders, or the memo no longer spares unchanged rows.
   */
  onOpen: (child: Student) => void;
  onAsk: (question: Question, child: Student) => void;
};

/** A child at the door: who it is, and the one thing that can happen next. */
export const ChildRow = memo(function ChildRow({
  child,
  called,
  color,
  state,
  arrival,
  authorised,
  writing,
  mayCancel,
  first,
  last,
  onOpen,
  onAsk,
}: Props) {
  const { t } = useTranslation();
  const name = nameOf(child);
  // Decides between check-in button and badge, and sets the name in bold. The picture fades only
  // for 'left' and 'absent', the states that are neither expected nor arrived.
  const expected = state === 'expected';
  return (
    <CardRow first={first} last={last} style={styles.row}>
      <Pressable
        accessibilityRole="button"
        onPress={() => onOpen(child)}
        style={({ pressed }) => [styles.person, pressed && styles.pressed]}
      >
        <View style={!expected && state !== 'arrived' && styles.away}>
          <Avatar uri={child.photo_url} initials={initialsOf(child)} size={44} color={color} />
          {authorised && (
            <View style={styles.authorised}>
              <Icon name="qr-code" size={11} color={T.card} />
            </View>
          )}
        </View>
        <View style={styles.texts}>
          <Text maxFontSizeMultiplier={1.2} style={[styles.name, expected && styles.expected]}>
            {name}
          </Text>
          {arrival && (
            <Text style={styles.arrival}>{t('pointage.arriveA', { time: arrival })}</Text>
          )}
        </View>
      </Pressable>
      {expected ? (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`${t('pointage.pointer')} ${name}`}
          disabled={writing}
          hitSlop={{ top: 12, bottom: 12 }}
          onPress={() => onAsk('arrival', child)}
          style={({ pressed }) => [styles.checkIn, (pressed || writing) && styles.pressed]}
        >
          <Text style={styles.checkInLabel}>{t('pointage.pointer')}</Text>
        </Pressable>
      ) : (
        <Pressable
          accessibilityRole={mayCancel ? 'button' : 'text'}
          accessibilityLabel={`${t(STATES[state].badge)} ${name}`}
          disabled={writing || !mayCancel}
          hitSlop={{ top: 12, bottom: 12 }}
          onPress={() => onAsk('cancellation', child)}
          style={({ pressed }) => [
            styles.badge,
            { backgroundColor: `${STATES[state].badgeColor}15` },
            (pressed || writing) && styles.pressed,
          ]}
        >
          <Text style={[styles.badgeLabel, { color: ink(STATES[state].badgeColor) }]}>
            {t(STATES[state].badge)}
          </Text>
        </Pressable>
      )}
      {state === 'arrived' && (
        <IconButton
          icon="exit-outline"
          label={t('pointage.departDe', { name: called })}
          hitSlop={{ top: 12, bottom: 12 }}
          disabled={writing}
          onPress={() => onAsk('departure', child)}
          style={styles.checkOut}
        />
      )}
    </CardRow>
  );
});

/**
 * The row has no vertical padding, so the person area can stretch over its full height as a touch
 * target. The hit slop of 12 above and below widens the buttons: the check-in button reaches 48 +
 * 24 = 72, the row's minimum height, and the badge 30 + 24 = 54.
 */
const styles = StyleSheet.create({
  row: { gap: 8, minHeight: 72, paddingVertical: 0, paddingHorizontal: 0, paddingEnd: 12 },
  person: {
    flex: 1,
    alignSelf: 'stretch',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 8,
    paddingStart: 12,
  },
  pressed: { opacity: 0.5 },
  away: { opacity: 0.5 },
  authorised: {
    position: 'absolute',
    bottom: -4,
    end: -4,
    width: 20,
    height: 20,
    borderRadius: 10,
    borderWidth: 1.5,
    borderColor: T.card,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: T.indigo,
  },
  texts: { flex: 1, gap: 2 },
  name: { fontSize: 16, lineHeight: 22, color: T.secondary },
  expected: { fontWeight: '700', color: T.label },
  arrival: { fontSize: 13, color: ink(T.placeholder) },
  checkIn: {
    minWidth: 96,
    minHeight: 48,
    paddingHorizontal: 16,
    borderRadius: 24,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: T.green,
  },
  checkInLabel: { fontSize: 16, fontWeight: '700', color: T.card },
  badge: {
    minHeight: 30,
    paddingHorizontal: 12,
    borderRadius: 15,
    alignItems: 'center',
    justifyContent: 'center',
  },
  badgeLabel: { fontSize: 13, fontWeight: '600' },
  checkOut: {
    width: 48,
    height: 48,
    borderRadius: 24,
    backgroundColor: `${T.blue}15`,
  },
});
