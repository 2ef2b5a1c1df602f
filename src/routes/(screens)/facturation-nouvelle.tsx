export { FacturationNouvelleScreen as default } from '@/billing/FacturationNouvelleScreen';
