export { DirecteurMessagerieChatScreen as default } from '@/communication/DirecteurMessagerieChatScreen';
