import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { Field } from '@/ui';

/** The titled controls of a step that belong together. */
export const Section = ({ title, children }: { title: string; children: ReactNode }) => (
  <Field title={title}>
    <View style={styles.controls}>{children}</View>
  </Field>
);

const styles = StyleSheet.create({ controls: { gap: 14 } });
