export { FacturationAutoScreen as default } from '@/billing/FacturationAutoScreen';
