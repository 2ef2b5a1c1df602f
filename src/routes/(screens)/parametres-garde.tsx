export { ParametresGardeScreen as default } from '@/bookings/ParametresGardeScreen';
