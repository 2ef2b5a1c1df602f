import { Dimensions, StyleSheet, View } from 'react-native';
import { create } from 'zustand';

import { type Area, coverArea, refusePresses } from '@/device/presses';

import { useLayersShown } from './front';

/** How long after a tap another one still belongs to it. */
const SECOND_TAP_MS = 300;
/** By then whoever tapped again, because nothing seemed to happen, has seen what came up. */
const LOOK_MS = 1000;
/** By then whoever waited for the answer has seen that the rows of a list have moved. */
const MOVED_MS = 450;
/** By then the second tap of a slow double press has come. */
const SLOW_TAP_MS = 850;
/** What a finger hits when it means the same place again. */
const FINGERTIP = 60;
/** How far down a header reaches, with the phone's bar above it. */
const HEADER = 100;

type Place = { pageX: number; pageY: number };
type Press = { place: Place | null; time: number };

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

/**
 * Where the screen was touched last, and when, by a clock that nobody sets. A press by a screen reader
 * touches nothing, and changes nothing here.
 */
export const usePress = create<Press>(() => ({ place: null, time: 0 }));
const lastPlace = () => usePress.getState().place;

/** When the last layer came up, by the same clock; 0 once one has gone since. */
let cameUp = 0;
useLayersShown.subscribe(({ layers }, { layers: before }) => {
  cameUp = layers.length > before.length ? performance.now() : 0;
});

let shielded: Area | null = null;
let shieldTime = 0;
/** No press there starts the time anew. */
let fixed = false;
let lifting: ReturnType<typeof setTimeout> | undefined;

const liesIn = ({ pageX, pageY }: Place, { left, top, width, height }: Area) =>
  pageX > left && pageX < left + width && pageY > top && pageY < top + height;

function shield(area: Area | null, time = 0, isFixed = false) {
  // Whoever has pressed elsewhere since has looked.
  if (area && !liesIn(lastPlace()!, area)) return;
  clearTimeout(lifting);
  shielded = area;
  shieldTime = time;
  fixed = isFixed;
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

/**
 * For a list that was read again and has lost the row that was pressed: the others move up, under a finger that
 * is already on its way. The header stays free.
 */
export function shieldList({ place, time }: Press) {
  // What has come up over the list since has a shield of its own.
  if (!place || cameUp > time) return;
  const { width, height } = Dimensions.get('window');
  // A page may begin higher than a header ends.
  const top = Math.min(HEADER, place.pageY - FINGERTIP / 2);
  const wait = Math.max(MOVED_MS, time + SLOW_TAP_MS - performance.now());
  shield({ left: 0, top, width, height }, wait, true);
}

const isShielded = (place: Place) => shielded !== null && liesIn(place, shielded);

/** For the root. The thumb that has opened a list may scroll it from there. */
export const rootPresses = refusePresses(isShielded, () => {
  // Once: whoever answers one request after the other at a steady pace would press in vain for good.
  if (!fixed) shield(shielded, shieldTime, true);
});

/** The root tells each press, also those in a layer. */
export function notePress({ pageX, pageY }: Place) {
  const place = { pageX, pageY };
  // Whoever presses elsewhere has looked: a sheet that was closed again may be opened again.
  if (!isShielded(place)) shield(null);
  usePress.setState({ place, time: performance.now() });
}

/** Lies over what takes presses. */
export const PressShield = () =>
  // Android would leave out an invisible view.
  useShield(({ up }) => up) && <View collapsable={false} style={StyleSheet.absoluteFill} />;
