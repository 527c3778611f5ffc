import type { LinkedPredictionAccount } from '@/core/trading/linked/linkedAccountRecords';
import { MANAGED_ACCOUNT_ID, useLinkedAccounts } from '@/core/trading/linked/linkedAccountStore';
import { usePortfolioCash } from './data/usePortfolioCash';
import { usePortfolioScope } from './list/usePortfolioScope';

const SMALLEST_USD = 0.01;

/**
 * Whose cash the portfolio's buttons add to and take from; null is the managed account. It is the account that is
 * shown. Of all accounts together it is the managed one, unless that has nothing to withdraw and a linked one has.
 */
export function useFundsAccounts(platform: 'all' | 'hyperliquid'): {
  filled: LinkedPredictionAccount | null;
  emptied: LinkedPredictionAccount | null;
} {
  const { selection, linked } = usePortfolioScope(platform);
  const { accounts } = useLinkedAccounts();
  // The figures that stand over the buttons have been read there.
  const { cashBySelection } = usePortfolioCash(selection, { enabled: false });
  const isEmpty = (id: string) => (cashBySelection[id] ?? SMALLEST_USD) < SMALLEST_USD;
  const cashOf = ({ accountId }: LinkedPredictionAccount) => cashBySelection[accountId] ?? 0;
  const [richest = null] = accounts
    .filter((account) => cashOf(account) >= SMALLEST_USD)
    .sort((one, other) => cashOf(other) - cashOf(one));
  const showsAll = selection === 'all';
  return { filled: linked, emptied: showsAll && isEmpty(MANAGED_ACCOUNT_ID) ? richest : linked };
}
