import { unbuilt } from '@/homes/unbuilt';

export default unbuilt('annonces.title');
