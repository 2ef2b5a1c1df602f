/*
 * Draws one card for each date of the week, either to read or to fill in. Giving onType turns the
 * dishes into text inputs; without it a card shows a DishList, or a short text if the day is
 * blank. The inputs are controlled: each change goes up through onType, and the new text appears
 * only once the parent passes it back in days.
 */
import { format, isToday } from 'date-fns';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, TextInput, View } from 'react-native';

import { ink, R, T } from '@/theme/tokens';
import { Icon } from '@/ui';

import { type Dishes, isBlank, MENU_FIELDS, WEEKDAYS } from '../menu';

import { DishList } from './DishList';

type Props = {
  /**
   * Sets the number of cards. dates, days and WEEKDAYS are read with the same index, so all three
   * must start on the same weekday.
   */
  dates: readonly Date[];
  /**
   * Needs an entry for each date, blank days included, because the lookup below asserts that there
   * is one. onType reports just the changed field, so the parent has to merge it into the day and
   * keep the others.
   */
  days: readonly Dishes[];
  /** Not given while the week is only shown. */
  onType?: (day: number, dishes: Partial<Dishes>) => void;
};

/** The week's menu, a card a day. */
export function MenuGrid({ dates, days, onType }: Props) {
  const { t } = useTranslation();
  // Returns a bare array without a View around it, so the spacing comes from the margins of the
  // cards. The index can serve as key, since a card stands for a position in the week.
  return dates.map((date, index) => {
    const dishes = days[index]!;
    // Also goes into the label of each input, so that a screen reader can tell the same field of
    // two days apart.
    const name = t(`cantine.${WEEKDAYS[index]!}`);
    // Decides about the tick in both modes, and about the text when only reading. Today's card has
    // its badge where the tick would be, so a filled menu is not ticked there.
    const blank = isBlank(dishes);
    return (
      <View key={index} style={[styles.card, isToday(date) && styles.today]}>
        <View style={styles.head}>
          <Text accessibilityRole="header" style={styles.day}>
            {name}
          </Text>
          <Text style={styles.date}>{format(date, 'd/M')}</Text>
          {isToday(date) ? (
            <Text style={styles.badge}>{t('common.today')}</Text>
          ) : (
            !blank && <Icon name="checkmark-circle" size={20} color={T.green} />
          )}
        </View>
        {onType ? (
          MENU_FIELDS.map(({ key }) => (
            <TextInput
              key={key}
              accessibilityLabel={`${t(`cantine.${key}`)}, ${name}`}
              placeholder={t(`cantine.${key}`)}
              placeholderTextColor={T.placeholder}
              value={dishes[key]}
              onChangeText={(text) => onType(index, { [key]: text })}
              style={styles.input}
            />
          ))
        ) : blank ? (
          <Text style={styles.none}>{t('cantine.aucunMenu')}</Text>
        ) : (
          <DishList dishes={dishes} />
        )}
      </View>
    );
  });
}

/**
 * Each card has a transparent border of the same width as the blue one for today, so marking a
 * card does not shift its content.
 */
const styles = StyleSheet.create({
  card: {
    gap: 10,
    marginHorizontal: 16,
    marginBottom: 12,
    padding: 14,
    borderWidth: 1.5,
    borderColor: 'transparent',
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  today: { borderColor: T.blue },
  head: { flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: 24 },
  day: { fontSize: 17, fontWeight: '700', color: T.label },
  date: { flex: 1, fontSize: 15, color: ink(T.placeholder) },
  badge: {
    paddingHorizontal: 8,
    paddingVertical: 3,
    borderRadius: 10,
    overflow: 'hidden',
    fontSize: 12,
    fontWeight: '600',
    color: ink(T.blue),
    backgroundColor: `${T.blue}15`,
  },
  input: {
    minHeight: 46,
    paddingHorizontal: 12,
    borderRadius: R.cell,
    fontSize: 16,
    color: T.label,
    backgroundColor: T.bg,
  },
  none: { fontSize: 15, color: ink(T.placeholder) },
});
