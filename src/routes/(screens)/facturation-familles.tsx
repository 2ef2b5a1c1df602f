export { FacturationFamillesScreen as default } from '@/billing/FacturationFamillesScreen';
