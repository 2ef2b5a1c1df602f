import type { TFunction } from 'i18next';

/** What a parent tells of the person who is to collect the child. */
export type AuthorizationDraft = {
  /** How the person proves it at the door. */
  method: 'qr' | 'cin';
  name: string;
  relation: Relation;
  otherRelation: string;
  cin: string;
};

const RELATIONS = {
  oncle: 'pickup.oncle',
  tante: 'pickup.tante',
  grand_pere: 'pickup.grandPere',
  grand_mere: 'pickup.grandMere',
  voisin: 'pickup.voisin',
  autre: 'pickup.autre',
} as const;
type Relation = keyof typeof RELATIONS;

export const relationChoices = (t: TFunction) =>
  Object.entries(RELATIONS).map(([id, label]) => ({ id: id as Relation, label: t(label) }));

export const emptyDraft = (method: AuthorizationDraft['method']): AuthorizationDraft => ({
  method,
  name: '',
  relation: 'oncle',
  otherRelation: '',
  cin: '',
});

export const isComplete = ({ method, name, relation, otherRelation, cin }: AuthorizationDraft) =>
  name.trim() !== '' &&
  (relation !== 'autre' || otherRelation.trim() !== '') &&
  (method === 'qr' || cin.trim() !== '');

/** What is stored: the relation in words, and a card's number only where it is to be checked. */
export const columnsOf = (
  { method, name, relation, otherRelation, cin }: AuthorizationDraft,
  t: TFunction,
) => ({
  method,
  authorized_name: name.trim(),
  authorized_relation: relation === 'autre' ? otherRelation.trim() : t(RELATIONS[relation]),
  cin: method === 'cin' ? cin.trim() : null,
});
