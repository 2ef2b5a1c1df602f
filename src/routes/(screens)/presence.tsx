export { PresenceScreen as default } from '@/attendance/PresenceScreen';
