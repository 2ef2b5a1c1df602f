export { AnnonceNewScreen as default } from '@/communication/AnnonceNewScreen';
