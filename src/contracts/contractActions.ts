import type { ContractStatus } from '@/data/contracts';

export type ContractAction =
  'sign' | 'open' | 'send' | 'upload' | 'regenerate' | 'remind' | 'cancel' | 'reactivate';

const FOR_STAFF: Record<ContractStatus, ContractAction[]> = {
  genere: ['open', 'send', 'upload', 'regenerate', 'remind', 'cancel'],
  envoye: ['open', 'upload', 'regenerate', 'remind', 'cancel'],
  signe: ['open', 'cancel'],
  signe_papier: ['open', 'cancel'],
  refuse: ['open', 'regenerate', 'cancel'],
  annule: ['open', 'reactivate'],
};

/** What somebody may do with a contract, in the order in which it is offered. */
export function contractActions(status: ContractStatus, isParent: boolean): ContractAction[] {
  if (!isParent) return FOR_STAFF[status];
  return status === 'genere' || status === 'envoye' ? ['sign', 'open'] : ['open'];
}
