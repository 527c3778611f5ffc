import type { PredictionCash } from '@/core/predictions/accounts/positionsAndCash';
import { holdFailure } from '@/core/query/readState';
import { parseNumeric } from '@/core/records';
import { usePredictionCashBalance } from '@/core/trading/cash/usePredictionCashBalance';
import { MANAGED_ACCOUNT_ID, useLinkedAccounts } from '@/core/trading/linked/linkedAccountStore';
import { isAmountKnown } from '../header/shownAmount';
import { type PortfolioCash, sumCash } from './portfolioTotals';
import { useAccountListing } from './useAccountListing';
import { useLinkedPredictionAccountsBalance } from './useLinkedPredictionAccountsBalance';

export interface PortfolioCashReading extends PortfolioCash {
  /** What buy orders hold back beside it, and what is still pending, in dollars. */
  inOrders: number | undefined;
  /** It was read before the app's start, and is being read again. */
  isKept: boolean;
  /** In dollars, for every selection whose cash is known. The account filter shows it. */
  cashBySelection: Record<string, number | undefined>;
  refetch(): Promise<void>;
}

function getHeldBack(cash: PredictionCash, hasPolymarket: boolean): number {
  const onHyperliquid = cash.pockets.find(({ pocket }) => pocket === 'hyperliquid_owner_usdc');
  const held = hasPolymarket
    ? [cash.reservedTotalUsd, cash.pendingTotalUsd]
    : [onHyperliquid?.reservedUsd, onHyperliquid?.pendingUsd];
  return held.reduce((sum, amount) => sum + (parseNumeric(amount) ?? 0), 0);
}

/**
 * The cash of what the portfolio shows: "all", "mpc" or a linked account's id. Each account's figure is the one that its
 * dock shows. An id that is no longer listed reads as "all". Without `hasPolymarket` only the orders on Hyperliquid count.
 */
export function usePortfolioCash(
  selection: string,
  { enabled = true, hasPolymarket = true } = {},
): PortfolioCashReading {
  const { accounts } = useLinkedAccounts();
  const managed = usePredictionCashBalance(enabled);
  const linked = useLinkedPredictionAccountsBalance({ enabled });
  const listing = useAccountListing({ enabled });

  const managedDollars = parseNumeric(managed.data?.availableTotalUsd);
  // The backend can answer without a figure. That is a failure, too.
  const managedRead = holdFailure({
    data: managedDollars,
    isError: managed.isError,
    isFetched: managed.isFetched,
  });
  const own = linked.cash.find(({ accountId }) => accountId === selection);
  // Until the accounts are listed, any of them may hold cash too.
  const unlisted = listing.isKnown ? [] : [{ data: undefined, isError: listing.hasFailed }];
  const isPartial = accounts.some(({ funderAddress }) => !funderAddress);
  const withPlace = accounts.flatMap(({ funderAddress }, index) =>
    funderAddress ? (linked.cash[index] ?? []) : [],
  );
  const all = sumCash([managedRead, ...withPlace.map(({ read }) => read), ...unlisted], isPartial);
  const isManaged = selection === MANAGED_ACCOUNT_ID;
  const shown = own ? sumCash([own.read]) : isManaged ? sumCash([managedRead]) : all;
  const managedInOrders = managed.data && getHeldBack(managed.data, hasPolymarket);
  const linkedInOrders = isManaged ? 0 : withPlace.reduce((sum, { inOrders }) => sum + inOrders, 0);

  return {
    ...shown,
    isKept: !own && managed.data !== undefined && !managed.isFetched,
    inOrders: own?.inOrders ?? (managedInOrders !== undefined ? managedInOrders + linkedInOrders : undefined),
    cashBySelection: {
      ...Object.fromEntries(linked.cash.map(({ accountId, read }) => [accountId, read.data])),
      [MANAGED_ACCOUNT_ID]: managedDollars,
      all: isAmountKnown(all.status) ? all.cash : undefined,
    },
    async refetch() {
      await Promise.all([managed.refetch(), linked.refetch(), !listing.isKnown && listing.refetch()]);
    },
  };
}
