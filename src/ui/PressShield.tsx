import { StyleSheet, View } from 'react-native';
import { create } from 'zustand';

import { type Area, coverArea, refusePresses } from '@/device/presses';

/** How long after a tap another one still belongs to it. */
const SECOND_TAP_MS = 300;
/** By then whoever tapped again, because nothing seemed to happen, has seen what came up. */
const LOOK_MS = 1000;
/** What a finger hits when it means the same place again. */
const FINGERTIP = 60;

type Place = { pageX: number; pageY: number };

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

/** For the button that takes something out of a list: the next one's may lie there then. */
export const takingOut = (remove: () => void) => () => {
  skipSecondTap();
  remove();
};

/** For a list whose answered rows leave it: the others move up, under a finger that is already on its way. */
export const movingUp = (reload: () => Promise<void>) => async () => {
  await reload();
  skipSecondTap();
};

/** Where the screen was touched last. A press by a screen reader touches nothing, and changes nothing here. */
export const usePress = create(() => ({ place: null as Place | null }));
const lastPlace = () => usePress.getState().place;

let shielded: Area | null = null;
let shieldTime = LOOK_MS;
/** A press there has started the time anew. */
let pressed = false;
let lifting: ReturnType<typeof setTimeout> | undefined;

const liesIn = ({ pageX, pageY }: Place, { left, top, width, height }: Area) =>
  pageX > left && pageX < left + width && pageY > top && pageY < top + height;

function shield(area: Area | null, time = shieldTime) {
  // Whoever has pressed elsewhere since has looked.
  if (area && !liesIn(lastPlace()!, area)) return;
  clearTimeout(lifting);
  shielded = area;
  shieldTime = time;
  pressed = false;
  coverArea(area);
  if (area) lifting = setTimeout(() => shield(null), time);
}

/**
 * For what comes up later than a double press, or must not be answered unread: where the finger last
 * pressed nothing takes a press for a second, which the first press there starts anew. The rest of the
 * screen stays free.
 * `below`: how far down from there the next button was, if that is covered too.
 * `time`: less than a second, for what is there at once and so is seen sooner.
 */
export const shieldFinger = (finger = lastPlace(), below = 0, time = LOOK_MS) =>
  shield(
    finger && {
      left: finger.pageX - FINGERTIP / 2,
      top: finger.pageY - FINGERTIP / 2,
      width: FINGERTIP,
      height: FINGERTIP + below,
    },
    time,
  );

const isShielded = (place: Place) => shielded !== null && liesIn(place, shielded);

/** For the root. The thumb that has opened a list may scroll it from there. */
export const rootPresses = refusePresses(isShielded, () => {
  // Once: whoever answers one request after the other at a steady pace would press in vain for good.
  if (pressed) return;
  shield(shielded);
  pressed = true;
});

/** The root tells each press, also those in a layer. */
export function notePress({ pageX, pageY }: Place) {
  const place = { pageX, pageY };
  // Whoever presses elsewhere has looked: a sheet that was closed again may be opened again.
  if (!isShielded(place)) shield(null);
  usePress.setState({ place });
}

/** Where the newest action was asked for. */
let lastAction: Place | null = null;

export function noteAction() {
  lastAction = lastPlace();
}

/** For a list that was read again: another row may lie where that button was. */
export const shieldAction = () => shieldFinger(lastAction);

/** Lies over what takes presses. */
export const PressShield = () =>
  // Android would leave out an invisible view.
  useShield(({ up }) => up) && <View collapsable={false} style={StyleSheet.absoluteFill} />;
