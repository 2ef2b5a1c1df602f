export { ParametresCantineScreen as default } from '@/bookings/ParametresCantineScreen';
