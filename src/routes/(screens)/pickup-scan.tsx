import { unbuilt } from '@/homes/unbuilt';

export default unbuilt('pickup.scanTitle');
