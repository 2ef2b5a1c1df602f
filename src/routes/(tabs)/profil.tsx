export { ProfilScreen as default } from '@/settings/ProfilScreen';
