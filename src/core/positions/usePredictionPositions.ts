/*
 * Serves React components the prediction positions of one account through a react-query cache. The
 * options and the linked-account hooks choose between the managed account, read by its proxy
 * address, and a linked one, whose records are scoped to it before they are cached. That choice
 * also fixes the query key, so readers with equal keys share one fetch and one list. News of
 * redemptions takes a side path: mounted readers of the managed account put a listener in a
 * module-wide set, and the managed fetch finds its listener there, whichever reader started it.
 */
import { useQuery } from '@tanstack/react-query';
import { useEffect, useEffectEvent } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import { noteOwner } from '@/core/session/owner';
import { getLinkedAccountDisplayLabel } from '@/core/trading/linked/linkedAccountStatus';
import {
  useLinkedPredictionAccountStore,
  useLinkedPredictionPortfolioAccount,
  useLinkedPredictionTradingAccount,
} from '@/core/trading/linked/linkedAccountStore';
import type { PendingRedemption } from '@/core/trading/tradingStore';
import { translate } from '@/core/translate';
import {
  createLinkedPredictionPositionAccountScope,
  type ScopedPositionRecord,
  scopePredictionPositions,
} from './accountScope';
import { fetchManagedPortfolioPositions } from './fetchManagedPortfolioPositions';
import { fetchPredictionPositions, PREDICTION_POSITIONS_QUERY_KEY } from './fetchPredictionPositions';

type RedemptionListener = (confirmed: PendingRedemption[]) => void;

interface PredictionPositionsOptions {
  /** Reads the managed account even while the portfolio shows a linked one. */
  managedAccount?: boolean;
  /** Reads the account that new trades use, whatever the portfolio shows. */
  tradingAccount?: boolean;
  enabled?: boolean;
  staleTime?: number;
  /** Only in the foreground. */
  refetchInterval?: number | false;
  refetchOnMount?: boolean | 'always';
  /** Hears of each redemption, once, whose shares have left the managed account. */
  onRedemptionsConfirmed?: RedemptionListener;
}

const TWO_MINUTES_MS = 120_000;

/** All readers of an account share one fetch, which need not be that of the reader who waits for redemptions. */
const redemptionListeners = new Set<RedemptionListener>();
const listeningSince = (previous: ScopedPositionRecord[] | undefined) => ({
  previous,
  // A getter, so the set is read at each access and not when the object is made. It yields the
  // listener that has been in the set longest, so two listening readers are not both told, and
  // undefined when nobody listens.
  get onRedemptionsConfirmed() {
    return redemptionListeners.values().next().value;
  },
});

/** The Polymarket positions of the account that the portfolio shows. `mapPolymarketPositions` makes rows of them. */
export function usePredictionPositions(platform = 'polymarket', options: PredictionPositionsOptions = {}) {
  const {
    managedAccount = false,
    tradingAccount = false,
    enabled = true,
    staleTime = TWO_MINUTES_MS,
    refetchInterval = TWO_MINUTES_MS,
    refetchOnMount = true,
    onRedemptionsConfirmed,
  } = options;
  const { user } = useAuth();
  const [shown, trading] = [useLinkedPredictionPortfolioAccount(), useLinkedPredictionTradingAccount()];
  // `managedAccount` wins over `tradingAccount`, which wins over the account on show. From here on
  // an empty `linked` means the managed account.
  const linked = managedAccount ? null : tradingAccount ? trading : shown;
  // A disabled reader and a missing or empty address all end as undefined, which is what switches
  // the query off below.
  const address = (enabled && (linked ? linked.accountAddress : user?.polymarketProxyAddress)) || undefined;

  // Calls the callback of the latest render, so the effect below need not run again when the
  // caller passes a new function.
  const announce = useEffectEvent((confirmed: PendingRedemption[]) => onRedemptionsConfirmed?.(confirmed));
  const isListening = Boolean(onRedemptionsConfirmed && address && !linked);
  useEffect(() => {
    if (!isListening) return;
    // A closure of its own for each run of the effect, so the cleanup removes this reader's entry
    // and no other.
    const listener: RedemptionListener = (confirmed) => announce(confirmed);
    redemptionListeners.add(listener);
    return () => void redemptionListeners.delete(listener);
  }, [isListening]);

  // The linked key holds the user and account ids beside the address, because the cached records
  // carry the scope and label of one account.
  return useQuery({
    queryKey: linked
      ? [PREDICTION_POSITIONS_QUERY_KEY, platform, 'linked', user?.id, linked.accountId, address]
      : [PREDICTION_POSITIONS_QUERY_KEY, platform, 'v1', address],
    async queryFn({ signal, client, queryKey }): Promise<ScopedPositionRecord[]> {
      // `enabled` holds back automatic fetches, but a `refetch()` by hand still comes here.
      if (!enabled) return [];
      if (!linked) {
        const previous = client.getQueryData<ScopedPositionRecord[]>(queryKey);
        return fetchManagedPortfolioPositions(address, signal, listeningSince(previous));
      }
      if (!address) throw new Error('Address missing');
      const records = await noteOwner().settle(fetchPredictionPositions(address, signal));
      // Read after the fetch and outside React: the label follows the accounts as they stand then,
      // and stays in the cached records until the next fetch.
      const { accounts } = useLinkedPredictionAccountStore.getState();
      const label = getLinkedAccountDisplayLabel(linked, accounts, translate);
      return scopePredictionPositions(records, createLinkedPredictionPositionAccountScope(linked, label));
    },
    enabled: address !== undefined,
    staleTime,
    refetchInterval,
    refetchOnMount,
  });
}
