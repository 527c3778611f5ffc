export { GalleryRoute as default } from '@/shell/GalleryRoute';
