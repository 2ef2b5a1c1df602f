export { ParentMenuScreen as default } from '@/bookings/ParentMenuScreen';
