import { useEffect, useState } from 'react';

import { fetchSchoolBrand, type SchoolBrand } from '@/data/school';
import { kindOf } from '@/session/roles';
import { getSchoolId } from '@/session/useAuth';

/** The signed-in person's school, once it is known. */
export function useSchoolBrand(): SchoolBrand | null {
  const [brand, setBrand] = useState<SchoolBrand | null>(null);
  useEffect(() => {
    let drawn = true;
    // Without a profile there is no school id to ask for.
    Promise.resolve()
      .then(() => fetchSchoolBrand(getSchoolId()))
      .then(
        (answer) => drawn && setBrand(answer),
        () => {},
      );
    return () => {
      drawn = false;
    };
  }, []);
  return brand;
}

const STOP_WORDS = new Set(['the', 'les', 'le', 'la', 'de', 'des', 'du', 'et', 'école', 'ecole']);

/** "École Les Petits Lutins" → "PL". */
export function schoolInitials(name: string | null): string {
  const words = (name ?? '')
    .split(/\s+/)
    .filter((word) => word.length > 2 || /^[A-ZÀ-Ý]/.test(word));
  const telling = words.filter((word) => !STOP_WORDS.has(word.toLowerCase()));
  const initials = (telling.length > 0 ? telling : words).slice(0, 2).map((word) => word[0]);
  return initials.join('').toUpperCase() || '?';
}

/** The text that names the service of a member of the direction. */
export function directionServiceKey(title: string | null) {
  const kind = kindOf(title);
  if (kind === 'secretary') return 'home.secretaire';
  if (kind === 'accountant') return 'home.comptable';
  return 'messagerie.grpDirection';
}
