import { useSubscription } from '@/core/realtime/useSubscription';
import { retainSportsPrices } from './sportsPrices';
import { useSportsMarketPricesWS } from './useSportsMarketPricesWS';

const retain = (list: string) => retainSportsPrices(list.split(','));

/**
 * Live prices for a screen above the tabs. While the bet slip covers it the last ones stay: those of the games' records
 * are older.
 */
export function usePagePrices(tokenIds: readonly string[], isInFront: boolean): void {
  useSportsMarketPricesWS({ tokenIds, enabled: isInFront });
  useSubscription(tokenIds.join(','), retain);
}
