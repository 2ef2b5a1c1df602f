export { PickupScanScreen as default } from '@/attendance/PickupScanScreen';
