import { useAuth } from '@/core/auth/AuthProvider';
import { usePolymarketOrders } from '@/core/trading/orders/usePolymarketOrders';
import { comboQueryKeys } from '@/features/combos/positions/comboQueryKeys';
import { useComboPositions } from '@/features/combos/positions/useComboPositions';
import { usePositionsPriceSync } from '@/features/positions/prices/usePositionsPriceSync';
import { linkOrdersToPositions } from '@/features/positions/scoreboard/linkedOrders';
import { mapComboPositions } from '@/features/positions/snapshot/comboPositions';
import { PREDICTION_POSITIONS_QUERY_KEY } from '@/features/positions/snapshot/fetchPredictionPositions';
import { mapPolymarketPositions } from '@/features/positions/snapshot/predictionPosition';
import { usePredictionPositions } from '@/features/positions/snapshot/usePredictionPositions';
import { useTranslation } from '@/ui/language';
import { shouldFetchPredictionOrders } from '../hip4History/portfolioGates';
import type { PortfolioTab } from '../rows/PortfolioTabs';
import { isAwaited, toDataSource } from './readState';
import { useFreshReads } from './useFreshReads';
import { useHip4Holdings } from './useHip4Holdings';
import type { PortfolioScope } from './usePortfolioScope';

/** The positions and open orders of all venues. `isActive`: the screen is the one that is looked at. */
export function useHoldings(scope: PortfolioScope, isActive: boolean, activeTab: PortfolioTab) {
  const { t } = useTranslation();
  const { isAuthLoading } = useAuth();
  const markets = usePredictionPositions('polymarket', {
    enabled: scope.hasPolymarket,
    staleTime: 15_000,
    refetchInterval: false,
  });
  const combos = useComboPositions({ enabled: scope.hasCombos });
  const polymarketOrders = usePolymarketOrders({
    enabled: markets.isEnabled && shouldFetchPredictionOrders({ isScreenActive: isActive, activeTab }),
    scope: 'portfolio',
  });
  const hip4 = useHip4Holdings(scope.hasHip4, isActive);
  useFreshReads(
    [[PREDICTION_POSITIONS_QUERY_KEY], comboQueryKeys.positionsRoot, ...hip4.freshKeys],
    isActive,
  );

  const positions = [
    ...(scope.hasPolymarket ? mapPolymarketPositions(markets.data ?? [], t) : []),
    ...(scope.hasCombos ? mapComboPositions(combos.data?.positions ?? []) : []),
    ...hip4.positions,
  ];
  const orders = [...(scope.hasPolymarket ? polymarketOrders.orders : []), ...hip4.orders];
  usePositionsPriceSync(
    positions.map(({ platform, tokenId }) => (platform === 'polymarket' ? tokenId : undefined)),
    isActive,
  );

  const sources = [
    // Before the profile is there, nobody knows whether there is an account.
    { loaded: !isAuthLoading, error: false },
    toDataSource(markets),
    toDataSource(combos),
    ...hip4.sources,
  ];
  return {
    positions,
    orders,
    links: linkOrdersToPositions(positions, orders),
    isPending: isAuthLoading || isAwaited(markets) || isAwaited(combos) || hip4.isPending,
    hasFailed: sources.some(({ loaded, error }) => !loaded && error),
    sources,
    polymarketOrders,
    hip4,
    /** Asks only where there is an account to ask for. */
    refetch: () =>
      Promise.all([
        markets.isEnabled && markets.refetch(),
        combos.isEnabled && combos.refetch(),
        markets.isEnabled && polymarketOrders.fetchOrders(),
      ]),
  };
}

export type Holdings = ReturnType<typeof useHoldings>;
