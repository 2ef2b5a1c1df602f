export { EnfantsTab as default } from '@/children/EnfantsTab';
