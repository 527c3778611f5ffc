import type { BalanceMap } from '@/core/assets/portfolio/portfolioToken';
import type { BalanceReader } from '@/core/assets/prices/priceHooks';
import { formatters } from '@/core/sdk/formatters';
import { getOwnedTokenSelectorKey, toAddressKey } from './ownedTokenItems';
import type { OfferedToken } from './ownedTokenOptions';

/** The balance that the picker shows: the caller's figure where it clearly means this token, else the portfolio's. */
export function createBalanceRule(
  tokens: readonly OfferedToken[],
  balances: BalanceMap | undefined,
  getTokenBalance: BalanceReader,
): (token: OfferedToken) => number {
  const tokensAt = new Map<string, number>();
  for (const token of tokens) {
    const address = toAddressKey(token);
    tokensAt.set(address, (tokensAt.get(address) ?? 0) + 1);
  }
  return (token) => {
    const address = toAddressKey(token);
    return (
      balances?.[getOwnedTokenSelectorKey(token)] ??
      (tokensAt.get(address) === 1 ? balances?.[address] : undefined) ??
      getTokenBalance(token.address, token.chainID, token.is_native ? 'native' : 'token')
    );
  };
}

/** "$12.50", "$1.23K". */
export const formatOwnedWorth = (value: number): string => formatters.formatUsd(value, { compact: true });

export function formatTokenBalance(value: number, decimals = 6): string {
  if (value >= 1_000_000) return `${(value / 1_000_000).toFixed(2)}M`;
  if (value >= 1000) return `${(value / 1000).toFixed(2)}K`;
  return value.toFixed(Math.min(value >= 1 ? 4 : 6, decimals));
}
