import { useAuth } from '@/core/auth/AuthProvider';
import { findChainKey } from '@/features/deposit/entry/depositDestinations';
import { toAssetKey } from '../convert/convertibleAssets';
import { findVenue } from './nameTransfer';
import { useUnsettledTransfers } from './unsettledTransfers';

/**
 * By asset key, in whole units: what has left the person's own wallets, and comes back if it can't be delivered. Undefined
 * until it has been read.
 */
export function useAssetsUnderWay(): Readonly<Record<string, number>> | undefined {
  const wallet = useAuth().user?.bnbWallet ?? '';
  const transfers = useUnsettledTransfers();
  if (!transfers) return undefined;
  const underWay: Record<string, number> = {};
  for (const { originChainId, originCurrency, user, label, end } of transfers) {
    if (end === 'refunded' || !label || findVenue(originChainId, user, wallet)) continue;
    const key = toAssetKey(findChainKey(originChainId) ?? '', originCurrency);
    underWay[key] = (underWay[key] ?? 0) + Number(label.amount);
  }
  return underWay;
}
