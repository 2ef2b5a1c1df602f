export { ProfilEditScreen as default } from '@/settings/ProfilEditScreen';
