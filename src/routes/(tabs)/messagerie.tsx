import { unbuiltTab } from '@/homes/unbuilt';

export default unbuiltTab('messagerie.title');
