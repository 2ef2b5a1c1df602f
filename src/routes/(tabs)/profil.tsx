import { unbuiltTab } from '@/homes/unbuilt';

export default unbuiltTab('tabs.profil');
