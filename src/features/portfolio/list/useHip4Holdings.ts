import { type QueryKey, useQueryClient } from '@tanstack/react-query';
import { useHyperliquidSpotBalances } from '@/core/assets/hyperliquid/useHyperliquidSpotBalances';
import { useSpotMarkets } from '@/core/hyperliquid/marketData/spotQueries';
import { hyperliquidKeys } from '@/core/hyperliquid/queryKeys';
import { userSpotStateQueryKey } from '@/core/hyperliquid/userState/keys';
import { useUserSpotState } from '@/core/hyperliquid/userState/queries';
import type { PredictionOrder } from '@/core/markets/account/openOrders';
import {
  backendHip4EventsQueryKey,
  useBackendAwareHip4Markets,
} from '@/features/hip4/catalog/catalogQueries';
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

interface Hip4Holdings {
  positions: PredictionPosition[];
  orders: PredictionOrder[];
  history: Hip4UserHistory;
  isPending: boolean;
  sources: PortfolioDataSource[];
  /** What has to be read again and again. Nothing for somebody who holds nothing there: the exchange's lists are long. */
  freshKeys: QueryKey[];
  /** Reads the events and the prices again. */
  refetchCatalog(): Promise<unknown>;
}

/** What the person holds and has ordered in Hyperliquid's outcome markets. It is live only while `isActive`. */
export function useHip4Holdings(enabled: boolean, isActive: boolean): Hip4Holdings {
  const { t } = useTranslation();
  const cache = useQueryClient();
  const catalog = useBackendAwareHip4Markets({ enabled });
  const spot = useHyperliquidSpotBalances({ enabled });
  const events = catalog.data;
  const history = useHip4UserHistory(events, { enabled: enabled && isActive });
  useHip4PortfolioRealtime(enabled && isActive ? history.userAddress : undefined);
  // The balances don't say when they could not be read. These are the same reads.
  const ofSpot = { enabled: enabled && history.userAddress !== undefined };
  const reads = [catalog, useUserSpotState(history.userAddress, ofSpot), useSpotMarkets(ofSpot)];
  const sources = reads.map(toDataSource);
  const positions = mapHip4Positions({
    enabled,
    tokens: spot.hyperliquidSpotTokens,
    events,
    lockedSharesMap: buildHip4LockedSharesMap(history.openOrders, enabled),
    t,
  });
  const prices = hyperliquidKeys.spotMarkets();
  return {
    positions,
    orders: mapHip4OpenOrders(history.openOrders, events, enabled),
    history,
    isPending: enabled && (spot.isLoading || isAwaited(catalog)),
    sources,
    freshKeys:
      positions.length > 0 || sources.some(({ error }) => error)
        ? [backendHip4EventsQueryKey(), prices, userSpotStateQueryKey(history.userAddress)]
        : [],
    refetchCatalog: () =>
      Promise.all([catalog.refetch(), cache.refetchQueries({ queryKey: prices, type: 'active' })]),
  };
}
