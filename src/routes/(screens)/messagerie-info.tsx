export { MessagerieInfoScreen as default } from '@/communication/MessagerieInfoScreen';
