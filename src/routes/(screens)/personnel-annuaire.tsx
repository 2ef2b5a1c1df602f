export { PersonnelAnnuaireScreen as default } from '@/staff/PersonnelAnnuaireScreen';
