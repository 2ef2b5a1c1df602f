export { SignalerApporterScreen as default } from '@/communication/SignalerApporterScreen';
