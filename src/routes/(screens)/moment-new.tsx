import { unbuilt } from '@/homes/unbuilt';

export default unbuilt('moments.new.title');
