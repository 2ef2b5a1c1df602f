/*
 * Turns stored journal codes into what people read: a title, an icon, a colour, a one-line
 * description and the options of the forms. A value is first normalised, then looked up in a
 * dictionary of translation keys, and text that no dictionary knows is shown as stored.
 * `journalDisplayType` decides what a record counts as, and `describeJournalRecord` hands it to
 * the matching describer, which joins its parts and lowers the capital of known labels that follow
 * another part. Labels are translated at the time of the call through the `t` passed in, so
 * nothing here holds on to a language.
 */
import type { TFunction } from 'i18next';

import { localDay } from '@/data/day';
import type { DailyRecord } from '@/data/journal';
import { inHours } from '@/i18n/dates';
import { inLine } from '@/i18n/leftToRight';
import { T } from '@/theme/tokens';
import type { Choice, IconName } from '@/ui';

/** What an entry is shown as. A bottle is stored as a meal whose `meal_type` names a milk. */
export const JOURNAL_TYPES = {
  bottle: { title: 'journal.biberon', icon: 'nutrition-outline', color: T.orange },
  meal: { title: 'journal.repas', icon: 'restaurant-outline', color: T.green },
  nap: { title: 'journal.sieste', icon: 'moon-outline', color: T.indigo },
  diaper: { title: 'journal.change', icon: 'water-outline', color: T.teal },
  mood: { title: 'journal.humeur', icon: 'happy-outline', color: T.yellow },
  activity: { title: 'journal.activite', icon: 'color-palette-outline', color: T.purple },
  observation: { title: 'journal.observation', icon: 'eye-outline', color: T.placeholder },
  photo: { title: 'journal.photo', icon: 'camera-outline', color: T.pink },
  incident: { title: 'journal.incident', icon: 'warning-outline', color: T.red },
  checkin: { title: 'journal.arrivee', icon: 'checkmark-circle-outline', color: T.green },
  checkout: { title: 'journal.depart', icon: 'log-out-outline', color: T.blue },
} as const satisfies Record<string, { title: string; icon: IconName; color: string }>;

type JournalType = keyof typeof JOURNAL_TYPES;
/** What staff write down; arrivals and departures have their own screen. */
export type EntryType = Exclude<JournalType, 'checkin' | 'checkout'>;

/**
 * String keys come back in the order they were written, so the order of `JOURNAL_TYPES` is also
 * the order of this list.
 */
export const ENTRY_TYPES = (Object.keys(JOURNAL_TYPES) as JournalType[]).filter(
  (type): type is EntryType => type !== 'checkin' && type !== 'checkout',
);

