import { type ReactNode, useLayoutEffect } from 'react';
import { I18nManager, View } from 'react-native';

const page = document.documentElement;

// A browser leaves the direction to the page: unless the page names one, the language decides, as on
// a phone.
if (!page.dir) page.dir = /^(ar|fa|he|ur)\b/.test(navigator.language) ? 'rtl' : 'ltr';

/** The direction that the browser's language gives the app; the app sets none of its own. */
export const isRTL = page.dir === 'rtl';

/** Aligns a text with the side where the lines of the app's language end. */
export const LINE_END = isRTL ? 'left' : 'right';

// The navigation asks the manager, whose browser version always answers "left to right".
I18nManager.isRTL = isRTL;
I18nManager.getConstants = () => ({ isRTL, doLeftAndRightSwapInRTL: true });

/** A phone aligns a text with the layout, whatever its script; a browser would go by the script. */
function alignTextsWithLayout() {
  const { sheet } = document.getElementById('react-native-stylesheet') as HTMLStyleElement;
  for (const rule of sheet?.cssRules ?? []) {
    if (!(rule instanceof CSSStyleRule) || !rule.selectorText.startsWith('.css-')) continue;
    if (rule.style.textAlign === 'start') rule.style.textAlign = '-webkit-match-parent';
  }
}

// Nor does a phone centre what can be pressed, or draw a frame round the field that has the focus.
const likeAPhone = document.createElement('style');
likeAPhone.textContent = `
  button { text-align: inherit }
  input, textarea { text-align: -webkit-match-parent; outline: none }
`;
document.head.append(likeAPhone);

/** Stands round the whole app: styles with a start and an end follow this view's direction. */
export function LayoutDirection({ children }: { children: ReactNode }) {
  useLayoutEffect(alignTextsWithLayout, []);
  return (
    <View {...{ dir: page.dir }} style={{ flex: 1 }}>
      {children}
    </View>
  );
}

/** Stands round pages that are leafed through sideways: a browser's list counts them from the left. */
export const PagesDirection = ({ children }: { children: ReactNode }) => (
  <View {...{ dir: 'ltr' }}>{children}</View>
);
