export { InscriptionCenterScreen as default } from '@/enrolment/InscriptionCenterScreen';
