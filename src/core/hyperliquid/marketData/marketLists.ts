import { type QueryClient, queryOptions } from '@tanstack/react-query';
import * as v from 'valibot';
import { isRecord } from '@/core/records';
import { maybe } from '@/core/schemas';
import { loadInfoClient } from '../loadClients';
import { extractSwapSegments, findPerpMarketBySymbol } from '../perps/perpMarkets';
import { normalizeSymbol } from '../perps/values';
import { hyperliquidKeys } from '../queryKeys';

/** The markets of the main dex, then those of the given dexes in the order of the key. */
export function allMarketsQuery(dexNames: readonly string[] = []) {
  const queryKey = hyperliquidKeys.allMarkets(dexNames);
  return queryOptions({
    queryKey,
    // As they came: `extractSwapSegments` reads them, each where it is used.
    async queryFn(): Promise<unknown[]> {
      const client = await loadInfoClient();
      return Promise.all([undefined, ...queryKey.slice(2)].map((dex) => client.metaAndAssetCtxs({ dex })));
    },
  });
}

/** Our best guess at the exchange's spelling: "btc" is "BTC", but "kPEPE" is meant as it is written. */
export function guessListedCoin(symbol: string): string {
  const [first = '', coin] = symbol.split(':');
  const written = coin ?? first;
  const spelling = written === written.toLowerCase() ? written.toUpperCase() : written;
  return coin === undefined ? spelling : `${first.toLowerCase()}:${spelling}`;
}

/** The symbol as the exchange lists it. Requests need that: it knows "kPEPE", but neither "KPEPE" nor "kpepe". */
export async function findListedCoin(queryClient: QueryClient, symbol: string): Promise<string> {
  // Outcomes ("#120") and spot pairs ("@107") have no letters to get wrong.
  if (!/[a-z]/i.test(symbol)) return symbol;
  const dex = dexOf(symbol);
  const lists = await queryClient
    .ensureQueryData({ ...allMarketsQuery(dex ? [dex] : []), retry: false })
    .catch(() => []);
  const listed = Array.isArray(lists) ? findPerpMarketBySymbol(symbol, lists.at(-1)) : undefined;
  return listed?.symbol ?? guessListedCoin(symbol);
}

const dexOf = (symbol: string) => (symbol.includes(':') ? foldDexName(symbol.split(':')[0]) : '');

/** The main dex is "", as on the socket. */
export const foldDexName = (dex?: string | null) => dex?.trim().toLowerCase() ?? '';

const MarketSnapshot = v.object({
  symbol: v.string(),
  assetId: maybe(v.number()),
});

/**
 * Each dex's canonical symbols, from the cached market lists. The socket sends contexts without names, so a symbol
 * stands at its market's position in the universe, and a market that we cannot name leaves a gap.
 */
export function buildAllDexsAssetSymbolIndex(queryClient: QueryClient): Map<string, (string | undefined)[]> {
  const index = new Map<string, (string | undefined)[]>();
  const symbolsOf = (dex: string) => {
    const symbols = index.get(dex) ?? [];
    index.set(dex, symbols);
    return symbols;
  };
  const snapshots: v.InferOutput<typeof MarketSnapshot>[] = [];

  for (const [key, data] of queryClient.getQueriesData({ queryKey: hyperliquidKeys.allMarkets([]) })) {
    const entries = isRecord(data) ? data.data : data;
    if (!Array.isArray(entries)) continue;
    const dexes = ['', ...key.slice(2).map((dex) => foldDexName(String(dex)))];
    entries.forEach((entry, place) => {
      const snapshot = v.safeParse(MarketSnapshot, entry);
      if (snapshot.success) snapshots.push(snapshot.output);
      const dex = dexes[place];
      if (snapshot.success || dex === undefined) return;
      extractSwapSegments(entry).universe.forEach(({ name }, position) => {
        if (name)
          symbolsOf(dex)[position] ??= normalizeSymbol(dex && !name.includes(':') ? `${dex}:${name}` : name);
      });
    });
  }

  // Last, and by asset id where they have one: a list of snapshots may be filtered or sorted.
  for (const snapshot of snapshots) {
    const symbol = normalizeSymbol(snapshot.symbol);
    const symbols = symbolsOf(dexOf(symbol));
    if (!symbols.includes(symbol)) symbols[snapshot.assetId ?? symbols.length] ??= symbol;
  }
  return index;
}
