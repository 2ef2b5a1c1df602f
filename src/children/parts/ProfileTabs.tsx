/*
 * Two looks for the same row of tabs, both drawn from one list. Neither keeps the chosen tab: the
 * caller passes it as tab and learns of presses through onChange. The chosen tab is also marked
 * with aria-selected, so it is not told by colour alone.
 */
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { ink, R, S, T } from '@/theme/tokens';
import { Icon } from '@/ui';

/**
 * The order here is the order on screen in both bars. label is a translation key, and icon is
 * drawn by the pills but not by the underlined bar. A new entry appears in both bars and widens
 * the type below.
 */
export const PROFILE_TABS = [
  { id: 'journee', label: 'enfant.journee', icon: 'today-outline' },
  { id: 'photos', label: 'enfant.photos', icon: 'images-outline' },
  { id: 'sante', label: 'enfant.sante', icon: 'medkit-outline' },
] as const;

/**
 * Comes out as 'journee' | 'photos' | 'sante'. Without the as const above, the ids would widen to
 * string and this type would too.
 */
type ProfileTab = (typeof PROFILE_TABS)[number]['id'];

/**
 * tab may be any string: one that matches no id leaves every tab unmarked. onChange is stricter
 * and passes on ids from the list.
 */
type Props = { tab: string; onChange: (tab: ProfileTab) => void };

/** For the staff: underlined. */
export function TabBar({ tab, onChange }: Props) {
  const { t } = useTranslation();
  return (
    <View accessibilityRole="tablist" style={styles.bar}>
      {PROFILE_TABS.map(({ id, label }) => (
        <Pressable
          key={id}
          accessibilityRole="tab"
          aria-selected={id === tab}
          onPress={() => onChange(id)}
          style={[styles.item, id === tab && styles.underlined]}
        >
          <Text style={[styles.label, id === tab && styles.active]}>{t(label)}</Text>
        </Pressable>
      ))}
    </View>
  );
}

/** For the parents: the shown one lies on a pill. */
export function PillTabBar({ tab, onChange }: Props) {
  const { t } = useTranslation();
  return (
    <View style={styles.ground}>
      <View accessibilityRole="tablist" style={styles.track}>
        {PROFILE_TABS.map(({ id, label, icon }) => {
          // Shared by icon and text, so the two change together. The text passes it through ink
          // first, the icon takes it as it is.
          const color = id === tab ? T.label : T.secondary;
          return (
            <Pressable
              key={id}
              accessibilityRole="tab"
              aria-selected={id === tab}
              onPress={() => onChange(id)}
              style={[styles.pill, id === tab && styles.raised]}
            >
              <Icon name={icon} size={16} color={color} />
              <Text maxFontSizeMultiplier={1.2} style={[styles.pillLabel, { color: ink(color) }]}>
                {t(label)}
              </Text>
            </Pressable>
          );
        })}
      </View>
    </View>
  );
}

/**
 * Every item carries a transparent border of 2.5, so choosing a tab merely colours it and the
 * label does not jump. A pill of 42 with the track's padding of 3 above and below comes to 48, the
 * same least height as an underlined item.
 */
const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    backgroundColor: T.card,
    borderBottomWidth: S.separator,
    borderBottomColor: T.separator,
  },
  item: {
    flex: 1,
    minHeight: 48,
    alignItems: 'center',
    justifyContent: 'center',
    borderBottomWidth: 2.5,
    borderBottomColor: 'transparent',
  },
  underlined: { borderBottomColor: T.blue },
  label: { fontSize: 15, fontWeight: '500', color: ink(T.placeholder) },
  active: { fontWeight: '700', color: ink(T.blue) },
  ground: { paddingHorizontal: 16, paddingVertical: 10, backgroundColor: T.bg },
  track: {
    flexDirection: 'row',
    padding: 3,
    borderRadius: R.cell,
    backgroundColor: 'rgba(118,118,128,0.12)',
  },
  pill: {
    flex: 1,
    minHeight: 42,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    paddingHorizontal: 4,
    borderRadius: R.icon + 2,
  },
  raised: { backgroundColor: T.card, boxShadow: '0 1px 4px rgba(0,0,0,0.12)' },
  pillLabel: { flexShrink: 1, fontSize: 14, fontWeight: '600' },
});
