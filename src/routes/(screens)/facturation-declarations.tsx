export { FacturationDeclarationsScreen as default } from '@/billing/FacturationDeclarationsScreen';
