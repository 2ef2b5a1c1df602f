export { FacturationPaiementScreen as default } from '@/billing/FacturationPaiementScreen';
