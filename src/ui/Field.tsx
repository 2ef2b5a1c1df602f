import {
  type ComponentRef,
  createContext,
  type ReactNode,
  type Ref,
  useContext,
  useEffect,
  useImperativeHandle,
  useRef,
} from 'react';
import {
  type StyleProp,
  StyleSheet,
  Text,
  TextInput,
  type TextInputProps,
  type TextStyle,
  View,
} from 'react-native';

import { F, ink, R, T } from '@/theme/tokens';

import { SwitchLine } from './Switch';

/** A titled control of a form. */
export const Field = ({ title, children }: { title: string; children: ReactNode }) => (
  <View>
    <Text style={styles.title}>{title}</Text>
    {children}
  </View>
);

/** Fields are white on a page. In a sheet, which is white itself, they take the page's colour. */
export const InSheet = createContext(false);

const FOCUS_AFTER_MS = 120;

const NUMBER_PADS = ['number-pad', 'decimal-pad', 'numeric', 'phone-pad'];

/** An Arabic keyboard writes digits and a decimal comma of its own, which no number is read from. */
const latinNumber = (typed: string) =>
  typed
    .replace(/[\u0660-\u0669\u06f0-\u06f9]/g, (digit) => String(digit.charCodeAt(0) % 16))
    .replace(/\u066b/g, ',');

type InputElement = ComponentRef<typeof TextInput>;
type InputProps = TextInputProps & { ref?: Ref<InputElement> };

/** In a sheet `autoFocus` waits until the sheet has the focus: before that, Android shows no keyboard. */
export function Input({ ref, autoFocus = false, onChangeText, ...props }: InputProps) {
  const input = useRef<InputElement>(null);
  useImperativeHandle(ref, () => input.current!, []);
  const waits = useContext(InSheet) && autoFocus;
  useEffect(() => {
    if (!waits) return;
    const focusing = setTimeout(() => input.current?.focus(), FOCUS_AFTER_MS);
    return () => clearTimeout(focusing);
  }, [waits]);
  const isNumber = NUMBER_PADS.includes(props.keyboardType ?? 'default');
  return (
    <TextInput
      ref={input}
      autoFocus={autoFocus && !waits}
      onChangeText={(typed) => onChangeText?.(isNumber ? latinNumber(typed) : typed)}
      {...props}
    />
  );
}

type TextFieldProps = Pick<
  TextInputProps,
  | 'value'
  | 'onChangeText'
  | 'placeholder'
  | 'multiline'
  | 'numberOfLines'
  | 'autoCapitalize'
  | 'autoFocus'
  | 'keyboardType'
  | 'style'
> & {
  title: string;
  /** What is wrong with what is typed. */
  problem?: string | false;
};

export const TextField = ({ title, problem, style, ...input }: TextFieldProps) => (
  <Field title={title}>
    <Input
      {...input}
      accessibilityLabel={title}
      placeholderTextColor={T.placeholder}
      style={[
        F.textInput,
        styles.input,
        input.multiline && styles.tall,
        problem && F.textInputError,
        useContext(InSheet) && styles.inSheet,
        style,
      ]}
    />
    {problem && <Text style={[F.errorHint, styles.problem]}>{problem}</Text>}
  </Field>
);

/** Under a field: what is odd about a value that may be saved all the same. */
export const FieldNote = ({ text, style }: { text: string; style?: StyleProp<TextStyle> }) => (
  <Text accessibilityLiveRegion="polite" style={[styles.note, style]}>
    {text}
  </Text>
);

type ToggleProps = { label: string; value: boolean; onChange: (on: boolean) => void };

export const Toggle = ({ label, value, onChange }: ToggleProps) => (
  <SwitchLine
    label={label}
    value={value}
    onChange={onChange}
    style={[styles.toggle, useContext(InSheet) && styles.inSheet]}
  >
    <Text style={styles.label}>{label}</Text>
  </SwitchLine>
);

const styles = StyleSheet.create({
  title: { ...F.sectionTitle, paddingHorizontal: 0, paddingTop: 20, paddingBottom: 8 },
  input: { marginHorizontal: 0, minHeight: 50 },
  problem: { paddingHorizontal: 0 },
  note: { marginTop: 6, fontSize: 13, lineHeight: 18, color: ink(T.orange) },
  inSheet: { backgroundColor: T.bg },
  tall: { minHeight: 96, textAlignVertical: 'top' },
  toggle: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 52,
    marginTop: 12,
    paddingHorizontal: 14,
    borderRadius: R.cell,
    backgroundColor: T.card,
  },
  label: { flex: 1, fontSize: 16, color: T.label },
});
