export { NotificationsScreen as default } from '@/communication/NotificationsScreen';
