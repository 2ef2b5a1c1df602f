/*
 * Defines the steps of the enrolment form, in order, for staff and for parents: four in common,
 * then two of their own.
 */
import { T } from '@/theme/tokens';
import type { IconName } from '@/ui';

const SHARED = [
  { label: 'inscription.stepFamille', icon: 'people', color: T.orange },
  { label: 'inscription.stepEnfant', icon: 'person', color: T.blue },
  { label: 'inscription.stepSante', icon: 'medkit', color: T.red },
  { label: 'inscription.stepDocuments', icon: 'document-attach', color: T.purple },
] as const;

const STAFF = [
  ...SHARED,
  { label: 'inscription.stepGroupe', icon: 'school', color: T.teal },
  { label: 'inscription.stepFacturation', icon: 'cash', color: T.green },
] as const;

const PARENT = [
  ...SHARED,
  { label: 'inscription.stepServices', icon: 'pricetags', color: T.teal },
  { label: 'inscription.stepRecap', icon: 'checkmark-circle', color: T.green },
] as const;

export type Step = {
  /**
   * `as const` keeps the labels literal, so a key found in neither list does not compile.
   */
  label: (typeof STAFF | typeof PARENT)[number]['label'];
  icon: IconName;
  color: string;
};

/**
 * Indexes 0 to 3 mean the same step in both lists; 4 and 5 do not.
 */
export const stepsOf = (parentMode: boolean): readonly Step[] => (parentMode ? PARENT : STAFF);
