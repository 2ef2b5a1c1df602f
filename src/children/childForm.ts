/*
 * Carries a child's record into the edit form and back. childForm fills the fields, sectionsOf
 * decides which sections a person may write, and childPatch turns just those into columns. Missing
 * text is an empty string in the form and becomes null again when saved.
 */
import type { TablesUpdate } from '@/data/database.types';

import { type ChildDetail, type PeProfile, peProfileOf } from './childFacts';

/**
 * These are written as trimmed text even when blank, whereas a blank OPTIONAL field becomes null.
 */
const NAMES = ['first_name', 'last_name'] as const;
const OPTIONAL = ['birth_date', 'birth_place', 'nationality'] as const;

type Identity = Record<(typeof NAMES)[number] | (typeof OPTIONAL)[number], string> & {
  gender: 'M' | 'F' | null;
  class_id: string | null;
};
export type ChildForm = Identity & { pe: Required<PeProfile> };

type Sections = { identity: boolean; pe: boolean };

/** A child's parents change its early-years profile alone. */
export const sectionsOf = (section: string | undefined, forParents: boolean): Sections => ({
  identity: (!section || section === 'identite') && !forParents,
  pe: !section || section === 'pe',
});

/**
 * The defaults are saved like typed values: writing the early-years section of a child without a
 * profile stores 'mixte', 'couche' and a nap.
 */
export function childForm(child: ChildDetail): ChildForm {
  const { alimentation, hygiene, sieste, regime, profile_color } = peProfileOf(child);
  return {
    first_name: child.first_name,
    last_name: child.last_name,
    birth_date: child.birth_date ?? '',
    birth_place: child.birth_place ?? '',
    nationality: child.nationality ?? '',
    gender: child.gender === 'M' || child.gender === 'F' ? child.gender : null,
    class_id: child.class_id,
    pe: {
      alimentation: alimentation ?? 'mixte',
      hygiene: hygiene ?? 'couche',
      sieste: sieste ?? true,
      regime: regime ?? '',
      profile_color: profile_color ?? null,
    },
  };
}

/** Only the sections that the form showed. */
export function childPatch(form: ChildForm, { identity, pe }: Sections): TablesUpdate<'students'> {
  const patch: TablesUpdate<'students'> = {};
  if (identity) {
    for (const key of NAMES) patch[key] = form[key].trim();
    for (const key of OPTIONAL) patch[key] = form[key].trim() || null;
    patch.gender = form.gender;
    patch.class_id = form.class_id;
  }
  if (pe) patch.pe_profile = { ...form.pe, regime: form.pe.regime?.trim() || null };
  return patch;
}

/**
 * childPatch doesn't refuse a blank name, so this has to be asked before saving.
 */
export const isNamed = ({ first_name, last_name }: ChildForm) =>
  first_name.trim() !== '' && last_name.trim() !== '';
