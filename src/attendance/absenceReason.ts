import type { TFunction } from 'i18next';

export const REASONS = ['rMaladie', 'rRdv', 'rConge', 'rFamilial', 'rAutre'] as const;
type Reason = (typeof REASONS)[number];

/** What is chosen, and what is written beside "rAutre". */
type ReasonChoice = { reason: Reason | null; text: string };

/** A stored reason is a text: one saved in the other language comes back as free text. */
export function choiceOf(stored: string | null, t: TFunction): ReasonChoice {
  if (!stored) return { reason: null, text: '' };
  const reason = REASONS.find((one) => t(`presence.${one}`) === stored);
  return reason ? { reason, text: '' } : { reason: 'rAutre', text: stored };
}

/** The text to store; empty when there is none yet. */
export function textOf({ reason, text }: ReasonChoice, t: TFunction): string {
  if (reason === null) return '';
  return reason === 'rAutre' ? text.trim() : t(`presence.${reason}`);
}
