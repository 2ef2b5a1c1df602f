export { PointageScreen as default } from '@/attendance/PointageScreen';
