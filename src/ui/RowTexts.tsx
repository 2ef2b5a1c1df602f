import { StyleSheet, Text, View } from 'react-native';

import { ink, T } from '@/theme/tokens';

type Props = {
  title: string;
  /** Below it; without one the title stands alone. */
  detail?: string | number | false | null;
  /** Of the title, in points. */
  size?: number;
  /** Cuts a long title in its middle instead of breaking it: names of families differ at their end. */
  oneLine?: boolean;
  /** Of both. */
  color?: string;
};

/** What a row is about: it fills the room between a picture and the end of the row. */
export const RowTexts = ({ title, detail, size = 16, oneLine = false, color }: Props) => (
  <View style={styles.texts}>
    <Text
      ellipsizeMode="middle"
      numberOfLines={oneLine ? 1 : undefined}
      style={[
        styles.title,
        { fontSize: size },
        size > 17 && styles.large,
        color && { color: ink(color) },
      ]}
    >
      {title}
    </Text>
    {!!detail && (
      <Text style={[styles.detail, size > 16 && styles.larger, color && { color: ink(color) }]}>
        {detail}
      </Text>
    )}
  </View>
);

const styles = StyleSheet.create({
  texts: { flex: 1, gap: 2 },
  title: { fontWeight: '600', color: T.label },
  large: { fontWeight: '700' },
  detail: { fontSize: 13, lineHeight: 18, color: ink(T.placeholder) },
  larger: { fontSize: 14, lineHeight: 20 },
});
