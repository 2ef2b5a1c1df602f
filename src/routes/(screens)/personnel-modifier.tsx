export { PersonnelModifierScreen as default } from '@/staff/PersonnelModifierScreen';
