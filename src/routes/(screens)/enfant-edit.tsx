import { unbuilt } from '@/homes/unbuilt';

export default unbuilt('tabs.enfants');
