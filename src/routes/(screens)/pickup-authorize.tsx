export { PickupAuthorizeScreen as default } from '@/attendance/PickupAuthorizeScreen';
