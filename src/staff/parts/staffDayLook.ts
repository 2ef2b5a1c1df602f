import { T } from '@/theme/tokens';
import { nameOf } from '@/ui';

import type { StaffDay } from '../clockedDay';

export const STATUS_LOOKS = {
  present: { title: 'pointageStaff.kpiPresences', color: T.green },
  late: { title: 'pointageStaff.kpiRetards', color: T.orange },
  absent: { title: 'pointageStaff.absents', color: T.red },
} as const;

/** "Mme Salma Berrada". */
export const fullName = (person: StaffDay) =>
  [person.civility, nameOf(person)].filter(Boolean).join(' ');
