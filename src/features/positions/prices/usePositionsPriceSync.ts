import { useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { cleanTokenIds } from '@/core/realtime/marketChannel/polymarketWs';
import { followPositionPrices } from './positionPriceFeed';

/** Keeps the live prices of the tokens while the calling screen shows them. `usePositionLivePrice` reads one. */
export function usePositionsPriceSync(tokenIds: readonly (string | undefined)[], enabled = true): void {
  const cache = useQueryClient();
  // As one text, so that a list in another order is no other list.
  const wanted = enabled ? cleanTokenIds(tokenIds).sort().join(',') : '';
  useEffect(() => {
    if (!wanted) return;
    const stop = followPositionPrices(wanted.split(','), cache);
    // Not at once: the next list, which follows in this moment, keeps the prices that it shares with this one.
    return () => void Promise.resolve().then(stop);
  }, [wanted, cache]);
}
