export { StaffPointageScreen as default } from '@/staff/StaffPointageScreen';
