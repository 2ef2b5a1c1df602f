export { FacturationScreen as default } from '@/billing/FacturationScreen';
