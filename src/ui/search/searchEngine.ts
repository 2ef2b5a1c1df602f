import Fuse from 'fuse.js';

import { fold } from '@/i18n/fold';

import { SEARCH_INDEX, SEARCH_SUGGESTIONS, type SearchEntry, type SearchRole } from './searchIndex';

export interface SearchItem {
  entry: SearchEntry;
  title: string;
  titleNorm: string;
  keywordsNorm: string;
}

export interface SearchEngine {
  items: readonly SearchItem[];
  matcher: Fuse<SearchItem>;
}

const ARABIC_FORMS: Record<string, string> = {
  '\u0623': '\u0627',
  '\u0625': '\u0627',
  '\u0622': '\u0627',
  '\u0671': '\u0627',
  '\u0649': '\u064a',
  '\u0629': '\u0647',
  '\u0624': '\u0648',
  '\u0626': '\u064a',
};

/**
 * The form in which titles, keywords and queries are compared: without case, accents, Arabic short
 * vowels and the letter forms that people leave out when they type.
 */
export function normalize(text: string | null | undefined) {
  // Before `fold`: once decomposed, a hamza stands as a mark of its own behind its letter.
  const letters = (text ?? '').replace(/[أإآٱىةؤئ]/g, (letter) => ARABIC_FORMS[letter]!);
  return fold(letters)
    .replace(/[\u064b-\u0652]/g, '')
    .replace(/\s+/g, ' ')
    .trim();
}

export function buildSearchEngine(
  role: SearchRole,
  t: (key: SearchEntry['titleKey']) => string,
  /** The school shows money to its parents. */
  billingVisible = true,
): SearchEngine {
  const entries = SEARCH_INDEX.filter(
    ({ id, roles }) => roles.includes(role) && (billingVisible || id !== 'parent-factures'),
  );
  const items = entries.map((entry) => {
    const title = t(entry.titleKey);
    return {
      entry,
      title,
      titleNorm: normalize(title),
      keywordsNorm: normalize(entry.keywords.join(' ')),
    };
  });
  const matcher = new Fuse(items, {
    keys: [
      { name: 'titleNorm', weight: 0.7 },
      { name: 'keywordsNorm', weight: 0.3 },
    ],
    threshold: 0.4,
    ignoreLocation: true,
    // Otherwise an exact word in the long list of keywords loses to a title that is merely alike.
    ignoreFieldNorm: true,
    minMatchCharLength: 2,
    includeScore: true,
  });
  return { items, matcher };
}

/** The matching items, best first, equal ones in the order of the index. */
export function runSearch(engine: SearchEngine, query: string): SearchItem[] {
  const wanted = normalize(query);
  return wanted === '' ? [] : engine.matcher.search(wanted).map((result) => result.item);
}

export interface SearchSection {
  key: 'recents' | 'suggestions' | SearchEntry['group'];
  data: SearchItem[];
}

const ROWS_BEFORE_TYPING = 7;

/** The results by group, or before anything is typed the recent choices and suggestions. */
export function searchSections(
  engine: SearchEngine,
  role: SearchRole,
  query: string,
  recentIds: readonly string[],
): SearchSection[] {
  if (query.trim() !== '') {
    const groups = new Map<SearchEntry['group'], SearchItem[]>();
    for (const item of runSearch(engine, query)) {
      const { group } = item.entry;
      groups.set(group, [...(groups.get(group) ?? []), item]);
    }
    return [...groups].map(([key, data]) => ({ key, data }));
  }
  const known = (ids: readonly string[]) =>
    ids.flatMap((id) => engine.items.find((item) => item.entry.id === id) ?? []);
  const recents = known(recentIds);
  const suggestions = known(SEARCH_SUGGESTIONS[role])
    .filter((item) => !recents.includes(item))
    .slice(0, Math.max(0, ROWS_BEFORE_TYPING - recents.length));
  const sections: SearchSection[] = [
    { key: 'recents', data: recents },
    { key: 'suggestions', data: suggestions },
  ];
  return sections.filter((section) => section.data.length > 0);
}
