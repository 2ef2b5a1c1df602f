export { PickupManualScreen as default } from '@/attendance/PickupManualScreen';
