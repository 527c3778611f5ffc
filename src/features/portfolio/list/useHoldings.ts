import { type Query, useQueryClient } from '@tanstack/react-query';
import { useAuth } from '@/core/auth/AuthProvider';
import { hyperliquidKeys } from '@/core/hyperliquid/queryKeys';
import { createLinkedPredictionPositionAccountScope } from '@/core/positions/accountScope';
import { mapComboPositions } from '@/core/positions/combos/comboPositions';
import { comboQueryKeys } from '@/core/positions/combos/comboQueryKeys';
import { useComboPositions } from '@/core/positions/combos/useComboPositions';
import { PREDICTION_POSITIONS_QUERY_KEY } from '@/core/positions/fetchPredictionPositions';
import { mapPolymarketPositions } from '@/core/positions/predictionPosition';
import { usePredictionPositions } from '@/core/positions/usePredictionPositions';
import { holdFailure, type Read } from '@/core/query/readState';
import { useFreshReads } from '@/core/query/useFreshReads';
import { getLinkedAccountDisplayLabel } from '@/core/trading/linked/linkedAccountStatus';
import { useLinkedAccounts } from '@/core/trading/linked/linkedAccountStore';
import { usePolymarketOrders } from '@/core/trading/orders/usePolymarketOrders';
import { usePositionsPriceSync } from '@/features/positions/prices/usePositionsPriceSync';
import { linkOrdersToPositions } from '@/features/positions/scoreboard/linkedOrders';
import { useTranslation } from '@/ui/language';
import { useSecondTry } from '../data/useSecondTry';
import { shouldFetchPredictionOrders } from '../hip4History/portfolioGates';
import type { PortfolioTab } from '../rows/PortfolioTabs';
import { useHip4Holdings } from './useHip4Holdings';
import type { PortfolioScope } from './usePortfolioScope';

const POLL_MS = 30_000;

const SOURCES: readonly unknown[] = [
  PREDICTION_POSITIONS_QUERY_KEY,
  comboQueryKeys.positionsRoot[0],
  'polymarket-orders',
  hyperliquidKeys.all[0],
];
const hasFailed = ({ queryKey, state }: Query) => SOURCES.includes(queryKey[0]) && state.status === 'error';

/** The positions and open orders of all venues. `isActive`: the screen is the one that is looked at. */
export function useHoldings(scope: PortfolioScope, isActive: boolean, activeTab: PortfolioTab) {
  const { t } = useTranslation();
  const cache = useQueryClient();
  const { isAuthLoading } = useAuth();
  const markets = usePredictionPositions('polymarket', {
    enabled: scope.hasPolymarket,
    staleTime: 15_000,
    refetchInterval: false,
  });
  const { linked } = scope;
  const { accounts } = useLinkedAccounts();
  const combos = useComboPositions({ enabled: scope.hasPolymarket, address: linked?.accountAddress });
  const heldCombos = combos.data?.positions;
  const polymarketOrders = usePolymarketOrders({
    enabled: markets.isEnabled && shouldFetchPredictionOrders({ isScreenActive: isActive, activeTab }),
    scope: 'portfolio',
  });
  const { orders: marketOrders } = polymarketOrders;
  const hip4 = useHip4Holdings(scope.hasHip4, isActive);
  useFreshReads(
    [[PREDICTION_POSITIONS_QUERY_KEY], comboQueryKeys.positionsRoot, ...hip4.freshKeys],
    isActive,
    POLL_MS,
  );

  // All that is made of the lists stands together: with a hook among it, it would be made anew with every coin's price.
  const comboHolder = linked
    ? createLinkedPredictionPositionAccountScope(linked, getLinkedAccountDisplayLabel(linked, accounts, t))
    : undefined;
  const positions = [
    ...(scope.hasPolymarket ? mapPolymarketPositions(markets.data ?? [], t) : []),
    ...(scope.hasPolymarket ? mapComboPositions(heldCombos ?? [], comboHolder) : []),
    ...hip4.positions,
  ];
  const orders = [...(scope.hasPolymarket ? marketOrders : []), ...hip4.orders];
  const links = linkOrdersToPositions(positions, orders);
  const priced = positions.map(({ platform, tokenId }) => (platform === 'polymarket' ? tokenId : undefined));
  usePositionsPriceSync(priced, isActive);

  const reads: Read[] = [
    // Before the profile is there, nobody knows whether there is an account.
    { data: isAuthLoading ? undefined : true, isError: false },
    holdFailure(markets),
    holdFailure(combos),
    ...hip4.reads,
  ];
  const orderReads = [holdFailure(polymarketOrders), hip4.history.read];
  const toShownRead = useSecondTry([...reads, ...orderReads], isActive, () =>
    cache.refetchQueries({ type: 'active', predicate: hasFailed }),
  );
  return {
    positions,
    orders,
    links,
    /** Those that the positions come from. */
    reads: reads.map(toShownRead),
    orderReads: orderReads.map(toShownRead),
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
