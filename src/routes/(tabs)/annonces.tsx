export { AnnoncesScreen as default } from '@/communication/AnnoncesScreen';
