import { type ReactNode } from 'react';
import { I18nManager } from 'react-native';

/** The direction that the phone's language gives the app; the app sets none of its own. */
export const isRTL = I18nManager.isRTL;

/** Aligns a text with the side where the lines of the app's language end. */
export const LINE_END = 'right';

/** Stands round the whole app. */
export const LayoutDirection = ({ children }: { children: ReactNode }) => children;

/** Stands round pages that are leafed through sideways. */
export const PagesDirection = LayoutDirection;
