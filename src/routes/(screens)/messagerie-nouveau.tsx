export { MessagerieNouveauScreen as default } from '@/communication/MessagerieNouveauScreen';
