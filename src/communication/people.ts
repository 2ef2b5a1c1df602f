/*
 * Turns a person's record into what is shown of them: name, role, picture and initials. The result
 * depends on who is looking: a parent sees members of the direction under the school's name and
 * logo, while everybody else appears as themselves. Role names are free text, so they are matched
 * by parts of words before being translated.
 */
import { useCallback } from 'react';
import { useTranslation } from 'react-i18next';

import { t as translate } from '@/i18n';
import { fold } from '@/i18n/fold';
import { isDirectionRoleName, isParent } from '@/session/roles';
import { useAuth } from '@/session/useAuth';
import { directionServiceKey, initialsOf, nameOf, schoolInitials, useSchoolBrand } from '@/ui';

type Person = {
  first_name: string | null;
  last_name: string | null;
  avatar_url: string | null;
  role_name: string | null;
};

export type Face = {
  name: string;
  role: string;
  uri: string | null;
  initials: string;
  /**
   * A logo has to be seen whole, while a portrait may be cropped to fill its frame.
   */
  fit: 'cover' | 'contain';
};

/**
 * The first part found inside the folded role wins, so order matters when a role contains two of
 * them. New parts must be spelled the way fold returns text. 'direct' covers both "directeur" and
 * "directrice".
 */
const ROLES = [
  ['parent', 'messagerie.parent'],
  ['direct', 'home.directeur'],
  ['enseignant', 'home.enseignant'],
  ['secretaire', 'home.secretaire'],
  ['comptable', 'home.comptable'],
  ['educateur', 'common.roleEducateur'],
  ['educatrice', 'common.roleEducatrice'],
] as const;

/** In the interface language; a role that the app does not know reads as the school wrote it. */
export function roleInWords(role: string | null | undefined): string {
  const known = ROLES.find(([part]) => fold(role).includes(part));
  return known ? translate(known[1]) : (role ?? '');
}

/** How the other side of a conversation looks: to parents, direction and office are the school. */
export function useFaces(): (person: Person) => Face {
  const { t } = useTranslation();
  // Selects a boolean rather than the profile, so other changes to the profile do not render
  // again. Without a profile the role is tested as an empty string.
  const parent = useAuth(({ profile }) => isParent(profile?.role_name ?? ''));
  const brand = useSchoolBrand();
  // The function changes only with the viewer's role, the brand or the language, so callers can
  // list it as a dependency.
  return useCallback(
    (person) => {
      if (parent && isDirectionRoleName(person.role_name)) {
        // The translated word stands in until the brand is there, and the initials are taken from
        // whichever name was used.
        const name = brand?.name ?? t('messagerie.grpDirection');
        return {
          name,
          role: t(directionServiceKey(person.role_name)),
          uri: brand?.logo_url ?? null,
          initials: schoolInitials(name),
          fit: 'contain',
        };
      }
      return {
        name: nameOf(person),
        role: roleInWords(person.role_name),
        uri: person.avatar_url,
        initials: initialsOf(person).toUpperCase(),
        fit: 'cover',
      };
    },
    [parent, brand, t],
  );
}
