import { useSubscription } from '@/core/realtime/useSubscription';
import { normalizePriceAssetIds, priceAssetIdsForToken } from '../identity/priceIdentity';
import type { TokenRecord } from '../identity/tokenIdentity';
import { priceV2Transport } from './priceV2Transport';

/** Keeps these prices live while the screen is shown. Another list with the same members changes nothing. */
export function usePriceAssetSubscription(assetIds: readonly string[], enabled = true): void {
  const ids = enabled ? normalizePriceAssetIds(assetIds).sort() : [];
  useSubscription(ids.join('|'), () => priceV2Transport.subscribe(ids));
}

/** The same for every id under which the prices of these tokens may arrive. */
export function useTokenPriceSubscription(tokens: readonly TokenRecord[], enabled = true): void {
  usePriceAssetSubscription(tokens.flatMap(priceAssetIdsForToken), enabled);
}
