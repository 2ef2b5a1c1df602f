export { SiesteScreen as default } from '@/journal/SiesteScreen';
