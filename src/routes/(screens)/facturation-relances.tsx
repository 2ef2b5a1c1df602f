export { FacturationRelancesScreen as default } from '@/billing/FacturationRelancesScreen';
