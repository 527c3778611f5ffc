import { useAuth } from '@/core/auth/AuthProvider';
import { useMinute } from '@/core/markets/useMinute';
import { findChainKey } from '@/features/deposit/entry/depositDestinations';
import { toAssetKey } from '../convert/convertibleAssets';
import { departureOf, useLandings } from './landings';
import { findVenue } from './nameTransfer';
import { useUnsettledTransfers } from './unsettledTransfers';

/** By asset key, in whole units. */
type Amounts = Readonly<Record<string, number>>;

export interface AssetsUnderWay {
  /** What has left the person's own wallets, or may have, and comes back if it can't be delivered. */
  underWay: Amounts;
  /** What transfers have brought to these wallets, less what they have taken from there for good. */
  brought: Amounts;
  /** The keys of the assets that a withdrawal is bringing, or whose latest balance may be from before a transfer. */
  unsettled: ReadonlySet<string>;
  /** When the latest of all this began or ended, by the server's clock. */
  changedAt: number;
}

/** By then, balances have been read anew. */
export const BALANCES_READ_MS = 30_000;

const keyOf = (chainId: number, currency: string) => toAssetKey(findChainKey(chainId) ?? '', currency);

/** What transfers change in the person's own wallets. Undefined until it has been read. */
export function useAssetsUnderWay(): AssetsUnderWay | undefined {
  const wallet = useAuth().user?.bnbWallet ?? '';
  const now = useMinute();
  const transfers = useUnsettledTransfers();
  const landings = useLandings((state) => state.landings);
  if (!transfers) return undefined;
  const underWay: Record<string, number> = {};
  const brought: Record<string, number> = {};
  const add = (amounts: Record<string, number>, key: string, amount: number) => {
    amounts[key] = (amounts[key] ?? 0) + amount;
  };
  const unsettled = new Set<string>();
  for (const { destinationChainId, destinationCurrency, recipient, end, ...transfer } of transfers) {
    const { originChainId, originCurrency, user, label, requestId = '' } = transfer;
    if (!end && !findVenue(destinationChainId, recipient, wallet)) {
      unsettled.add(keyOf(destinationChainId, destinationCurrency));
    }
    const isGone = landings[departureOf(requestId)] !== undefined;
    if (end === 'refunded' || isGone || !label || findVenue(originChainId, user, wallet)) continue;
    add(underWay, keyOf(originChainId, originCurrency), Number(label.amount));
  }
  for (const { chainId, currency, recipient, amount, at } of Object.values(landings)) {
    if (findVenue(chainId, recipient, wallet)) continue;
    add(brought, keyOf(chainId, currency), amount);
    if (amount < 0 && now - at < BALANCES_READ_MS) unsettled.add(keyOf(chainId, currency));
  }
  const times = [
    ...transfers.map(({ startedAt }) => startedAt),
    ...Object.values(landings).map(({ at }) => at),
  ];
  return { underWay, brought, unsettled, changedAt: Math.max(0, ...times) };
}
