import { useAuthStore } from '@/core/auth/authStore';
import { predictionPriceHistoryQueryKey } from '@/core/markets/priceHistory';
import { PREDICTION_POSITIONS_QUERY_KEY } from '@/core/positions/fetchPredictionPositions';
import type { PolymarketPositionRecord } from '@/core/positions/positionRecords';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import { queryClient } from '@/core/query/queryClient';
import { noteOwner } from '@/core/session/owner';

/** The backend answers for this many tokens at once. */
const TOKENS_PER_CALL = 20;
const INTERVAL = '1w';

/** Reads a week of prices for everything that the managed account is known to hold. It waits for nothing. */
export function prefetchPnlData(): void {
  const address = useAuthStore.getState().user?.polymarketProxyAddress;
  const held = queryClient.getQueryData<PolymarketPositionRecord[]>([
    PREDICTION_POSITIONS_QUERY_KEY,
    'polymarket',
    'v1',
    address,
  ]);
  const tokenIds = (address ? (held ?? []) : []).flatMap(({ tokenId, size = 0, redeemable }) =>
    tokenId && size > 0 && !redeemable ? tokenId : [],
  );
  const owner = noteOwner();
  for (let start = 0; start < tokenIds.length; start += TOKENS_PER_CALL) {
    getPredictionsClient()
      .getBatchPriceHistory({ tokenIds: tokenIds.slice(start, start + TOKENS_PER_CALL), interval: INTERVAL })
      .then((histories) => {
        if (!owner.isCurrent()) return;
        for (const [tokenId, history] of Object.entries(histories)) {
          queryClient.setQueryData(predictionPriceHistoryQueryKey(tokenId, INTERVAL), history);
        }
      })
      // The screen reads for itself what is missing.
      .catch(() => undefined);
  }
}
