import { holdFailure } from '@/core/query/readState';
import { readFigure } from '@/core/records';
import { usePredictionCashBalance } from '@/core/trading/cash/usePredictionCashBalance';
import { MANAGED_ACCOUNT_ID, useLinkedAccounts } from '@/core/trading/linked/linkedAccountStore';
import { useBalanceOfLinkedAccount } from '@/core/trading/linked/useLinkedPredictionAccountBalance';
import { isAmountKnown } from '../header/shownAmount';
import { addCash, type PortfolioCash } from './portfolioTotals';
import { useAccountListing } from './useAccountListing';
import { useLinkedPredictionAccountsBalance } from './useLinkedPredictionAccountsBalance';

export interface PortfolioCashReading extends PortfolioCash {
  /** What buy orders hold back of it, in dollars. A linked account's cash still has it in. */
  inOrders: number | undefined;
  /** In dollars, for every selection whose cash is known. The account filter shows it. */
  cashBySelection: Record<string, number | undefined>;
  refetch(): Promise<void>;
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
  const chosen = accounts.find(({ accountId }) => accountId === selection) ?? null;
  const managed = usePredictionCashBalance(enabled);
  const own = useBalanceOfLinkedAccount(chosen, enabled);
  const linked = useLinkedPredictionAccountsBalance({ enabled });
  const listing = useAccountListing({ enabled });

  const managedDollars = readFigure(managed.data?.availableTotalUsd);
  // The backend can answer without a figure. That is a failure, too.
  const managedRead = holdFailure({
    data: managedDollars,
    isError: managed.isError,
    isFetched: managed.isFetched,
  });
  const ownRead = holdFailure({
    data: readFigure(own.balance),
    isError: own.error !== null || chosen?.funderAddress === '',
    isFetched: own.isFetched,
  });
  const { reservedTotalUsd, pockets } = managed.data ?? {};
  const onHyperliquid =
    pockets && (pockets.find(({ pocket }) => pocket === 'hyperliquid_owner_usdc')?.reservedUsd ?? 0);
  // Until the accounts are listed, any of them may hold cash too.
  const unlisted = listing.isKnown ? [] : [{ data: undefined, isError: listing.hasFailed }];
  const isPartial = accounts.some(({ funderAddress }) => !funderAddress);
  const all = addCash([managedRead, ...linked.reads, ...unlisted], isPartial);
  const shown = chosen ? addCash([ownRead]) : selection === MANAGED_ACCOUNT_ID ? addCash([managedRead]) : all;

  return {
    ...shown,
    inOrders: chosen ? 0 : readFigure(hasPolymarket ? reservedTotalUsd : onHyperliquid),
    cashBySelection: {
      ...linked.balances,
      ...(chosen && { [chosen.accountId]: ownRead.data }),
      [MANAGED_ACCOUNT_ID]: managedDollars,
      all: isAmountKnown(all.status) ? all.cash : undefined,
    },
    async refetch() {
      await Promise.all([
        managed.refetch(),
        linked.refetch(),
        chosen && own.refetch(),
        !listing.isKnown && listing.refetch(),
      ]);
    },
  };
}
