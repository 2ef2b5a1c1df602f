/*
 * Turns one journal entry into a short row of icon-and-text chips. The display type picks the
 * chips that belong to the entry, the time is appended unless a finished nap already shows its
 * span, and chips with blank text are dropped at the very end. Because of that last filter, a
 * branch may hand over an empty string for a missing value instead of testing for it.
 */
import type { TFunction } from 'i18next';

import type { DailyRecord } from '@/data/journal';
import { leftToRight } from '@/i18n/leftToRight';
import {
  describeMealDetail,
  formatMinutes,
  hourMinute,
  journalDisplayType,
  journalLabel,
  journalTone,
  journalToneColor,
  napMinutes,
} from '@/journal/vocabulary';
import { T } from '@/theme/tokens';
import type { IconName } from '@/ui';

type JournalChip = { icon: IconName; text: string; color?: string };

const { bottleLevel, mealType, napQuality, diaperType, diaperProduct, mood, domain } = journalLabel;

/** What an entry says beside its title, one fact a chip. The time comes last. */
export function journalChips(record: DailyRecord, t: TFunction): JournalChip[] {
  const { observation, nap_start, nap_end } = record;
  // A nap is placed by its start rather than by the entry's own time, so a nap begun at 13:05:00
  // and still running shows 13:05.
  const time: JournalChip = { icon: 'time-outline', text: hourMinute(nap_start ?? record.time) };
  const toned = (kind: Parameters<typeof journalTone>[0], code: string | null) =>
    journalToneColor(journalTone(kind, code));
  // Used by moods and incidents alike. Without an observation its text is empty and the final
  // filter removes it.
  const note: JournalChip = { icon: 'create-outline', text: observation ?? '' };

  const chipsOf = (): JournalChip[] => {
    // The display type is not simply record_type: a 'meal' whose meal_type is biberon_infantile
    // gets the bottle chips.
    switch (journalDisplayType(record)) {
      case 'bottle':
        return [
          { icon: 'nutrition-outline', text: bottleLevel(record.quantity, t) },
          {
            icon: 'checkmark-circle',
            text: bottleLevel(record.meal_detail, t),
            color: toned('level', record.meal_detail),
          },
        ];
      case 'meal':
        return [
          { icon: 'restaurant-outline', text: mealType(record.meal_type, t) },
          { icon: 'checkmark-circle', text: describeMealDetail(record.meal_detail, t) },
        ];
      case 'nap': {
        // A duration needs both ends. A running nap adds nothing here and is left with the time
        // chip appended below.
        if (!nap_start || !nap_end) return [];
        // From 13:05 to 14:10 is 65 minutes, shown as 1h05. A null result blanks the duration chip
        // alone; quality and span stay.
        const minutes = napMinutes(nap_start, nap_end);
        return [
          {
            icon: 'time-outline',
            text: minutes === null ? '' : leftToRight(formatMinutes(minutes)),
          },
          {
            icon: 'checkmark-circle',
            text: napQuality(record.nap_quality, t),
            color: toned('napQuality', record.nap_quality),
          },
          {
            icon: 'arrow-forward-outline',
            text: leftToRight(`${hourMinute(nap_start)} → ${hourMinute(nap_end)}`),
          },
        ];
      }
      case 'diaper':
        // For a diaper the observation is worded as a product, so it is not shown raw as it is for
        // a mood.
        return [
          { icon: 'water-outline', text: diaperType(record.diaper_type, t) },
          { icon: 'create-outline', text: diaperProduct(observation, t) },
        ];
      case 'mood':
        return [
          { icon: 'happy-outline', text: mood(record.mood, t), color: toned('mood', record.mood) },
          note,
        ];
      case 'activity':
        return [
          { icon: 'color-palette-outline', text: domain(record.activity_domain, t) },
          { icon: 'create-outline', text: record.activity_description ?? '' },
        ];
      case 'photo':
        return [{ icon: 'camera-outline', text: record.photo_caption ?? '' }];
      case 'observation':
        return [{ icon: 'eye-outline', text: observation ?? '' }];
      case 'incident':
        return [{ icon: 'warning-outline', text: record.incident_type ?? '', color: T.red }, note];
      default:
        return [];
    }
  };

  // A nap that has ended tells its times itself.
  return [...chipsOf(), ...(nap_start && nap_end ? [] : [time])].filter(
    ({ text }) => text.trim() !== '',
  );
}
