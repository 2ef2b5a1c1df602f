import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { S, T } from '@/theme/tokens';

import { Icon } from './Icon';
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
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('common.back')}
        hitSlop={12}
        onPress={onBack ?? goBack}
        style={({ pressed }) => [styles.slot, pressed && styles.pressed]}
      >
        <Icon name="chevron-back" size={24} color={T.blue} />
      </Pressable>
      <Text accessibilityRole="header" numberOfLines={1} style={styles.title}>
        {title}
      </Text>
      <View style={[styles.slot, styles.end]}>{right}</View>
    </View>
  );
}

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
  pressed: { opacity: 0.5 },
  title: { flex: 1, fontSize: 17, fontWeight: '600', textAlign: 'center', color: T.label },
});
