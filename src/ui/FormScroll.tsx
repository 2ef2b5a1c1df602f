import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

import { S, T } from '@/theme/tokens';

import { AboveKeyboard } from './AboveKeyboard';

type Props = {
  children: ReactNode;
  /** The main action and what there is to say about it: always in sight, also above the keyboard. */
  footer?: ReactNode;
  /** Takes no press, such as while it is being saved. */
  inert?: boolean;
};

/** The body of a form under its header. */
export const FormScroll = ({ children, footer, inert = false }: Props) => (
  <AboveKeyboard>
    <ScrollView
      keyboardShouldPersistTaps="handled"
      keyboardDismissMode="on-drag"
      style={styles.page}
      contentContainerStyle={styles.content}
    >
      <View pointerEvents={inert ? 'none' : 'auto'}>{children}</View>
    </ScrollView>
    {footer && <FormFooter>{footer}</FormFooter>}
  </AboveKeyboard>
);

/** Holds the main action of a screen where the thumb reaches it. */
export const FormFooter = ({ children }: { children: ReactNode }) => (
  <View style={styles.footer}>{children}</View>
);

const styles = StyleSheet.create({
  page: { flex: 1 },
  content: { paddingHorizontal: 16, paddingBottom: 24 },
  footer: {
    gap: 8,
    paddingHorizontal: 16,
    paddingVertical: 10,
    borderTopWidth: S.separator,
    borderTopColor: T.separator,
    backgroundColor: T.bg,
  },
});
