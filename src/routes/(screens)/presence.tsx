import { unbuilt } from '@/homes/unbuilt';

export default unbuilt('presence.title');
