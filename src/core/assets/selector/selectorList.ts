import { parseNumeric } from '@/core/records';
import { getTokenPriceIdentityKey } from '../identity/priceIdentity';
import type { BalanceReader } from '../prices/priceHooks';
import { getTokenSelectorBalance } from './selectorBalances';
import { getTokenSelectorIdentityKey, isPortfolioTokenVisible, type SelectorToken } from './selectorToken';

/** The first item of each key, in the list's order. */
export function uniqueBy<Item>(items: readonly Item[], keyOf: (item: Item) => string): Item[] {
  const firsts = new Map<string, Item>();
  for (const item of items) {
    const key = keyOf(item);
    if (!firsts.has(key)) firsts.set(key, item);
  }
  return [...firsts.values()];
}

/** What the person visibly holds, then the rest of the catalogue. */
export function mergeTokenSelectorTokens({
  catalogTokens,
  portfolioTokens,
  getTokenBalance,
}: {
  catalogTokens: readonly SelectorToken[];
  portfolioTokens: readonly SelectorToken[];
  getTokenBalance: BalanceReader;
}): SelectorToken[] {
  const held = portfolioTokens.filter(
    (token) => isPortfolioTokenVisible(token) && getTokenSelectorBalance(token, getTokenBalance) > 0,
  );
  return uniqueBy([...held, ...catalogTokens], getTokenSelectorIdentityKey);
}

/** The most valuable holdings first; tokens without a value follow by symbol. */
export function rankTokenSelectorTokens({
  tokens,
  getTokenBalance,
  getTokenPrice,
}: {
  tokens: readonly SelectorToken[];
  getTokenBalance: BalanceReader;
  getTokenPrice: (priceId: string) => number;
}): SelectorToken[] {
  const worthOf = (token: SelectorToken) => {
    const livePrice = getTokenPrice(getTokenPriceIdentityKey(token) || token.address);
    const price = positive(livePrice) ?? positive(token.priceUsd) ?? 0;
    return positive(token.valueUsd) ?? price * getTokenSelectorBalance(token, getTokenBalance);
  };
  const { compare } = new Intl.Collator();
  return tokens
    .map((token) => ({ token, worth: worthOf(token) }))
    .sort((a, b) =>
      a.worth > 0 || b.worth > 0 ? b.worth - a.worth : compare(a.token.symbol ?? '', b.token.symbol ?? ''),
    )
    .map(({ token }) => token);
}

function positive(value: unknown): number | undefined {
  const number = parseNumeric(value) ?? 0;
  return number > 0 ? number : undefined;
}
