export { AnnonceDetailScreen as default } from '@/communication/AnnonceDetailScreen';
