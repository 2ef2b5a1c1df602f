import {
  type ComponentRef,
  createContext,
  type ReactNode,
  type RefObject,
  useCallback,
  useRef,
} from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

import { S, T } from '@/theme/tokens';

import { AboveKeyboard, DISMISS } from './AboveKeyboard';

type Props = {
  children: ReactNode;
  /** The main action and what there is to say about it: always in sight, also above the keyboard. */
  footer?: ReactNode;
  /** Takes no press, such as while it is being saved. */
  inert?: boolean;
};

type Part = RefObject<ComponentRef<typeof View> | null>;

/** Brings what a field has opened below itself into sight, above the footer and the keyboard. */
export const Reveal = createContext<(part: Part) => void>(() => {});

/** The body of a form under its header. */
export function FormScroll({ children, footer, inert = false }: Props) {
  const scroll = useRef<ComponentRef<typeof ScrollView>>(null);
  const form = useRef<ComponentRef<typeof View>>(null);
  const place = useRef({ offset: 0, height: 0 });
  const opened = useRef<Part>(null);
  const reveal = useCallback((part: Part) => {
    opened.current = part;
    if (!form.current) return;
    part.current?.measureLayout(form.current, (_left, top, _width, height) => {
      const { offset, height: seen } = place.current;
      const y = Math.min(top + height + ROOM - seen, top - FIELD);
      if (y > offset) scroll.current?.scrollTo({ y });
    });
  }, []);
  return (
    <AboveKeyboard>
      <ScrollView
        ref={scroll}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode={DISMISS}
        scrollEventThrottle={16}
        onScroll={({ nativeEvent }) => {
          place.current.offset = nativeEvent.contentOffset.y;
        }}
        onLayout={({ nativeEvent }) => {
          place.current.height = nativeEvent.layout.height;
          // The keyboard comes after the field has the focus.
          if (opened.current) reveal(opened.current);
        }}
        style={styles.page}
        contentContainerStyle={styles.content}
      >
        <View ref={form} pointerEvents={inert ? 'none' : 'auto'}>
          <Reveal value={reveal}>{children}</Reveal>
        </View>
      </ScrollView>
      {footer && <FormFooter>{footer}</FormFooter>}
    </AboveKeyboard>
  );
}

/** Below what was brought into sight. */
const ROOM = 12;
/** The height of a field with its title. It stays in sight above its list: somebody types there. */
const FIELD = 80;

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
