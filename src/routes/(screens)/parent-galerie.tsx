import { unbuilt } from '@/homes/unbuilt';

export default unbuilt('search.items.galerie');
