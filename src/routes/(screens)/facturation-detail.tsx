export { FacturationDetailScreen as default } from '@/billing/FacturationDetailScreen';
