export { ParentGardeScreen as default } from '@/bookings/ParentGardeScreen';
