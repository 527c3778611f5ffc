import { AccountPieces } from '@/features/accounts/AccountPieces';
import { PickerPieces } from '@/features/assets/PickerPieces';
import { DockPieces } from '@/features/dock/DockPieces';
import { MarketPieces } from '@/features/market/MarketPieces';
import { NoticePieces } from '@/features/trade/notices/NoticePieces';
import { SetupPieces } from '@/features/trade/setup/SetupPieces';
import { HeaderPieces } from '@/frame/headers/HeaderPieces';
import { GalleryScreen } from '@/ui/gallery/GalleryScreen';
import type { GallerySection } from '@/ui/gallery/sections';

/** What features show in the gallery: the kit itself can't reach them. */
const featureSections: readonly GallerySection[] = [
  { id: 'pickers', title: 'Token pickers', Pieces: PickerPieces },
  { id: 'headers', title: 'Headers', Pieces: HeaderPieces },
  { id: 'accounts', title: 'Prediction accounts', Pieces: AccountPieces },
  { id: 'markets', title: 'Markets', Pieces: MarketPieces },
  { id: 'tradeNotices', title: 'Trade notices', Pieces: NoticePieces },
  { id: 'docks', title: 'Docks', Pieces: DockPieces },
  { id: 'setup', title: 'Trading setup', Pieces: SetupPieces },
];

export function AppGallery() {
  return <GalleryScreen moreSections={featureSections} />;
}
