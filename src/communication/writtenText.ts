const FIRST_LETTER = /[a-z\u00c0-\u024f\u0590-\u08ff\ufb1d-\ufefc]/i;

/** Whether a text begins in Arabic; one without letters reads like the app. */
export function readsFromRight(text: string, otherwise: boolean) {
  const letter = FIRST_LETTER.exec(text)?.[0];
  return letter === undefined ? otherwise : letter >= '\u0590';
}

// The full stop or bracket after an address is not part of it.
const LINK = /((?:https?:\/\/|www\.)[^\s<>]*[^\s<>.,;:!?'"»”’)\]،؛؟…])/i;

/** A line in pieces, of which some lead to an address. */
export const linksIn = (line: string): { text: string; link?: string }[] =>
  line
    .split(LINK)
    .map((text, index) =>
      index % 2 === 0 ? { text } : { text, link: /^www\./i.test(text) ? `https://${text}` : text },
    )
    .filter(({ text }) => text !== '');
