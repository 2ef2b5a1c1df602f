import { useIsFocused } from 'expo-router';
import { createContext, type ReactNode, useContext, useLayoutEffect } from 'react';
import { create } from 'zustand';

import { useBioLockStore } from '@/session/appLock';
import { useAuth } from '@/session/useAuth';

/**
 * What may lie over the screens, the most pressing first. A required update and the lock cover
 * everything by themselves (`useBioLockStore`). Two of one place show together: the contract
 * to sign may lie over the reminder of invoices.
 */
const PLACES = { advice: 0, password: 1, opened: 2, announcement: 3, contract: 4, invoices: 4 };
type Layer = keyof typeof PLACES;

const useWanted = create<{ layers: readonly { layer: Layer }[] }>(() => ({ layers: [] }));

/** The sheets in a layer that came up by itself are its own. */
const InLayer = createContext(false);

type Screen = { children: ReactNode };

const ScreenInFront = createContext(true);
const LayersOfScreen = ({ children }: Screen) => (
  <ScreenInFront value={useIsFocused()}>{children}</ScreenInFront>
);

/**
 * For each navigator: what lies over a screen waits with it while another is in front. A tapped notification
 * or the link of a password mail opens one at any time.
 */
export const screenLayout = ({ children }: Screen) => <LayersOfScreen>{children}</LayersOfScreen>;

/** Whether this layer shows now: it waits while a more pressing one wants to. */
function useLayer(layer: Layer, due: boolean) {
  const wanted = useContext(ScreenInFront) && due;
  useLayoutEffect(() => {
    if (!wanted) return;
    const mine = { layer };
    useWanted.setState(({ layers }) => ({ layers: [...layers, mine] }));
    return () =>
      useWanted.setState(({ layers }) => ({ layers: layers.filter((one) => one !== mine) }));
  }, [layer, wanted]);
  const waits = useWanted(({ layers }) =>
    layers.some((other) => PLACES[other.layer] < PLACES[layer]),
  );
  // Known before the form that asks for a password of one's own can show.
  const form = useAuth(({ profile }) => profile?.must_change_password === true);
  const comesUp = PLACES[layer] > PLACES.opened;
  const locked = useBioLockStore((state) => state.locked);
  return wanted && !waits && !locked && !(comesUp && form);
}

/** The same for what a person opens: a sheet, a picture, the search. */
export function useOpened(visible: boolean) {
  const isPart = useContext(InLayer);
  const locked = useBioLockStore((state) => state.locked);
  const shown = useLayer('opened', visible && !isPart);
  return isPart ? visible && !locked : shown;
}

type Props = {
  layer: Exclude<Layer, 'opened'>;
  due: boolean;
  children: (visible: boolean) => ReactNode;
};

/** Holds what comes up by itself until nothing more pressing is in front. */
export const ByItself = ({ layer, due, children }: Props) => (
  <InLayer value>{children(useLayer(layer, due))}</InLayer>
);