/** Normalised codes and how they read. Some are only found in older rows. */
export const JOURNAL_DICTIONARIES = {
  MEAL_TYPE: {
    'petit-dejeuner': 'journal.petitDejeuner',
    dejeuner: 'journal.dejeuner',
    gouter: 'journal.gouter',
    collation: 'journal.collation',
  },
  MILK_TYPE: {
    maternel: 'home.laitMaternel',
    'lait-maternel': 'home.laitMaternel',
    infantile: 'journal.laitInfantile',
    'lait-infantile': 'journal.laitInfantile',
    'lait-maternise': 'journal.laitInfantile',
    mixte: 'journal.mixte',
  },
  MEAL_LEVEL: {
    bien: 'journal.bienMange',
    'tout-mange': 'journal.bienMange',
    moyen: 'journal.moyen',
    'la-plupart': 'journal.laPlupart',
    peu: 'journal.peu',
    'un-peu': 'journal.peu',
    refuse: 'journal.refuse',
  },
  BOTTLE_LEVEL: {
    bien: 'home.bienBu',
    'tout-bu': 'home.bienBu',
    moyen: 'journal.moyen',
    'la-plupart': 'journal.laPlupart',
    peu: 'journal.peu',
    'un-peu': 'journal.peu',
    refuse: 'journal.refuse',
  },
  NAP_QUALITY: {
    paisible: 'home.paisible',
    bon: 'journal.bon',
    agite: 'journal.agite',
    pleurs: 'journal.enPleurs',
  },
  DIAPER_TYPE: {
    propre: 'journal.couchePropre',
    sale: 'journal.coucheSale',
    selles: 'journal.selles',
    mouille: 'journal.mouille',
    sec: 'journal.sec',
  },
  DIAPER_PRODUCT: {
    creme: 'journal.cremeAppliquee',
    'creme-appliquee': 'journal.cremeAppliquee',
    rien: 'journal.rienDeSpecial',
  },
  MOOD: {
    'tres-content': 'journal.tresContent',
    content: 'journal.content',
    joyeux: 'journal.joyeux',
    calme: 'journal.calme',
    neutre: 'journal.neutre',
    fatigue: 'journal.fatigue',
    grognon: 'journal.grognon',
    triste: 'journal.triste',
  },
  DOMAIN: {
    motricite: 'journal.motricite',
    'eveil-musical': 'journal.eveilMusical',
    peinture: 'journal.peinture',
    lecture: 'journal.lecture',
    'jeu-libre': 'journal.jeuLibre',
    sortie: 'journal.sortie',
    autre: 'journal.autre',
    'motricite-fine': 'journal.motriciteFine',
    langage: 'journal.langage',
    art: 'journal.art',
    creativite: 'journal.creativite',
    cognitif: 'journal.cognitif',
    graphisme: 'journal.graphisme',
    'eveil-sensoriel': 'journal.eveilSensoriel',
    maths: 'journal.maths',
    developpement: 'journal.developpement',
    comportement: 'journal.comportement',
    sante: 'journal.sante',
    alimentation: 'journal.alimentation',
    sommeil: 'journal.sommeil',
  },
  PICKUP_BY: {
    maman: 'pointage.maman',
    papa: 'pointage.papa',
    autre: 'pointage.autrePersonne',
    'absent-jour': 'enfant.absent',
  },
} as const;

type Dictionaries = typeof JOURNAL_DICTIONARIES;
/**
 * The condition is always true; it is there to make the type distribute over a union. Without it,
 * `keyof` would see only the keys that all the tables share.
 */
type Values<Table> = Table extends unknown ? Table[keyof Table] : never;
/**
 * Any string may be asked for, but the values stay limited to the translation keys used above, so
 * `t` can check them.
 */
type Dictionary = Readonly<Record<string, Values<Dictionaries[keyof Dictionaries]>>>;
type Value = string | null | undefined;

const {
  MEAL_TYPE,
  MILK_TYPE,
  MEAL_LEVEL,
  BOTTLE_LEVEL,
  NAP_QUALITY,
  DIAPER_TYPE,
  DIAPER_PRODUCT,
  MOOD,
  DOMAIN,
  PICKUP_BY,
} = JOURNAL_DICTIONARIES;

/** "Très content" → "tres-content", "ABSENT_JOUR" → "absent-jour". */
export const normalizeCode = (text: string) =>
  text
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .trim()
    .toLowerCase()
    .replace(/[\s_]+/g, '-');

/**
 * Looks at own keys only, so a stored "constructor" is not mistaken for a code. Null and undefined
 * become an empty code, which no dictionary contains.
 */
const keyOf = (dictionary: Dictionary, value: Value) => {
  const code = normalizeCode(value ?? '');
  return Object.hasOwn(dictionary, code) ? dictionary[code] : undefined;
};

const isKnown = (dictionary: Dictionary, value: Value) => keyOf(dictionary, value) !== undefined;

/** A code nobody knows reads as it is stored. */
const lookup = (dictionary: Dictionary, value: Value, t: TFunction): string => {
  // An absent value gives an empty string, which callers rely on to tell whether a part is there.
  const key = keyOf(dictionary, value);
  return key ? t(key) : (value ?? '').trim();
};

const lowerFirst = (text: string) => text.charAt(0).toLowerCase() + text.slice(1);

/** For a label behind another part of the line. Free text keeps its capital. */
const lookupLower = (dictionary: Dictionary, value: Value, t: TFunction) => {
  // "creme" becomes "crème appliquée" behind a diaper type, while a note such as "Rougeurs" is not
  // in the dictionary and stays as typed.
  const text = lookup(dictionary, value, t);
  return isKnown(dictionary, value) ? lowerFirst(text) : text;
};

/**
 * Chooses the lookup by what stands in front: with an empty `before` the label opens the line and
 * keeps its capital.
 */
