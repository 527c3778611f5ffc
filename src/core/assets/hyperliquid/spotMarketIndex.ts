import type { SpotMarkets } from '@/core/hyperliquid/marketData/marketRecords';

export type { SpotMarkets };
export type SpotMarketContext = SpotMarkets[1][number];

const QUOTE_ASSETS = new Set(['USDC', 'USDT', 'USDT0', 'USDE']);

/** The dollar coins that pairs are priced in. Each is worth 1. */
export const isQuoteAsset = (symbol: string) => QUOTE_ASSETS.has(symbol.toUpperCase());

/** Look-ups from a balance to its token, its pair and its prices. */
export function indexSpotMarkets([meta, contexts]: SpotMarkets) {
  const tokensByIndex = new Map(meta.tokens.map((token) => [token.index, token]));
  const tokensByName = new Map(meta.tokens.map((token) => [token.name.toUpperCase(), token]));
  const contextsByCoin = new Map(contexts.map((context) => [context.coin?.toUpperCase(), context]));

  const pairsByBase = new Map<number, { index: number; context?: SpotMarketContext }>();
  meta.universe.forEach(({ index, tokens: tokenIndexes }, position) => {
    const tokens = tokenIndexes.flatMap((tokenIndex) => tokensByIndex.get(tokenIndex) ?? []);
    const base = tokens.filter(({ name }) => !isQuoteAsset(name)).at(-1);
    const quote = tokens.filter(({ name }) => isQuoteAsset(name)).at(-1);
    if (base && (!pairsByBase.has(base.index) || quote?.name.toUpperCase() === 'USDC')) {
      pairsByBase.set(base.index, { index, context: contexts[index] ?? contexts[position] });
    }
  });

  return {
    findToken: (symbol: string, index?: number) =>
      index === undefined ? tokensByName.get(symbol) : tokensByIndex.get(index),
    /** The token's pair against USDC, else its first. */
    findPair: (tokenIndex: number) => pairsByBase.get(tokenIndex),
    findContext: (coin: string) => contextsByCoin.get(coin.toUpperCase()),
  };
}

export type SpotMarketIndex = ReturnType<typeof indexSpotMarkets>;
