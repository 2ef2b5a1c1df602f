export { ParametresCrecheScreen as default } from '@/settings/ParametresCrecheScreen';
