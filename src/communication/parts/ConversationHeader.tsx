/*
 * Draws the bar above a conversation, with a back button followed by whatever the caller passes as
 * children. It pads itself by the safe area, so the screen around it must not add the top inset
 * again.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { S, T } from '@/theme/tokens';
import { IconButton, useGoBack } from '@/ui';

type Props = { color?: string; children: ReactNode };

/** The top bar of a conversation: the way back, and who takes part. */
export function ConversationHeader({ color = T.blue, children }: Props) {
  const { t } = useTranslation();
  const { top } = useSafeAreaInsets();
  // A top inset of 47 gives a padding of 51; with no inset 4 remain. useGoBack is a hook although
  // it is called inside the JSX, so the button must not be made conditional with the call still in
  // it.
  return (
    <View style={[styles.bar, { paddingTop: top + 4 }]}>
      <IconButton
        icon="chevron-back"
        label={t('common.back')}
        color={color}
        onPress={useGoBack()}
        style={styles.back}
      />
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 4,
    paddingBottom: 6,
    backgroundColor: T.bg,
    borderBottomWidth: S.separator,
    borderBottomColor: T.separator,
  },
  back: { width: 44, height: 48 },
});
