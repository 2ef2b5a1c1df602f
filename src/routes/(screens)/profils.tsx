export { ProfilsScreen as default } from '@/children/ProfilsScreen';