const lookupAfter = (before: string) => (before ? lookupLower : lookup);

/**
 * Trimming first turns a note made only of spaces into an empty part, so it leaves no dangling
 * separator.
 */
const join = (...parts: Value[]) => inLine(...parts.map((part) => part?.trim()));

/** "13:05:00" → "13:05". */
export const hourMinute = (time: Value) => (time ?? '').slice(0, 5);

function milkType(value: Value, t: TFunction): string {
  // "biberon_infantile" normalises to "biberon-infantile" and leaves "infantile"; a bare "biberon"
  // leaves an empty string.
  const milk = normalizeCode(value ?? '').replace(/^biberon-?/, '');
  // An unknown milk falls back to the whole stored value, not to the remainder: "biberon_soja"
  // stays "biberon_soja".
  return milk && (isKnown(MILK_TYPE, milk) ? lookup(MILK_TYPE, milk, t) : (value ?? '').trim());
}

const labelFrom = (dictionary: Dictionary) => (value: Value, t: TFunction) =>
  lookup(dictionary, value, t);

export const journalLabel = {
  mealType: labelFrom(MEAL_TYPE),
  milkType,
  mealLevel: labelFrom(MEAL_LEVEL),
  bottleLevel: labelFrom(BOTTLE_LEVEL),
  napQuality: labelFrom(NAP_QUALITY),
  diaperType: labelFrom(DIAPER_TYPE),
  diaperProduct: labelFrom(DIAPER_PRODUCT),
  mood: labelFrom(MOOD),
  domain: labelFrom(DOMAIN),
  pickupBy: labelFrom(PICKUP_BY),
};

export const isDiaperProduct = (value: Value) => isKnown(DIAPER_PRODUCT, value);

export type Tone = 'good' | 'medium' | 'bad';

/**
 * Codes in neither list count as medium, so a code added to one of these dictionaries is medium
 * until it is listed here. `level` serves meals and bottles alike: "tout-bu" is missing from
 * `MEAL_LEVEL` and gets its tone from the `good` list alone.
 */
const TONES = {
  level: {
    codes: MEAL_LEVEL,
    good: ['bien', 'tout-mange', 'tout-bu'],
    bad: ['refuse'],
  },
  napQuality: { codes: NAP_QUALITY, good: ['paisible', 'bon'], bad: ['pleurs'] },
  mood: { codes: MOOD, good: ['tres-content', 'content', 'joyeux', 'calme'], bad: ['triste'] },
};

type ToneKind = keyof typeof TONES;

export function journalTone(kind: ToneKind, value: Value): Tone | null {
  const code = normalizeCode(value ?? '');
  const { codes, good, bad } = TONES[kind];
  // The lists come before the dictionary check, because "tout-bu" would otherwise end as null.
  if (good.includes(code)) return 'good';
  if (bad.includes(code)) return 'bad';
  // Null means that the value is free text or empty, as opposed to a known code of medium tone.
  return Object.hasOwn(codes, code) ? 'medium' : null;
}

/**
 * Null shares the orange of medium, so the colour alone does not tell an unknown value from a
 * middling one.
 */
export const journalToneColor = (tone: Tone | null) =>
  tone === 'good' ? T.green : tone === 'bad' ? T.red : T.orange;

/** What the forms offer, in this order. */
const OFFERED = {
  milkType: { from: MILK_TYPE, codes: ['maternel', 'infantile', 'mixte'] },
  bottleLevel: { from: BOTTLE_LEVEL, codes: ['bien', 'moyen', 'refuse'], tone: 'level' },
  mealType: { from: MEAL_TYPE, codes: ['petit-dejeuner', 'dejeuner', 'gouter'] },
  mealLevel: { from: MEAL_LEVEL, codes: ['bien', 'moyen', 'peu', 'refuse'], tone: 'level' },
  napQuality: { from: NAP_QUALITY, codes: ['paisible', 'agite', 'pleurs'], tone: 'napQuality' },
  diaperType: { from: DIAPER_TYPE, codes: ['propre', 'sale', 'selles'] },
  diaperProduct: { from: DIAPER_PRODUCT, codes: ['creme', 'rien'] },
  mood: {
    from: MOOD,
    codes: ['tres-content', 'content', 'neutre', 'grognon', 'triste'],
    tone: 'mood',
  },
  activity: {
    from: DOMAIN,
    codes: ['motricite', 'eveil-musical', 'peinture', 'lecture', 'jeu-libre', 'sortie', 'autre'],
  },
  category: {
    from: DOMAIN,
    codes: ['developpement', 'comportement', 'sante', 'alimentation', 'sommeil', 'autre'],
  },
} as const satisfies Record<string, { from: Dictionary; codes: string[]; tone?: ToneKind }>;

