/** The rounds' public index. Nothing that loads with the app may import it: it brings every screen's parts. */

export {
  ASSET_METADATA,
  CATEGORY_COLORS,
  CATEGORY_LABELS,
  DEFAULT_BET_PRESETS,
  getPriceSourceFromResolution,
} from '@/core/rounds/assetMetadata';
export { getAssetData, getCurrentMarket, getUpcomingMarkets } from '@/core/rounds/groupedCatalog';
export { useUpOrDownMarket, useUpOrDownMarkets } from '@/core/rounds/roundQueries';
export {
  useAssetTimeframeSelection,
  useBetInput,
  useSelectedAsset,
  useSelectedTimeframe,
  useUpOrDownStore,
} from '@/core/rounds/roundStore';
export { useUpOrDownPriceHistory } from '@/core/rounds/useUpOrDownPriceHistory';
export { LivelineRealtimeChart } from './chart/LivelineRealtimeChart';
export { UpDownGridCard } from './list/UpDownGridCard';
export { UpOrDownListScreen } from './list/UpOrDownListScreen';
export { getUpOrDownBookmarkId, useUpOrDownBookmarks } from './list/useUpOrDownBookmarks';
export { upOrDownWS } from './live/upOrDownWS';
export { useUpOrDownMarkPrices } from './live/useUpOrDownMarkPrices';
export { useUpOrDownRoundCatalog } from './live/useUpOrDownRoundCatalog';
export { useUpOrDownWebSocket } from './live/useUpOrDownWebSocket';
export { usePlaceUpOrDownBet } from './orders/usePlaceUpOrDownBet';
export { useRealtimePriceBuffer } from './priceBuffer/useRealtimePriceBuffer';
export { MarketRoundNavigator } from './rail/MarketRoundNavigator';
export { BetBar } from './round/BetBar';
export { MarketDetailTopBar } from './round/MarketDetailTopBar';
export { MarketLiveConsole } from './round/MarketLiveConsole';
export { PendingOrderStatusCard } from './round/PendingOrderStatusCard';
export { PositionBar } from './round/PositionBar';
