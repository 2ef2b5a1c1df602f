export { PersonnelScreen as default } from '@/staff/PersonnelScreen';
