/*
 * The closing page of a story: a header with the child's avatar and name, a large tick, and
 * buttons for where to go next. The child's data arrives as part of the props and is passed on to
 * `StoryAvatar`, while the name also fills the texts. Closing is possible from the header and from
 * the last button, both through `onClose`. No background is set here, so the page relies on a dark
 * one behind it.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useSideInset } from '@/theme/insets';
import { T } from '@/theme/tokens';
import { Button, Icon } from '@/ui';

import { Control, StoryAvatar, type StoryChild } from './StoryHeader';

type Props = StoryChild & {
  onClose: () => void;
  /**
   * Leaving out this handler or `onSeeAll` removes its button altogether, instead of showing it
   * disabled.
   */
  onOpenProfile?: () => void;
  onSeeAll?: () => void;
};

/** All that was new has been seen. */
export function StoryEnd({ onClose, onOpenProfile, onSeeAll, ...child }: Props) {
  const { t } = useTranslation();
  // Only the top inset is used, to keep the header below the status bar or notch: an inset of 47
  // puts it at 57.
  const { top } = useSafeAreaInsets();
  // Applied as an outer margin, in addition to the inner padding of 12 from `screen`.
  const side = useSideInset();
  const name = child.childName;
  // White at 20 percent for the secondary buttons, which lets the background through and leaves
  // the solid one for `onSeeAll` to stand out.
  const quiet = 'rgba(255,255,255,0.2)';
  return (
    <View style={[styles.screen, { marginHorizontal: side, paddingTop: top + 10 }]}>
      <View style={styles.header}>
        <StoryAvatar {...child} size={36} />
        <Text numberOfLines={1} style={styles.name}>
          {name}
        </Text>
        <Control icon="close" label={t('common.close')} onPress={onClose} />
      </View>
      <View style={styles.centre}>
        <View style={styles.tick}>
          <Icon name="checkmark" size={40} color={T.card} />
        </View>
        <Text accessibilityRole="header" style={styles.title}>
          {t('moments.viewer.allSeen')}
        </Text>
        <Text style={styles.text}>{t('moments.viewer.allSeenSub', { name })}</Text>
        <View style={styles.buttons}>
          {onOpenProfile && (
            <Button
              icon="person-outline"
              label={t('home.voirProfilDe', { name })}
              color={quiet}
              onPress={onOpenProfile}
            />
          )}
          {onSeeAll && (
            <Button
              icon="grid-outline"
              label={t('moments.allMoments')}
              color={T.card}
              textColor={T.label}
              onPress={onSeeAll}
            />
          )}
          <Button label={t('common.close')} color={quiet} onPress={onClose} />
        </View>
      </View>
    </View>
  );
}

/**
 * `centre` takes all the height below the header and centres its content in that, so the tick sits
 * a little under the middle of the screen. The name has `flex: 1`, which pushes the close button
 * to the far end and cuts a long name before it reaches it.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, paddingHorizontal: 12 },
  header: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  name: { flex: 1, fontSize: 16, fontWeight: '700', color: T.card },
  centre: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 12, padding: 20 },
  tick: {
    width: 72,
    height: 72,
    borderRadius: 36,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: T.pink,
  },
  title: { marginTop: 8, fontSize: 22, fontWeight: '700', color: T.card },
  text: { fontSize: 15, lineHeight: 21, textAlign: 'center', color: 'rgba(255,255,255,0.8)' },
  buttons: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'center',
    gap: 10,
    marginTop: 14,
  },
});
