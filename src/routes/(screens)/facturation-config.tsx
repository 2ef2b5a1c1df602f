export { FacturationConfigScreen as default } from '@/billing/FacturationConfigScreen';
