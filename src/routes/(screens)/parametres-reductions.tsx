export { ParametresReductionsScreen as default } from '@/billing/ParametresReductionsScreen';
