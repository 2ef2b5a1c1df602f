export { HomeTab as default } from '@/homes/HomeTab';
