import { useHyperliquidSpotBalances } from '@/core/assets/hyperliquid/useHyperliquidSpotBalances';
import { useSpotMarkets } from '@/core/hyperliquid/marketData/spotQueries';
import { useUserSpotState } from '@/core/hyperliquid/userState/queries';
import type { PredictionOrder } from '@/core/markets/account/openOrders';
import { useBackendAwareHip4Markets } from '@/features/hip4/catalog/catalogQueries';
import {
  buildHip4LockedSharesMap,
  mapHip4OpenOrders,
  mapHip4Positions,
} from '@/features/positions/snapshot/hip4Positions';
import type { PredictionPosition } from '@/features/positions/snapshot/predictionPosition';
import { useTranslation } from '@/ui/language';
import type { PortfolioDataSource } from '../data/portfolioDataStatus';
import { useHip4PortfolioRealtime } from '../hip4History/useHip4PortfolioRealtime';
import { type Hip4UserHistory, useHip4UserHistory } from '../hip4History/useHip4UserHistory';
import { isAwaited, toDataSource } from './readState';

export interface Hip4Holdings {
  positions: PredictionPosition[];
  orders: PredictionOrder[];
  history: Hip4UserHistory;
  isPending: boolean;
  sources: PortfolioDataSource[];
  /** Whether the event is still listed, so that it can be opened. */
  hasEvent(eventId: string): boolean;
  refetchCatalog(): Promise<unknown>;
}

/** What the person holds and has ordered in Hyperliquid's outcome markets. It is live only while `isActive`. */
export function useHip4Holdings(enabled: boolean, isActive: boolean): Hip4Holdings {
  const { t } = useTranslation();
  const catalog = useBackendAwareHip4Markets({ enabled });
  const spot = useHyperliquidSpotBalances({ enabled });
  const events = catalog.data;
  const history = useHip4UserHistory(events, { enabled });
  useHip4PortfolioRealtime(enabled && isActive ? history.userAddress : undefined);
  // The balances don't say when they could not be read. These are the same reads.
  const ofSpot = { enabled: enabled && history.userAddress !== undefined };
  const reads = [catalog, useUserSpotState(history.userAddress, ofSpot), useSpotMarkets(ofSpot)];
  return {
    positions: mapHip4Positions({
      enabled,
      tokens: spot.hyperliquidSpotTokens,
      events,
      lockedSharesMap: buildHip4LockedSharesMap(history.openOrders, enabled),
      t,
    }),
    orders: mapHip4OpenOrders(history.openOrders, events, enabled),
    history,
    isPending: enabled && (spot.isLoading || isAwaited(catalog)),
    sources: reads.map(toDataSource),
    hasEvent: (eventId) => events?.some(({ id }) => id === eventId) ?? false,
    refetchCatalog: catalog.refetch,
  };
}