export type JournalField = keyof typeof OFFERED;
/**
 * A union of the literal codes offered for the field, which `as const` keeps from widening to
 * string.
 */
export type JournalCode<Field extends JournalField> = (typeof OFFERED)[Field]['codes'][number];

/**
 * Keyed by the offered moods, so a mood added to `OFFERED` does not compile until it has a face
 * here.
 */
const FACES: Record<JournalCode<'mood'>, IconName> = {
  'tres-content': 'happy-outline',
  content: 'happy-outline',
  // The icon set has no straight face.
  neutre: 'remove-circle-outline',
  grognon: 'sad-outline',
  triste: 'sad-outline',
};

/** The options of a field, as the choice controls take them. */
export function journalChoices<Field extends JournalField>(
  field: Field,
  t: TFunction,
): Choice<JournalCode<Field>>[] {
  // The annotation widens the entry to one common shape; otherwise `tone` could not be read, since
  // some fields have none.
  const { from, codes, tone }: { from: Dictionary; codes: readonly string[]; tone?: ToneKind } =
    OFFERED[field];
  // Fields without a tone get no colour, and only moods get an icon; both are left undefined for
  // the rest.
  return codes.map((code) => ({
    id: code as JournalCode<Field>,
    label: lookup(from, code, t),
    color: tone && journalToneColor(journalTone(tone, code)),
    icon: field === 'mood' ? FACES[code as JournalCode<'mood'>] : undefined,
  }));
}

type Typed = Pick<DailyRecord, 'record_type' | 'meal_type'>;

/**
 * Takes just the two fields it needs, so a caller can ask without a full record. The result is a
 * key of `JOURNAL_TYPES` whatever the input, with "observation" for a null or unknown type.
 */
export function journalDisplayType({ record_type, meal_type }: Typed): JournalType {
  if (record_type === 'meal') {
    // The prefix is enough, even when the milk behind it is unknown: "biberon_soja" is still a
    // bottle.
    const bottle = normalizeCode(meal_type ?? '').startsWith('biberon');
    // Other rows store the milk alone, such as "mixte", and are found through the dictionary.
    return bottle || isKnown(MILK_TYPE, meal_type) ? 'bottle' : 'meal';
  }
  // "bottle" is no stored type.
  return record_type !== 'bottle' && Object.hasOwn(JOURNAL_TYPES, record_type ?? '')
    ? (record_type as JournalType)
    : 'observation';
}

/**
 * A nap with an end but no start does not run; it is a finished one whose length is unknown.
 */
const napRuns = (record: DailyRecord) =>
  record.record_type === 'nap' && !!record.nap_start && !record.nap_end;

export const journalTitle = (record: DailyRecord, t: TFunction) =>
  t(napRuns(record) ? 'journal.debutSieste' : JOURNAL_TYPES[journalDisplayType(record)].title);

export const journalIcon = (record: Typed): { icon: IconName; color: string } => {
  const { icon, color } = JOURNAL_TYPES[journalDisplayType(record)];
  return { icon, color };
};

/**
 * The order matches the three pieces of a stored meal detail, which are paired with these names by
 * index.
 */
export const COURSES = ['journal.entree', 'journal.plat', 'journal.dessert'] as const;

/**
 * Gives at least one piece, an empty one for null, so callers need no separate check.
 */
const piecesOf = (mealDetail: Value) => (mealDetail ?? '').split('/').map((piece) => piece.trim());

