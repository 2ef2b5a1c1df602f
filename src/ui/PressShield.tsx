import { StyleSheet, View } from 'react-native';
import { create } from 'zustand';

/** How long after a tap another one still belongs to it. */
const SECOND_TAP_MS = 300;

const useShield = create(() => ({ up: false }));
let lowering: ReturnType<typeof setTimeout> | undefined;

/**
 * For a press that brings something else under the finger: the second tap of a double press, meant
 * for what has just gone, would hit it.
 */
export function skipSecondTap() {
  clearTimeout(lowering);
  useShield.setState({ up: true });
  lowering = setTimeout(() => useShield.setState({ up: false }), SECOND_TAP_MS);
}

/** Lies over what takes presses. */
export const PressShield = () =>
  // Android would leave out an invisible view.
  useShield(({ up }) => up) && <View collapsable={false} style={StyleSheet.absoluteFill} />;
