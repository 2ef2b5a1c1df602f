import { isDirection, isParent } from '@/session/roles';

/** Stacked screens by the last part of their path. */
export const DIRECTION_ONLY_SCREENS = [
  'annee-scolaire',
  'cantine-menu',
  'directeur-a-apporter',
  'directeur-messagerie',
  'directeur-messagerie-chat',
  'dossiers-moderation',
  'facturation',
  'facturation-auto',
  'facturation-config',
  'facturation-declarations',
  'facturation-familles',
  'facturation-historique',
  'facturation-nouvelle',
  'facturation-paiement',
  'facturation-relances',
  'garde',
  'inscription-center',
  'parametres-a-apporter',
  'parametres-annee-scolaire',
  'parametres-cantine',
  'parametres-creche',
  'parametres-garde',
  'parametres-reductions',
  'parents',
  'personnel',
  'personnel-affectations',
  'personnel-ajouter',
  'personnel-annuaire',
  'personnel-modifier',
  'staff-pointage',
  'staff-pointage-detail',
];

export const STAFF_ONLY_SCREENS = [
  'annonce-new',
  'journal-form',
  'journal-group',
  'moment-new',
  'prof-a-apporter',
  'signaler-apporter',
  'sieste',
];

export const PARENT_ONLY_SCREENS = ['parent-a-apporter'];

/** Keeps people from screens that are not for them; what they may read, the backend decides. */
export function mayOpen(role: string, screen: string): boolean {
  if (role === '') return true;
  if (DIRECTION_ONLY_SCREENS.includes(screen)) return isDirection(role);
  if (STAFF_ONLY_SCREENS.includes(screen)) return !isParent(role);
  return !PARENT_ONLY_SCREENS.includes(screen) || isParent(role);
}
