/*
 * Derives from a family's file what is shown of it: the look of its state, whether a decision is
 * still open, and the papers sent in. These are pure functions of the row and ask only for the
 * columns they read.
 */
import type { fetchAllDossiers } from '@/data/enrolment';
import type { Answered } from '@/data/result';
import { T } from '@/theme/tokens';

export type Dossier = Answered<typeof fetchAllDossiers>[number];

/**
 * `as const` keeps the labels as literal translation keys. The first two states share a label and
 * differ in colour and icon.
 */
const STATES = {
  soumis: { label: 'inscription.dossierEnCours', color: T.orange, icon: 'time-outline' },
  en_verification: { label: 'inscription.dossierEnCours', color: T.blue, icon: 'eye-outline' },
  correction_demandee: {
    label: 'inscription.correctionDemandee',
    color: T.red,
    icon: 'alert-circle-outline',
  },
  valide: { label: 'inscription.dossierValide', color: T.green, icon: 'checkmark-circle-outline' },
  refuse: {
    label: 'inscription.dossierRefuse',
    color: T.placeholder,
    icon: 'close-circle-outline',
  },
} as const;

/**
 * The cast only satisfies the compiler; a status without an entry falls back to the look of
 * 'soumis'.
 */
export const dossierState = ({ status }: Pick<Dossier, 'status'>) =>
  STATES[status as keyof typeof STATES] ?? STATES.soumis;

/** It waits for the direction; on the others nothing is left to decide. */
export const isOpen = ({ status }: Pick<Dossier, 'status'>) =>
  ['soumis', 'en_verification', 'correction_demandee'].includes(status);

/**
 * Sets the order of the named papers and, through `Papers`, the columns a caller must supply.
 */
const PAPERS = [
  ['doc_carnet_sante', 'inscription.carnetSante'],
  ['doc_carte_identite', 'inscription.carteIdentite'],
  ['doc_certificat_naissance', 'inscription.certificatNaissance'],
  ['doc_photo_enfant', 'inscription.photoEnfant'],
] as const;

type Papers = Pick<Dossier, (typeof PAPERS)[number][0] | 'doc_autres'>;

/** What the family has sent in. Further papers are told apart by their place. */
export const papersOf = (dossier: Papers) =>
  [
    ...PAPERS.map(([column, label]) => ({ label, place: null, stored: dossier[column] })),
    ...(dossier.doc_autres ?? []).map((stored, index) => ({
      label: 'inscription.autresDocuments' as const,
      place: index + 1,
      stored,
    })),
  ].flatMap(({ stored, ...paper }) => (stored ? [{ ...paper, stored }] : []));
export type Paper = ReturnType<typeof papersOf>[number];
