/*
 * Turns one daily record into what a detail view shows: a title, labelled rows, meal lines and
 * free texts. The three builders share no state but divide the same columns between them. An
 * observation may hold a code or prose, and a meal_detail may belong to a bottle or to a plate, so
 * a change to what one builder takes must be matched in the others.
 */
import { isToday, isYesterday, parse } from 'date-fns';
import type { TFunction } from 'i18next';

import type { DailyRecord } from '@/data/journal';
import { inWords } from '@/i18n/dates';

import {
  describeMealDetail,
  hourMinute,
  isDiaperProduct,
  journalDisplayType,
  journalLabel,
  journalTitle,
  journalTone,
  mealCourses,
  type Tone,
} from './vocabulary';

export type DetailRow = { label: string; value: string; tone?: Tone | null };
type DetailText = { title: string; text: string };

type EntryDetails = {
  title: string;
  rows: DetailRow[];
  /** How a meal went, course by course where that is known. */
  meal: DetailRow[];
  texts: DetailText[];
};

/**
 * Parsing with a pattern gives local midnight. new Date('2026-02-03') would mean midnight UTC,
 * which is still the day before in zones west of it.
 */
function dayText(date: string, t: TFunction): string {
  const day = parse(date, 'yyyy-MM-dd', new Date());
  // parse answers unreadable text with an Invalid Date instead of throwing, so the text itself is
  // shown.
  if (Number.isNaN(day.getTime())) return date;
  if (isToday(day)) return t('common.today');
  if (isYesterday(day)) return t('common.yesterday');
  return inWords(day, 'd MMM yyyy');
}

/**
 * Date and time are there for every record; the other rows appear only where their column is
 * filled, in the order listed.
 */
function rowsOf(record: DailyRecord, t: TFunction): DetailRow[] {
  const bottle = journalDisplayType(record) === 'bottle';
  const { record_type, observation, meal_detail, nap_quality, mood } = record;
  // Returns a list of one row or none, so that spreading it leaves no gap. `given` only decides
  // whether the row exists: label and value are worked out before the call, so the label functions
  // are also called with null.
  const row = (given: unknown, label: string, value: string, tone?: Tone | null) =>
    given ? [{ label, value, tone }] : [];

  return [
    { label: t('journal.date'), value: dayText(record.date, t) },
    { label: t('journal.heure'), value: hourMinute(record.time) },
    ...row(
      record.quantity,
      t('journal.quantite'),
      journalLabel[bottle ? 'bottleLevel' : 'mealLevel'](record.quantity, t),
    ),
    ...row(
      bottle && record.meal_type,
      t('journal.typeLait'),
      journalLabel.milkType(record.meal_type, t),
    ),
    ...row(
      bottle && meal_detail,
      t('journal.commentBu'),
      journalLabel.bottleLevel(meal_detail, t),
      journalTone('level', meal_detail),
    ),
    ...row(record.nap_start, t('journal.debutSieste'), hourMinute(record.nap_start)),
    ...row(record.nap_end, t('journal.finSieste'), hourMinute(record.nap_end)),
    ...row(
      nap_quality,
      t('journal.qualite'),
      journalLabel.napQuality(nap_quality, t),
      journalTone('napQuality', nap_quality),
    ),
    ...row(record.diaper_type, t('journal.type'), journalLabel.diaperType(record.diaper_type, t)),
    ...row(mood, t('journal.humeur'), journalLabel.mood(mood, t), journalTone('mood', mood)),
    ...row(
      record.activity_domain,
      t(record_type === 'observation' ? 'journal.categorie' : 'journal.typeActivite'),
      journalLabel.domain(record.activity_domain, t),
    ),
    ...row(record.incident_type, t('journal.type'), record.incident_type ?? ''),
    ...row(record.incident_location, t('home.lieu'), record.incident_location ?? ''),
    ...row(
      record_type === 'diaper' && isDiaperProduct(observation),
      t('journal.produit'),
      journalLabel.diaperProduct(observation, t),
    ),
    ...row(
      record_type === 'checkout' && observation,
      t(observation === 'ABSENT_JOUR' ? 'journal.observation' : 'pointage.recuperePar'),
      journalLabel.pickupBy(observation, t),
    ),
  ];
}

/**
 * A bottle's meal_detail is left to rowsOf, which labels it as how much was drunk; taking it here
 * too would show it twice.
 */
function mealOf(record: DailyRecord, t: TFunction): DetailRow[] {
  const { meal_detail, meal_type } = record;
  if (journalDisplayType(record) !== 'meal' || !meal_detail) return [];
  // 'bien/moyen/refuse' gives three lines, one for each course. A single level such as 'peu' gives
  // one line, named after the meal, or by the general word when the meal has no label.
  return (
    mealCourses(meal_detail, t) ?? [
      {
        label: journalLabel.mealType(meal_type, t) || t('journal.repas'),
        value: describeMealDetail(meal_detail, t),
        tone: journalTone('level', meal_detail),
      },
    ]
  );
}

function textsOf(record: DailyRecord, t: TFunction): DetailText[] {
  const { record_type, observation } = record;
  // Must mirror the two conditions on observation in rowsOf. If they drift apart, a pickup or a
  // product is shown twice, or a note such as 'Rougeurs' on a diaper is not shown at all.
  const inTheRows =
    record_type === 'checkout' || (record_type === 'diaper' && isDiaperProduct(observation));
  // For these two types the observation is the entry itself; elsewhere it is a side note and is
  // headed as one.
  const spoken = record_type === 'observation' || record_type === 'incident';
  const texts = [
    [t('journal.description'), record.activity_description],
    [t(spoken ? 'journal.observation' : 'journal.note'), inTheRows ? null : observation],
    [t('home.actionPrise'), record.incident_action],
    [t('journal.legende'), record.photo_caption],
  ] as const;
  // Null and empty texts are dropped together with their headings.
  return texts.flatMap(([title, text]) => (text ? [{ title, text }] : []));
}

/** An entry in full, in the order in which the screen shows it. */
export const entryDetails = (record: DailyRecord, t: TFunction): EntryDetails => ({
  title:
    (journalDisplayType(record) === 'meal' && journalLabel.mealType(record.meal_type, t)) ||
    journalTitle(record, t),
  rows: rowsOf(record, t),
  meal: mealOf(record, t),
  texts: textsOf(record, t),
});
