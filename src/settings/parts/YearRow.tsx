/*
 * Draws one school year as a list cell whose icon, colour and badge follow its status.
 */
import { useTranslation } from 'react-i18next';

import type { SchoolYear } from '@/data/schoolYears';
import { leftToRight } from '@/i18n/leftToRight';
import { T } from '@/theme/tokens';
import { Cell } from '@/ui';

/**
 * The null badge skips the translation, so the active year carries no label.
 */
const ACTIVE = { icon: 'calendar-outline', color: T.green, badge: null } as const;
const CLOSED = { icon: 'archive-outline', color: T.g, badge: 'anneeScolaire.closed' } as const;
/**
 * Also the fallback: a status that is neither active nor closed looks like this.
 */
const DRAFT = { icon: 'time-outline', color: T.orange, badge: 'anneeScolaire.draft' } as const;

type Props = { year: SchoolYear; last: boolean; onPress?: () => void };

/**
 * The chevron depends on `onPress`, so a row that can't be pressed doesn't promise a screen behind
 * it.
 */
export function YearRow({ year, last, onPress }: Props) {
  const { t } = useTranslation();
  const { icon, color, badge } =
    year.status === 'active' ? ACTIVE : year.status === 'closed' ? CLOSED : DRAFT;
  return (
    <Cell
      icon={icon}
      iconColor={color}
      title={year.name}
      subtitle={leftToRight(`${year.start_date} → ${year.end_date}`)}
      badge={badge && t(badge)}
      badgeColor={color}
      chevron={onPress !== undefined}
      last={last}
      onPress={onPress}
    />
  );
}
