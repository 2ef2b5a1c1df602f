export { AlbumNewScreen as default } from '@/moments/AlbumNewScreen';
