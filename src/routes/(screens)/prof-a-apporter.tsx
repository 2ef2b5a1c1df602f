export { ProfAApporterScreen as default } from '@/communication/ProfAApporterScreen';
