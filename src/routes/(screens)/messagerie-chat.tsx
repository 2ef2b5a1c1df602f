export { MessagerieChatScreen as default } from '@/communication/MessagerieChatScreen';
