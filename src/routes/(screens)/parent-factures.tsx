export { ParentFacturesScreen as default } from '@/billing/ParentFacturesScreen';
