export { AProposScreen as default } from '@/homes/AProposScreen';
