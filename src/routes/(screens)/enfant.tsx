export { EnfantScreen as default } from '@/children/EnfantScreen';
