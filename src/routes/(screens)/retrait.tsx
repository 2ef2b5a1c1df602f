export { RetraitHubScreen as default } from '@/attendance/RetraitHubScreen';
