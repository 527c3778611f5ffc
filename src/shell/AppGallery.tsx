import { AccountPieces } from '@/features/accounts/AccountPieces';
import { PickerPieces } from '@/features/assets/PickerPieces';
import { AssistantPieces } from '@/features/assistant/cards/AssistantPieces';
import { RefundPieces } from '@/features/deposit/refund/RefundPieces';
import { DockPieces } from '@/features/dock/DockPieces';
import { MarketPieces } from '@/features/market/MarketPieces';
import { PortfolioPieces } from '@/features/portfolio/header/PortfolioPieces';
import { RailPieces } from '@/features/positions/rail/RailPieces';
import { PostPieces } from '@/features/posts/card/PostPieces';
import { SharePieces } from '@/features/share/draw/SharePieces';
import { TradeNoticePieces } from '@/features/trade/notices/TradeNoticePieces';
import { SetupPieces } from '@/features/trade/setup/SetupPieces';
import { TradePieces } from '@/features/trade/TradePieces';
import { TransferKitPieces } from '@/features/transfers/kit/TransferKitPieces';
import { HeaderPieces } from '@/frame/headers/HeaderPieces';
import { GalleryScreen } from '@/ui/gallery/GalleryScreen';
import type { GallerySection } from '@/ui/gallery/sections';
import { TrackerPieces } from './bridge/TrackerPieces';
import { UpdatePieces } from './updates/UpdatePieces';

/** What features show in the gallery: the kit itself can't reach them. */
const featureSections: readonly GallerySection[] = [
  { id: 'pickers', title: 'Token pickers', Pieces: PickerPieces },
  { id: 'headers', title: 'Headers', Pieces: HeaderPieces },
  { id: 'accounts', title: 'Prediction accounts', Pieces: AccountPieces },
  { id: 'portfolio', title: 'Portfolio', Pieces: PortfolioPieces },
  { id: 'markets', title: 'Markets', Pieces: MarketPieces },
  { id: 'tradeNotices', title: 'Trade notices', Pieces: TradeNoticePieces },
  { id: 'docks', title: 'Docks', Pieces: DockPieces },
  { id: 'trade', title: 'Trade modal', Pieces: TradePieces },
  { id: 'positions', title: 'Positions', Pieces: RailPieces },
  { id: 'setup', title: 'Trading setup', Pieces: SetupPieces },
  { id: 'refund', title: 'Refunds', Pieces: RefundPieces },
  { id: 'transferKit', title: 'Transfers', Pieces: TransferKitPieces },
  { id: 'posts', title: 'Social posts', Pieces: PostPieces },
  { id: 'shareCards', title: 'Shared cards', Pieces: SharePieces },
  { id: 'assistant', title: 'Assistant', Pieces: AssistantPieces },
  { id: 'trackers', title: 'Trackers', Pieces: TrackerPieces },
  { id: 'updates', title: 'Updates', Pieces: UpdatePieces },
];

export function AppGallery() {
  return <GalleryScreen moreSections={featureSections} />;
}
