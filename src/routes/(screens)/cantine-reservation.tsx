export { CantineReservationScreen as default } from '@/bookings/CantineReservationScreen';
