import { unbuilt } from '@/homes/unbuilt';

export default unbuilt('profil.ficheSante');
