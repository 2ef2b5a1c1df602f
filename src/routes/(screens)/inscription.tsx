export { InscriptionScreen as default } from '@/enrolment/InscriptionScreen';
