export { PersonnelAjouterScreen as default } from '@/staff/PersonnelAjouterScreen';
