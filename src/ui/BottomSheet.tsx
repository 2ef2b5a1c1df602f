import { type ReactNode, useEffect, useLayoutEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import {
  Keyboard,
  Pressable,
  ScrollView,
  StyleSheet,
  Text,
  useWindowDimensions,
  View,
} from 'react-native';
import { useReducedMotion } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useSideInset } from '@/theme/insets';
import { T } from '@/theme/tokens';

import { InSheet } from './Field';
import { IconButton } from './IconButton';
import { Layer } from './Layer';
import { useOpened } from './layers';
import { PressShield, shieldFinger, skipSecondTap } from './PressShield';

type Props = {
  visible: boolean;
  onClose: () => void;
  title?: string;
  /** Stands before the close button, so only beside a title. */
  titleRight?: ReactNode;
  children?: ReactNode;
  /** Stays in sight below what scrolls. */
  footer?: ReactNode;
  /**
   * A quick thumb may press where it lies: the button there asks for the same again, or the sheet only offers a
   * choice with nothing to lose, whose rows lie under the thumb that opened it.
   */
  atOnce?: boolean;
};

/** How much of the screen the keyboard covers, from the bottom edge. */
export function useKeyboardHeight() {
  const { bottom } = useSafeAreaInsets();
  const [height, setHeight] = useState(0);
  useEffect(() => {
    const shown = Keyboard.addListener('keyboardDidShow', (event) =>
      setHeight(event.endCoordinates.height),
    );
    const hidden = Keyboard.addListener('keyboardDidHide', () => setHeight(0));
    return () => {
      shown.remove();
      hidden.remove();
    };
  }, []);
  // Android reports the height without the system's bar, over which a layer stands too.
  return height && height + bottom;
}

/**
 * A panel that rises from the bottom. Its content is taken down while the app is locked or another screen
 * in front: what a person types must live in the component that draws the sheet, not in one of the sheet's
 * children.
 */
export function BottomSheet({
  visible,
  onClose,
  title,
  titleRight,
  children,
  footer,
  atOnce = false,
}: Props) {
  const { t } = useTranslation();
  const lessMotion = useReducedMotion();
  const insets = useSafeAreaInsets();
  const side = useSideInset();
  const window = useWindowDimensions();
  const keyboard = useKeyboardHeight();
  const open = useOpened(visible);
  useLayoutEffect(() => {
    if (!open) return;
    skipSecondTap();
    if (!atOnce) shieldFinger();
    return skipSecondTap;
  }, [open, atOnce]);

  return (
    <Layer
      transparent
      animationType={lessMotion ? 'none' : 'slide'}
      aria-label={title}
      visible={open}
      onRequestClose={onClose}
    >
      <View style={styles.layer}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('common.close')}
          onPress={onClose}
          style={styles.dimmed}
        />
        <View
          style={[
            styles.sheet,
            {
              marginBottom: keyboard,
              marginHorizontal: side,
              maxHeight: window.height - insets.top - 40 - keyboard,
              paddingBottom: keyboard ? 8 : insets.bottom + 16,
            },
          ]}
        >
          <View style={styles.handle} />
          {!!title && (
            <View style={styles.header}>
              <Text accessibilityRole="header" style={styles.title}>
                {title}
              </Text>
              {titleRight}
              <IconButton
                icon="close-circle-outline"
                label={t('common.close')}
                color={T.placeholder}
                onPress={onClose}
              />
            </View>
          )}
          <ScrollView
            bounces={false}
            keyboardShouldPersistTaps="handled"
            nestedScrollEnabled
            overScrollMode="never"
            showsVerticalScrollIndicator={false}
            style={styles.body}
            contentContainerStyle={styles.content}
          >
            <InSheet value>{children}</InSheet>
          </ScrollView>
          {footer}
        </View>
        <PressShield />
      </View>
    </Layer>
  );
}

const styles = StyleSheet.create({
  layer: { flex: 1, justifyContent: 'flex-end' },
  dimmed: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(0,0,0,0.3)' },
  sheet: {
    paddingTop: 8,
    paddingHorizontal: 20,
    borderTopStartRadius: 20,
    borderTopEndRadius: 20,
    backgroundColor: T.card,
  },
  handle: {
    alignSelf: 'center',
    width: 36,
    height: 5,
    marginBottom: 12,
    borderRadius: 3,
    backgroundColor: T.g4,
  },
  header: { flexDirection: 'row', alignItems: 'center', gap: 14, marginBottom: 14 },
  title: { flex: 1, fontSize: 20, fontWeight: '700', color: T.label },
  // To the sheet's edges, so that a part of the content can reach them too.
  body: { flexGrow: 0, flexShrink: 1, marginHorizontal: -20 },
  content: { paddingHorizontal: 20 },
});
