export { DirecteurAApporterScreen as default } from '@/communication/DirecteurAApporterScreen';
