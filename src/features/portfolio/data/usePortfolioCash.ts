import { usePredictionCashBalance } from '@/core/trading/cash/usePredictionCashBalance';
import { MANAGED_ACCOUNT_ID, useLinkedAccounts } from '@/core/trading/linked/linkedAccountStore';
import { useBalanceOfLinkedAccount } from '@/core/trading/linked/useLinkedPredictionAccountBalance';
import { readPositionNumber } from '@/features/positions/snapshot/positionRecords';
import { addCash, type CashReading, type PortfolioCash } from './portfolioTotals';
import { useAccountListing } from './useAccountListing';
import { useLinkedPredictionAccountsBalance } from './useLinkedPredictionAccountsBalance';

export interface PortfolioCashReading extends PortfolioCash {
  /** In dollars, for every selection whose cash is known. The account filter shows it. */
  cashBySelection: Record<string, number | undefined>;
  refetch(): Promise<void>;
}

/**
 * The cash of what the portfolio shows: "all", "mpc" or a linked account's id. Each account's figure is the one that its
 * dock shows. An id that is no longer listed reads as "all".
 */
export function usePortfolioCash(selection: string, { enabled = true } = {}): PortfolioCashReading {
  const { accounts } = useLinkedAccounts();
  const chosen = accounts.find(({ accountId }) => accountId === selection) ?? null;
  const managed = usePredictionCashBalance(enabled);
  const own = useBalanceOfLinkedAccount(chosen, enabled);
  const linked = useLinkedPredictionAccountsBalance({ enabled });
  const listing = useAccountListing({ enabled });

  const managedDollars = readPositionNumber(managed.data?.availableTotalUsd);
  const managedReading: CashReading = {
    dollars: managedDollars,
    // The backend can answer without a figure.
    hasFailed: managed.isError || (managed.isSuccess && managedDollars === undefined),
  };
  const ownReading: CashReading = {
    dollars: readPositionNumber(own.balance),
    hasFailed: own.error !== null || chosen?.funderAddress === '',
  };
  // Until the accounts are listed, any of them may hold cash too.
  const unlisted = listing.isKnown ? [] : [{ dollars: undefined, hasFailed: listing.hasFailed }];
  const all = addCash([managedReading, ...linked.readings, ...unlisted]);
  const shown = chosen
    ? addCash([ownReading])
    : selection === MANAGED_ACCOUNT_ID
      ? addCash([managedReading])
      : all;

  return {
    ...shown,
    cashBySelection: {
      ...linked.balances,
      ...(chosen && { [chosen.accountId]: ownReading.dollars }),
      [MANAGED_ACCOUNT_ID]: managedDollars,
      all: all.status === 'ready' || all.status === 'stale' ? all.cash : undefined,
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
