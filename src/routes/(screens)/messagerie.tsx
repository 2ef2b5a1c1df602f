export { MessagerieInboxScreen as default } from '@/communication/MessagerieInboxScreen';
