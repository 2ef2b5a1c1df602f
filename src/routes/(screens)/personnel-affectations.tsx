export { GroupesScreen as default } from '@/staff/GroupesScreen';
