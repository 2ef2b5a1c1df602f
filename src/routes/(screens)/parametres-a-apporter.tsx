export { ParametresAApporterScreen as default } from '@/communication/ParametresAApporterScreen';
