export { PlaceholderScreen as default } from '@/homes/PlaceholderScreen';
