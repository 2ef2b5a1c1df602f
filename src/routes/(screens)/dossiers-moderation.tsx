export { DossiersModerationScreen as default } from '@/enrolment/DossiersModerationScreen';
