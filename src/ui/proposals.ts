import { fold } from '@/i18n/fold';

const SHOWN = 6;

const matching = (options: readonly string[], query: string) =>
  options.filter((option) => fold(option).includes(query)).slice(0, SHOWN);

/** What a free text field offers; nothing once the text is the only option left. */
export function proposals(options: readonly string[], value: string) {
  const found = matching(options, fold(value).trim());
  return found.length === 1 && fold(found[0]!) === fold(value) ? [] : found;
}

const tag = (text: string) => fold(text).trim();

const holds = (tags: readonly string[], text: string) =>
  tags.some((other) => tag(other) === tag(text));

/** What a tag field offers for the typed text, and whether the text itself may be added. */
export function tagProposals(
  suggestions: readonly string[],
  values: readonly string[],
  typed: string,
) {
  const free = suggestions.filter((suggestion) => !holds(values, suggestion));
  return {
    proposals: matching(free, tag(typed)),
    isNew: tag(typed) !== '' && !holds(suggestions, typed) && !holds(values, typed),
  };
}

/** The tags with those added that the text lists, or null when all are blank or already there. */
export function withTags(values: readonly string[], text: string) {
  const tags = [...values];
  for (const piece of text.split(',')) {
    const added = piece.trim();
    if (added !== '' && !holds(tags, added)) tags.push(added);
  }
  return tags.length > values.length ? tags : null;
}
