export { MessagerieTab as default } from '@/communication/MessagerieInboxScreen';
