export { ParentGalerieScreen as default } from '@/moments/ParentGalerieScreen';
