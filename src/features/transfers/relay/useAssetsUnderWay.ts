import { useAuth } from '@/core/auth/AuthProvider';
import { findChainKey } from '@/features/deposit/entry/depositDestinations';
import { toAssetKey } from '../convert/convertibleAssets';
import { useLandings } from './landings';
import { findVenue } from './nameTransfer';
import { useUnsettledTransfers } from './unsettledTransfers';

export interface AssetsUnderWay {
  /**
   * By asset key, in whole units: what has left the person's own wallets, and comes back if it can't be delivered, less
   * what they have withdrawn to them.
   */
  balance: Readonly<Record<string, number>>;
  /** The keys of the assets that a withdrawal is bringing. */
  arriving: ReadonlySet<string>;
}

const keyOf = (chainId: number, currency: string) => toAssetKey(findChainKey(chainId) ?? '', currency);

/** What transfers change in the person's own wallets. Undefined until it has been read. */
export function useAssetsUnderWay(): AssetsUnderWay | undefined {
  const wallet = useAuth().user?.bnbWallet ?? '';
  const transfers = useUnsettledTransfers();
  const landings = useLandings((state) => state.landings);
  if (!transfers) return undefined;
  const balance: Record<string, number> = {};
  const add = (key: string, amount: number) => {
    balance[key] = (balance[key] ?? 0) + amount;
  };
  const arriving = new Set<string>();
  for (const { destinationChainId, destinationCurrency, recipient, end, ...transfer } of transfers) {
    const { originChainId, originCurrency, user, label } = transfer;
    if (!end && !findVenue(destinationChainId, recipient, wallet)) {
      arriving.add(keyOf(destinationChainId, destinationCurrency));
    }
    if (end === 'refunded' || !label || findVenue(originChainId, user, wallet)) continue;
    add(keyOf(originChainId, originCurrency), Number(label.amount));
  }
  for (const { chainId, currency, recipient, amount } of Object.values(landings)) {
    if (!findVenue(chainId, recipient, wallet)) add(keyOf(chainId, currency), -amount);
  }
  return { balance, arriving };
}
