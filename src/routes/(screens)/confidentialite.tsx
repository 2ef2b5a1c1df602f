export { ConfidentialiteScreen as default } from '@/homes/ConfidentialiteScreen';
