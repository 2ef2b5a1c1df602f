export { AlbumTimelineScreen as default } from '@/moments/AlbumTimelineScreen';
