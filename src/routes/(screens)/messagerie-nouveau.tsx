import { unbuilt } from '@/homes/unbuilt';

export default unbuilt('messagerie.newTitle');
