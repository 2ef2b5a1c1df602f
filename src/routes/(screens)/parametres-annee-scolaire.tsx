export { ParametresAnneeScolaireScreen as default } from '@/settings/ParametresAnneeScolaireScreen';
