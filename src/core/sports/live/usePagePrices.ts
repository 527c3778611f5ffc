import { useSubscription } from '@/core/realtime/useSubscription';
import { retainSportsPrices } from './sportsPrices';
import { useSportsMarketPricesWS } from './useSportsMarketPricesWS';

/** A bet slip is seldom open for longer. After that a price says no more than the games' records. */
const KEPT_MS = 300_000;

function retainForNow(list: string): () => void {
  const release = retainSportsPrices(list.split(','));
  return () => void setTimeout(release, KEPT_MS);
}

/**
 * Live prices for a screen that stays open while others cover it. For a while the last ones stay: those of the games'
 * records are older.
 */
export function usePagePrices(tokenIds: readonly string[], isInFront: boolean): void {
  useSportsMarketPricesWS({ tokenIds, enabled: isInFront });
  useSubscription(isInFront ? tokenIds.join(',') : '', retainForNow);
}
