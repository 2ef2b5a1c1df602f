export { PickupHistoryScreen as default } from '@/attendance/PickupHistoryScreen';
