/*
 * Lays out a form field that can open a list of proposals under its box. The caller supplies the
 * input as `children` and the rows as `list`, and keeps all state itself, so the frame only
 * reflects what it is given. When a list is laid out, the frame passes a ref to it to the function
 * from the `Reveal` context. `ProposalRow` and `inputStyle` are the matching parts for that list
 * and that input.
 */
import { type ComponentRef, type ReactNode, useContext, useRef } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { ink, R, S, T } from '@/theme/tokens';

import { Reveal } from './FormScroll';
import { Icon, type IconName } from './Icon';
import { IconTile } from './IconTile';

type Props = {
  label: string;
  icon?: IconName;
  /**
   * A hex colour of six digits: the border and background of a filled field append their own alpha
   * to it.
   */
  color: string;
  /** The field holds something and takes its colour. */
  filled: boolean;
  /** What stands in the field, behind its icon. */
  children: ReactNode;
  above?: ReactNode;
  /**
   * Pass null or leave it out when there is nothing to propose. An empty array counts as truthy,
   * so it would still mount the list's box and call `reveal`.
   */
  list?: ReactNode;
};

/** The label, box and list of a field that proposes values. */
export function ProposalFrame({ label, icon, color, filled, children, above, list }: Props) {
  const reveal = useContext(Reveal);
  const opened = useRef<ComponentRef<typeof View>>(null);
  return (
    <View style={styles.frame}>
      <Text style={[styles.label, filled && { color: ink(color) }]}>{label}</Text>
      {above}
      <View
        style={[
          styles.field,
          filled && { borderColor: `${color}40`, backgroundColor: `${color}06` },
        ]}
      >
        {icon && <IconTile icon={icon} color={color} size={30} />}
        {children}
      </View>
      {list && (
        <View ref={opened} onLayout={() => reveal(opened)} style={styles.list}>
          {list}
        </View>
      )}
    </View>
  );
}

type RowProps = {
  icon: IconName;
  color: string;
  text: string;
  faint?: boolean;
  /**
   * Each row draws its separator on its upper edge, so the first one has to leave it out.
   */
  first: boolean;
  onPress: () => void;
};

export const ProposalRow = ({ icon, color, text, faint = false, first, onPress }: RowProps) => (
  <Pressable
    accessibilityRole="button"
    onPress={onPress}
    style={({ pressed }) => [styles.row, !first && styles.parted, pressed && styles.pressed]}
  >
    <Icon name={icon} size={18} color={color} />
    <Text style={[styles.rowText, faint && styles.faint]}>{text}</Text>
  </Pressable>
);

/**
 * For the input inside the box: `flex` takes the room beside the icon tile, and `minWidth: 0` lets
 * it shrink below the width of its content instead of pushing out of the row.
 */
export const inputStyle = {
  flex: 1,
  minWidth: 0,
  paddingVertical: 11,
  fontSize: 16,
  color: T.label,
} as const;

const styles = StyleSheet.create({
  frame: { gap: 6 },
  label: { fontSize: 13, fontWeight: '600', color: ink(T.placeholder) },
  field: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 48,
    paddingHorizontal: 12,
    borderWidth: 1.5,
    borderColor: T.separator,
    borderRadius: R.cell,
    backgroundColor: T.card,
  },
  list: { borderRadius: R.cell, overflow: 'hidden', backgroundColor: T.card },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 44,
    paddingHorizontal: 14,
    paddingVertical: 10,
  },
  parted: { borderTopWidth: S.separator, borderTopColor: T.separator },
  pressed: { backgroundColor: T.bg },
  rowText: { flex: 1, fontSize: 15, color: T.label },
  faint: { color: ink(T.placeholder) },
});
