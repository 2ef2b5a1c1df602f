export { GardeScreen as default } from '@/bookings/GardeScreen';