/** The levels of starter, main course and dessert, when these are what is stored. */
function coursesOf(mealDetail: Value): [string, string, string] | null {
  const pieces = piecesOf(mealDetail);
  // All three pieces must be known levels. Free text that happens to hold slashes, like
  // "bien/soupe/peu", is therefore not cut into courses.
  return pieces.length === 3 && pieces.every((piece) => isKnown(MEAL_LEVEL, piece))
    ? (pieces as [string, string, string])
    : null;
}

/**
 * Tells a detail that reads as labels, whose capital may be lowered, from free text, which keeps
 * its own.
 */
const isMealDetailCoded = (mealDetail: Value) =>
  isKnown(MEAL_LEVEL, mealDetail) || coursesOf(mealDetail) !== null;

/** Three levels read as the common one and what differs: "Bien mangé, dessert : refusé". */
export function describeMealDetail(mealDetail: Value, t: TFunction): string {
  const courses = coursesOf(mealDetail);
  // Covers a single level, free text and an absent detail, which gives an empty string.
  if (!courses) return lookup(MEAL_LEVEL, mealDetail, t);

  // Comparing normalised codes lets "Bien" and "bien" count as the same level.
  const codes = courses.map(normalizeCode);
  // Takes the first code that occurs again further on. A repeat sits at index 1 or later and a
  // miss gives -1, hence the test against 0. For "moyen/bien/bien", "moyen" has no repeat and
  // "bien" at index 1 is found again at 2, so "bien" is the common one. Three courses can hold no
  // second repeated code.
  const common = codes.find((code, index) => codes.indexOf(code, index + 1) > 0);
  const parts = common ? [lookup(MEAL_LEVEL, common, t)] : [];
  codes.forEach((code, index) => {
    if (code === common) return;
    const course = t(COURSES[index]!);
    // `parts` grows during the loop, so just the part that opens the sentence keeps its capital:
    // "Entrée : bien mangé, plat : moyen, dessert : peu".
    parts.push(
      t('journal.courseLevel', {
        course: parts.length > 0 ? lowerFirst(course) : course,
        level: lookupLower(MEAL_LEVEL, code, t),
      }),
    );
  });
  return parts.join(t('journal.listSeparator'));
}

/**
 * Null when the detail is not three known levels, so that the caller can show plain text instead.
 */
export const mealCourses = (mealDetail: Value, t: TFunction) =>
  coursesOf(mealDetail)?.map((level, index) => ({
    label: t(COURSES[index]!) as string,
    value: lookup(MEAL_LEVEL, level, t),
    tone: journalTone('level', level),
  })) ?? null;

/** A nap past midnight has no length: its times are those of one day. */
export function napMinutes(start: Value, end: Value): number | null {
  if (!start || !end) return null;
  const minutesOf = (time: string) => {
    // Seconds are ignored: "13:05:00" and "13:05" both give 785.
    const [hours, minutes] = time.split(':').map(Number);
    return hours! * 60 + minutes!;
  };
  const length = minutesOf(end) - minutesOf(start);
  // From 23:50 to 00:20 the difference is 20 - 1430 = -1410, hence null. An unreadable time gives
  // NaN, which fails the comparison too. Equal times give 0, a real length.
  return length >= 0 ? length : null;
}

/** "45 min", "1h05". */
export const formatMinutes = (minutes: number) =>
  minutes < 60 ? `${minutes} min` : inHours(minutes);

/**
 * Matches a detail that opens with a volume, with or without a space and in either case, such as
 * "120 ML".
 */
const MILLILITRES = /^\d+\s*ml\b/i;

function describeBottle(
  { meal_type, meal_detail, quantity, observation }: DailyRecord,
  t: TFunction,
) {
  // `quantity` holds either an amount or a level. "150ml" goes in front of the milk, whereas
  // "tout-bu" is a level and goes behind it.
  const quantityIsLevel = isKnown(BOTTLE_LEVEL, quantity);
  const milk = milkType(meal_type, t);
  const detail = (meal_detail ?? '').trim();
  // The detail may name the milk when `meal_type` does not: "biberon" with the detail "maternel"
  // reads "Lait maternel". Levels are ruled out first, and a milk already known from the type
  // wins.
  const detailIsMilk = !milk && !isKnown(BOTTLE_LEVEL, detail) && isKnown(MILK_TYPE, detail);
  return join(
    quantityIsLevel ? '' : quantity,
    milk,
    quantityIsLevel ? lookupAfter(milk)(BOTTLE_LEVEL, quantity, t) : '',
    MILLILITRES.test(detail)
      ? ''
      : detailIsMilk
        ? milkType(detail, t)
        : lookupLower(BOTTLE_LEVEL, detail, t),
    observation,
  );
}

