import type { InfoClient } from '@nktkas/hyperliquid';
import { useQuery } from '@tanstack/react-query';
import { loadInfoClient } from '@/core/hyperliquid/loadClients';
import { useHyperliquidStore } from '@/core/hyperliquid/marketData/marketStore';
import { normalizeSymbol } from '@/core/hyperliquid/perps/values';
import { selectHip4MarkPrice } from './priceMarket';

type ReferenceMarks = Awaited<ReturnType<InfoClient['metaAndAssetCtxs']>>;

const REFRESH_MS = 30_000;

/** What an underlying costs now: live where a screen follows it, otherwise at most half a minute old. */
export function useHip4ReferenceMark(symbol: string, enabled: boolean): number | null {
  const live = useHyperliquidStore(({ assetContexts }) => selectHip4MarkPrice(assetContexts, symbol));
  const name = normalizeSymbol(symbol.trim());
  const dex = name.includes(':') ? name.slice(0, name.indexOf(':')) : '';
  const { data: fetched = null } = useQuery({
    // All symbols of a dex come with one answer.
    queryKey: ['hip4', 'referenceMarks', dex],
    queryFn: async () => (await loadInfoClient()).metaAndAssetCtxs(dex ? { dex } : undefined),
    select: (marks) => readMark(marks, name),
    enabled,
    staleTime: REFRESH_MS,
    refetchInterval: REFRESH_MS,
  });
  return live ?? fetched;
}

function readMark([{ universe }, contexts]: ReferenceMarks, name: string): number | null {
  const price = Number(contexts[universe.findIndex((asset) => normalizeSymbol(asset.name) === name)]?.markPx);
  return Number.isFinite(price) && price > 0 ? price : null;
}
