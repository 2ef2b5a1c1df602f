export { ParentsScreen as default } from '@/children/ParentsScreen';
