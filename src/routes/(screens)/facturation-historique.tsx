export { FacturationHistoriqueScreen as default } from '@/billing/FacturationHistoriqueScreen';
