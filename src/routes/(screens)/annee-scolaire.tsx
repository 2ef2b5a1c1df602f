export { AnneeScolaireScreen as default } from '@/settings/AnneeScolaireScreen';
