import { PickerPieces } from '@/features/assets/PickerPieces';
import { GalleryScreen } from '@/ui/gallery/GalleryScreen';
import type { GallerySection } from '@/ui/gallery/sections';

/** What features show in the gallery: the kit itself can't reach them. */
const featureSections: readonly GallerySection[] = [
  { id: 'pickers', title: 'Token pickers', Pieces: PickerPieces },
];

export function AppGallery() {
  return <GalleryScreen moreSections={featureSections} />;
}
