import { unbuilt } from '@/homes/unbuilt';

export default unbuilt('album.titre');
