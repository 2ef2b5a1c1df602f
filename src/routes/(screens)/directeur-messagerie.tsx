export { DirecteurMessagerieScreen as default } from '@/communication/DirecteurMessagerieScreen';
