export { EnfantEditScreen as default } from '@/children/EnfantEditScreen';
