export { CantineMenuScreen as default } from '@/bookings/CantineMenuScreen';
