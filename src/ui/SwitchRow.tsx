import { StyleSheet, Text, View } from 'react-native';

import { ink, S, T } from '@/theme/tokens';

import { SwitchLine } from './Switch';

type Props = {
  title: string;
  hint?: string;
  on: boolean;
  onChange: (on: boolean) => void;
  last?: boolean;
  /** When on; green by default. */
  color?: string;
  /** Without a margin at its sides, which a sheet has itself. */
  flush?: boolean;
};

/** A row that is switched on and off wherever it is pressed. */
export const SwitchRow = ({
  title,
  hint,
  on,
  onChange,
  last = false,
  color,
  flush = false,
}: Props) => (
  <SwitchLine
    label={title}
    hint={hint}
    value={on}
    onChange={onChange}
    color={color}
    style={[styles.row, !last && styles.separated, flush && styles.flush]}
  >
    <View style={styles.texts}>
      <Text style={styles.title}>{title}</Text>
      {!!hint && <Text style={styles.hint}>{hint}</Text>}
    </View>
  </SwitchLine>
);

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 54,
    paddingHorizontal: 16,
    paddingVertical: 8,
  },
  separated: { borderBottomWidth: S.separator, borderBottomColor: T.separator },
  flush: { paddingHorizontal: 0 },
  texts: { flex: 1, gap: 1 },
  title: { fontSize: 17, color: T.label },
  hint: { fontSize: 13, lineHeight: 18, color: ink(T.placeholder) },
});
