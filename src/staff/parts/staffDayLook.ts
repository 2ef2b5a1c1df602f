/*
 * Ties each attendance status to a title's translation key and a colour.
 */
import { T } from '@/theme/tokens';

export const STATUS_LOOKS = {
  present: { title: 'pointageStaff.kpiPresences', color: T.green },
  late: { title: 'pointageStaff.kpiRetards', color: T.orange },
  absent: { title: 'pointageStaff.absents', color: T.red },
} as const;
