/*
 * Draws the card of the child being booked for, from the rules that come with the child. The
 * middle shows the yearly subscriptions, or a plain subscriber mark if none are listed, then the
 * prices that apply. A badge on the right shows count when it is above zero. The card keeps no
 * state, so it follows its props.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { mad } from '@/billing/amounts';
import { inLine } from '@/i18n/leftToRight';
import { ink, R, T } from '@/theme/tokens';
import { Avatar, Icon, type IconName, initialsOf, nameOf } from '@/ui';

import type { MealChild } from '../childToBook';

/**
 * The keys are the subscription kinds that can be drawn. "satisfies" checks the icon names without
 * widening the type, so looking up a kind that has no entry here is a type error.
 */
const MEALS = {
  lunch: { icon: 'restaurant-outline', color: T.orange },
  breakfast: { icon: 'cafe-outline', color: T.purple },
  snack: { icon: 'ice-cream-outline', color: T.pink },
} as const satisfies Record<string, { icon: IconName; color: string }>;

/** Who is booked for, what the year includes, and what a meal costs otherwise. */
export function MealChildCard({ child, count }: { child: MealChild; count: number }) {
  const { t } = useTranslation();
  const { subscriptions, lunchSubscriber, dayEnabled, weekEnabled, dayPrice, weekPrice } =
    child.rules;
  // A day price of null drops that part, but a price of 0 is still shown, because the test is
  // against null and not for truthiness. The week price depends on weekEnabled alone.
  const prices = inLine(
    dayEnabled && dayPrice !== null && t('cantine.prixRepas', { price: mad(dayPrice) }),
    weekEnabled && t('cantine.prixSemaine', { price: mad(weekPrice) }),
  );
  // With no price, no subscription and no subscriber mark the card disappears, even if count is
  // above zero.
  if (!prices && subscriptions.length === 0 && !lunchSubscriber) return null;
  return (
    <View style={styles.card}>
      <Avatar uri={child.photo_url} initials={initialsOf(child)} size={44} borderRadius={14} />
      <View style={styles.texts}>
        <Text style={styles.name}>{nameOf(child)}</Text>
        {subscriptions.length > 0 ? (
          <View style={styles.meals}>
            {subscriptions.map(({ kind }) => {
              // The kind picks the look, the React key and the label "cantine.sub_" plus kind, so
              // a new kind needs an entry in MEALS and a translation. A kind may occur only once
              // per child, or the keys would clash.
              const { icon, color } = MEALS[kind];
              return (
                <View key={kind} style={[styles.meal, { backgroundColor: `${color}15` }]}>
                  <Icon name={icon} size={13} color={color} />
                  <Text style={[styles.kind, { color: ink(color) }]}>
                    {t(`cantine.sub_${kind}`)}
                  </Text>
                </View>
              );
            })}
          </View>
        ) : (
          lunchSubscriber && (
            <View style={styles.meals}>
              <Icon name="checkmark-circle" size={16} color={T.green} />
              <Text style={styles.note}>{t('cantine.abonne')}</Text>
            </View>
          )
        )}
        {!!prices && <Text style={styles.note}>{prices}</Text>}
      </View>
      {count > 0 && <Text style={styles.count}>{count}</Text>}
    </View>
  );
}

/**
 * The count badge has a line height equal to its height of 30, which centres the digits. Its
 * radius is half of that, so one digit sits in a circle, and a longer number widens it to a pill.
 */
const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    marginHorizontal: 16,
    marginTop: 12,
    padding: 12,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  texts: { flex: 1, gap: 3 },
  name: { fontSize: 17, fontWeight: '600', color: T.label },
  meals: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 6 },
  meal: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 8,
    paddingVertical: 3,
    borderRadius: 10,
  },
  kind: { fontSize: 12, fontWeight: '600' },
  note: { fontSize: 14, color: T.secondary },
  count: {
    minWidth: 30,
    height: 30,
    paddingHorizontal: 6,
    borderRadius: 15,
    overflow: 'hidden',
    fontSize: 15,
    lineHeight: 30,
    fontWeight: '700',
    textAlign: 'center',
    color: T.card,
    backgroundColor: T.blue,
  },
});
