/*
 * Draws the bar at the top of a screen: a back button, a title cut to one line and an optional
 * element at the end. The safe area's top inset is added to the bar's own padding, so its
 * background reaches up behind the status bar while its content stays below. A press on the back
 * button goes to `onBack` alone when that is given.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { S, T } from '@/theme/tokens';

import { IconButton } from './IconButton';
import { useGoBack } from './useGoBack';

type Props = {
  title: string;
  /** Goes back one screen when not given. */
  onBack?: () => void;
  right?: ReactNode;
};

/** The top bar of a stacked screen. */
export function ScreenHeader({ title, onBack, right }: Props) {
  const { t } = useTranslation();
  const { top } = useSafeAreaInsets();
  const goBack = useGoBack();

  return (
    <View style={[styles.bar, { paddingTop: top + 6 }]}>
      <IconButton
        icon="chevron-back"
        label={t('common.back')}
        hitSlop={12}
        onPress={onBack ?? goBack}
        style={styles.slot}
      />
      <Text
        accessibilityRole="header"
        numberOfLines={1}
        maxFontSizeMultiplier={1.3}
        style={styles.title}
      >
        {title}
      </Text>
      <View style={[styles.slot, styles.end]}>{right}</View>
    </View>
  );
}

/**
 * Both slots have the same minimum width, which keeps the title centred even when the right one is
 * empty. Content wider than 40 points at the end moves the title towards the back button.
 */
const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    minHeight: 44,
    paddingHorizontal: 12,
    paddingBottom: 10,
    backgroundColor: T.bg,
    borderBottomWidth: S.separator,
    borderBottomColor: T.separator,
  },
  slot: { minWidth: 40, minHeight: 28, alignItems: 'flex-start', justifyContent: 'center' },
  end: { alignItems: 'flex-end' },
  title: { flex: 1, fontSize: 17, fontWeight: '600', textAlign: 'center', color: T.label },
});
