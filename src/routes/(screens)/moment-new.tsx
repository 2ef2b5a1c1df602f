export { MomentNewScreen as default } from '@/moments/MomentNewScreen';
