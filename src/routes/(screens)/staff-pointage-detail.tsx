import { unbuilt } from '@/homes/unbuilt';

export default unbuilt('pointageStaff.detailTitre');
