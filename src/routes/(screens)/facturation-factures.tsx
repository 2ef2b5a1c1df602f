export { FacturationFacturesScreen as default } from '@/billing/FacturationFacturesScreen';
