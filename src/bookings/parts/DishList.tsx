/*
 * Lists the dishes of one day as rows with a tinted icon, a label and the text. MENU_FIELDS gives
 * the order, the icons and the colours, and its keys also pick the dish and the translated label.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { ink, R, T } from '@/theme/tokens';
import { Icon } from '@/ui';

import { type Dishes, MENU_FIELDS } from '../menu';

/** What there is to eat on one day. */
export function DishList({ dishes }: { dishes: Dishes }) {
  // The filter and the display both trim, so a field of spaces gives no row and " Soupe " is shown
  // as "Soupe". A day without dishes leaves an empty View, so a caller that wants a message must
  // check for that first.
  const { t } = useTranslation();
  return (
    <View style={styles.list}>
      {MENU_FIELDS.filter(({ key }) => dishes[key].trim()).map(({ key, icon, color }) => (
        <View key={key} style={styles.dish}>
          <View style={[styles.tile, { backgroundColor: `${color}18` }]}>
            <Icon name={icon} size={16} color={color} />
          </View>
          <View style={styles.texts}>
            <Text style={styles.label}>{t(`cantine.${key}`)}</Text>
            <Text style={styles.value}>{dishes[key].trim()}</Text>
          </View>
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  list: { gap: 10 },
  dish: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  tile: {
    width: 32,
    height: 32,
    borderRadius: R.iconLg,
    alignItems: 'center',
    justifyContent: 'center',
  },
  texts: { flex: 1 },
  label: { fontSize: 11, fontWeight: '600', textTransform: 'uppercase', color: ink(T.placeholder) },
  value: { fontSize: 16, lineHeight: 22, color: T.label },
});
