import { Pressable, StyleSheet, useWindowDimensions, View } from 'react-native';
import { create } from 'zustand';

import { isRTL } from '@/device/direction';

/** How long after a tap another one still belongs to it. */
const SECOND_TAP_MS = 300;
/** By then whoever tapped again, because nothing seemed to happen, has seen what came up. */
const LOOK_MS = 1000;
/** What a finger hits when it means the same place again. */
const FINGERTIP = 60;

type Place = { pageX: number; pageY: number };

const useShield = create(() => ({ up: false, finger: null as Place | null }));
let lowering: ReturnType<typeof setTimeout> | undefined;
let lifting: ReturnType<typeof setTimeout> | undefined;

/**
 * For a press that brings something else under the finger: the second tap of a double press, meant
 * for what has just gone, would hit it.
 */
export function skipSecondTap() {
  clearTimeout(lowering);
  useShield.setState({ up: true });
  lowering = setTimeout(() => useShield.setState({ up: false }), SECOND_TAP_MS);
}

/** The newest press. A screen reader's has no place. */
export const usePress = create(() => ({ place: null as Place | null }));
const lastPlace = () => usePress.getState().place;

/** The root tells each press, also those in a layer. */
export const notePress = ({ pageX, pageY }: Place) =>
  usePress.setState({ place: { pageX, pageY } });

/**
 * For what comes up later than a double press, or must not be answered unread: where the finger last
 * pressed nothing takes a press, until none has come for a second. The rest of the screen stays free.
 */
export function shieldFinger(finger = lastPlace()) {
  clearTimeout(lifting);
  useShield.setState({ finger });
  lifting = setTimeout(() => useShield.setState({ finger: null }), LOOK_MS);
}

/** Where the newest action was asked for. */
let lastAction: Place | null = null;

export function noteAction() {
  lastAction = lastPlace();
}

/** For a list that was read again: another row may lie where that button was. */
export const shieldAction = () => shieldFinger(lastAction);

/** Lies over what takes presses. */
export function PressShield() {
  const up = useShield((shield) => shield.up);
  const finger = useShield((shield) => shield.finger);
  const { width } = useWindowDimensions();
  return (
    <>
      {finger && (
        <Pressable
          accessible={false}
          tabIndex={-1}
          // A drag is no tap: the next one scrolls.
          pressRetentionOffset={0}
          onPress={() => shieldFinger()}
          style={[
            styles.fingertip,
            {
              top: finger.pageY - FINGERTIP / 2,
              start: (isRTL ? width - finger.pageX : finger.pageX) - FINGERTIP / 2,
            },
          ]}
        />
      )}
      {/* Android would leave out an invisible view. */}
      {up && <View collapsable={false} style={StyleSheet.absoluteFill} />}
    </>
  );
}

const styles = StyleSheet.create({
  fingertip: { position: 'absolute', width: FINGERTIP, height: FINGERTIP },
});
