export { AlbumScreen as default } from '@/moments/AlbumScreen';
