export { ParentAApporterScreen as default } from '@/communication/ParentAApporterScreen';
