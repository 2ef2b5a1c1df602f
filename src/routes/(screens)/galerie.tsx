export { GalerieScreen as default } from '@/moments/GalerieScreen';