function describeMeal(
  { meal_type, meal_detail, quantity, observation }: DailyRecord,
  t: TFunction,
) {
  const meal = lookup(MEAL_TYPE, meal_type, t);
  const detail = describeMealDetail(meal_detail, t);
  // A coded detail loses its capital only behind a meal name, as in "Déjeuner · bien mangé,
  // dessert : refusé". Free text such as "Deux fois de la compote" is left alone.
  return join(
    meal,
    meal && isMealDetailCoded(meal_detail) ? lowerFirst(detail) : detail,
    lookupAfter(meal)(MEAL_LEVEL, quantity, t),
    observation,
  );
}

function describeNap(nap: DailyRecord, t: TFunction) {
  if (napRuns(nap)) {
    // One that nobody ended stays open, but the child has woken up since.
    const goesOn = !(nap.date < localDay());
    // Goes straight to `inLine`, because `goesOn` may put false in the list and `join` would try
    // to trim it.
    return inLine(`${t('home.debutA')} ${hourMinute(nap.nap_start)}`, goesOn && t('home.enCours'));
  }
  const minutes = napMinutes(nap.nap_start, nap.nap_end);
  // Compares with null and not for truth, so a nap of zero minutes still reads "0 min".
  const length = minutes === null ? '' : formatMinutes(minutes);
  return join(length, lookupAfter(length)(NAP_QUALITY, nap.nap_quality, t), nap.observation);
}

function describeDeparture({ time, observation }: DailyRecord, t: TFunction) {
  const by = lookup(PICKUP_BY, observation, t);
  // An absence is stored as a departure. Its time is left out, so a row at 08:00 reads "Absent"
  // and not as someone leaving.
  if (normalizeCode(observation ?? '') === 'absent-jour') return by;
  // Without a time the line is just the person, either a known label or the name as typed.
  return join(time && `${t('home.partiA')} ${hourMinute(time)}`, by);
}

/** The entry on one line, without its title. */
export function describeJournalRecord(record: DailyRecord, t: TFunction): string {
  const { observation, activity_domain } = record;
  // The cases cover the whole of `JournalType`; under strict checks, a type added without a case
  // fails to compile, as the function must return a string.
  switch (journalDisplayType(record)) {
    case 'bottle':
      return describeBottle(record, t);
    case 'meal':
      return describeMeal(record, t);
    case 'nap':
      return describeNap(record, t);
    case 'diaper': {
      const type = lookup(DIAPER_TYPE, record.diaper_type, t);
      // For a diaper the observation holds either a product code or a free note, and the lookup
      // handles both.
      return join(type, lookupAfter(type)(DIAPER_PRODUCT, observation, t));
    }
    case 'mood':
      return join(lookup(MOOD, record.mood, t), observation);
    case 'activity':
      return join(lookup(DOMAIN, activity_domain, t), record.activity_description);
    case 'observation':
      // Record types that are not known land here too, so their domain and note are still shown.
      return join(lookup(DOMAIN, activity_domain, t), observation);
    case 'photo':
      return join(record.photo_caption);
    case 'incident':
      return join(record.incident_type, observation);
    case 'checkin':
      return record.time ? `${t('home.arriveA')} ${hourMinute(record.time)}` : '';
    case 'checkout':
      return describeDeparture(record, t);
  }
}

/** The same with the nap's times in front: "13:00 à 14:30 · 1h30 · paisible". */
export function journalDetailLine(record: DailyRecord, t: TFunction): string {
  const { record_type, nap_start, nap_end } = record;
  // Needs both times. A running nap already has its start in the description, and one across
  // midnight shows its range although it has no length.
  const range =
    record_type === 'nap' && nap_start && nap_end
      ? t('journal.plageHoraire', { start: hourMinute(nap_start), end: hourMinute(nap_end) })
      : '';
  return join(range, describeJournalRecord(record, t));
}
