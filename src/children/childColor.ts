import type { Student } from '@/data/students';
import { CHILD_COLORS } from '@/theme/tokens';

/** A child's own colour, or that of its place in the list. */
export function childColor({ pe_profile }: Pick<Student, 'pe_profile'>, index: number): string {
  const own = (pe_profile as { profile_color?: string | null } | null)?.profile_color;
  return own || CHILD_COLORS[index % CHILD_COLORS.length]!;
}
