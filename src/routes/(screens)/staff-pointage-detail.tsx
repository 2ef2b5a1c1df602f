export { StaffPointageDetailScreen as default } from '@/staff/StaffPointageDetailScreen';
