import { StyleSheet } from 'react-native';

/** A tint is a colour followed by two alpha digits: `${T.blue}15`. */
export const T = {
  bg: '#F2F2F7',
  card: '#FFFFFF',
  label: '#1C1C1E',
  secondary: '#3C3C43',
  placeholder: '#8E8E93',
  separator: 'rgba(60,60,67,0.08)',
  blue: '#007AFF',
  green: '#34C759',
  orange: '#FF9500',
  red: '#FF3B30',
  purple: '#AF52DE',
  pink: '#FF2D55',
  yellow: '#FFCC00',
  teal: '#5AC8FA',
  indigo: '#5856D6',
  mint: '#00C7BE',
  g6: '#F2F2F7',
  g5: '#E5E5EA',
  g4: '#D1D1D6',
  g3: '#C7C7CC',
  g: '#8E8E93',
} as const;

/**
 * The darker sisters of the colours, for texts: at least 4.5:1 on cards, on the page and on the own tint,
 * so that they can be read in the sun.
 */
const INKS: Record<string, string> = {
  [T.blue]: '#0063D0',
  [T.green]: '#207936',
  [T.orange]: '#9A5A00',
  [T.red]: '#C32D25',
  [T.purple]: '#9244B9',
  [T.pink]: '#C42341',
  [T.yellow]: '#836900',
  [T.teal]: '#33728E',
  [T.indigo]: '#5755D4',
  [T.mint]: '#007671',
  [T.placeholder]: '#626266',
};

/** The colour in which to write, where surfaces and icons have this one. */
export const ink = <Color extends string | undefined>(color: Color) =>
  (color && INKS[color]) ?? color;

export const R = { cell: 12, card: 16, icon: 7, iconLg: 10, segCtrl: 9, segItem: 7 } as const;

export const S = { separator: 0.5 } as const;

/** The gradient round a child's picture while there are videos to watch. */
export const MOMENT_RING_COLORS = [T.orange, T.pink, T.purple] as const;

/** Tell the children of a list apart who have no colour of their own. */
export const CHILD_COLORS = [
  T.blue,
  T.green,
  T.orange,
  T.purple,
  T.pink,
  T.teal,
  T.indigo,
  T.red,
] as const;

export const F = StyleSheet.create({
  sectionTitle: {
    fontSize: 13,
    fontWeight: '600',
    color: ink(T.placeholder),
    textTransform: 'uppercase',
    letterSpacing: 0.5,
    paddingHorizontal: 16,
    paddingTop: 24,
    paddingBottom: 10,
  },
  fieldLabel: {
    fontSize: 13,
    fontWeight: '600',
    color: ink(T.placeholder),
    textTransform: 'uppercase',
    letterSpacing: 0.3,
    paddingHorizontal: 16,
    paddingTop: 14,
    paddingBottom: 6,
  },
  textInput: {
    backgroundColor: T.card,
    borderRadius: R.cell,
    marginHorizontal: 16,
    paddingHorizontal: 14,
    paddingVertical: 12,
    fontSize: 16,
    color: T.label,
  },
  textInputError: { borderWidth: 1, borderColor: `${T.red}4D` },
  errorHint: { fontSize: 12, color: ink(T.red), paddingHorizontal: 16, paddingTop: 4 },
  footer: {
    paddingHorizontal: 16,
    paddingVertical: 12,
    backgroundColor: T.bg,
    borderTopWidth: S.separator,
    borderTopColor: T.separator,
  },
  submitBtn: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    borderRadius: R.cell,
    paddingVertical: 16,
  },
  submitText: { fontSize: 17, fontWeight: '600', color: T.card },
});
