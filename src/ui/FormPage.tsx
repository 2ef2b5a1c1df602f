/*
 * Centres a heading and a form in a scroll view and moves the form to the top edge while the
 * keyboard is open. The form's layout keeps its position in a ref, and both that layout and the
 * scroll view's own call `makeRoom`, so whichever is reported last scrolls with current numbers.
 */
import { type ComponentRef, type ReactNode, useRef } from 'react';
import { Keyboard, ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { AboveKeyboard } from './AboveKeyboard';

type Props = { heading: ReactNode; children: ReactNode };

/** A short form in the middle of the screen. The keyboard may push out its heading, not the form. */
export function FormPage({ heading, children }: Props) {
  const insets = useSafeAreaInsets();
  const scroll = useRef<ComponentRef<typeof ScrollView>>(null);
  const top = useRef(0);

  const makeRoom = () => {
    // A form at 300 under an inset of 47 scrolls to 245, which leaves it 8 points below the inset.
    if (Keyboard.isVisible()) scroll.current?.scrollTo({ y: top.current - insets.top - 8 });
  };

  return (
    <AboveKeyboard>
      <ScrollView
        ref={scroll}
        onLayout={makeRoom}
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        contentContainerStyle={[
          styles.content,
          { paddingTop: insets.top + 24, paddingBottom: insets.bottom + 24 },
        ]}
      >
        {heading}
        <View
          style={styles.form}
          onLayout={({ nativeEvent }) => {
            // Stored first, because `makeRoom` reads it.
            top.current = nativeEvent.layout.y;
            makeRoom();
          }}
        >
          {children}
        </View>
      </ScrollView>
    </AboveKeyboard>
  );
}

const styles = StyleSheet.create({
  content: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 32,
  },
  form: { width: '100%', maxWidth: 420 },
});
