import {
  type ComponentRef,
  createContext,
  type ReactNode,
  useContext,
  useRef,
  useState,
} from 'react';
import { KeyboardAvoidingView, Platform, StyleSheet, View } from 'react-native';

/** Dragging a page closes the keyboard. A browser takes every scrolling for a drag, also one by the app. */
export const DISMISS = Platform.OS === 'web' ? 'none' : 'on-drag';

/** Only the outermost makes room. */
const Inside = createContext(false);

/**
 * Fills its place and keeps its content above the keyboard, wherever it stands: by itself
 * `KeyboardAvoidingView` takes its parent's top for the screen's.
 */
export function AboveKeyboard({ children }: { children: ReactNode }) {
  const place = useRef<ComponentRef<typeof View>>(null);
  const [top, setTop] = useState(0);
  if (useContext(Inside)) return children;
  return (
    <View
      ref={place}
      onLayout={() => place.current?.measureInWindow((_x, y) => setTop(y))}
      style={styles.place}
    >
      <KeyboardAvoidingView behavior="padding" keyboardVerticalOffset={top} style={styles.place}>
        <Inside value>{children}</Inside>
      </KeyboardAvoidingView>
    </View>
  );
}

const styles = StyleSheet.create({ place: { flex: 1 } });
