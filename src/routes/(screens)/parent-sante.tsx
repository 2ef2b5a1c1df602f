export { ParentSanteScreen as default } from '@/children/ParentSanteScreen';
