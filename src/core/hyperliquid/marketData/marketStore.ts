import { shallow } from 'zustand/shallow';
import { createPersonStore } from '@/core/stores/createStore';
import { onNetworkSwitch } from '../network';
import type { SpotBalance } from '../userState/spotState';
import type { RealtimeAssetContext, SpotAssetContext } from './assetContexts';

/** The maps are keyed in upper case, also "XYZ:GOLD" and "KPEPE". A write adds to what is there. */
interface MarketState {
  assetContexts: Record<string, RealtimeAssetContext>;
  spotAssetContexts: Record<string, SpotAssetContext>;
  /** When each context of either map came last. No perp has the name of a pair or an outcome's side. */
  contextsCameAt: Record<string, number>;
  midPrices: Record<string, number>;
  /** 0 until the first mid prices arrive. */
  midPricesUpdatedAt: number;
  spotBalances: SpotBalance[];
  setAssetContext(symbol: string, context: RealtimeAssetContext): void;
  setAssetContexts(contexts: Record<string, RealtimeAssetContext>): void;
  setSpotAssetContext(coin: string, context: SpotAssetContext): void;
  setSpotAssetContexts(contexts: Record<string, SpotAssetContext>): void;
  setMidPrices(prices: Record<string, number>): void;
  setSpotBalances(balances: SpotBalance[]): void;
}

/** Live market data that many screens share, and the signed-in person's spot balances. */
export const useHyperliquidStore = createPersonStore<MarketState>((set, get) => ({
  assetContexts: {},
  spotAssetContexts: {},
  contextsCameAt: {},
  midPrices: {},
  midPricesUpdatedAt: 0,
  spotBalances: [],
  setAssetContext: (symbol, context) => get().setAssetContexts({ [symbol]: context }),
  setAssetContexts: (contexts) =>
    set({ assetContexts: merge(get().assetContexts, contexts), contextsCameAt: noteTime(get(), contexts) }),
  setSpotAssetContext: (coin, context) => get().setSpotAssetContexts({ [coin]: context }),
  setSpotAssetContexts: (contexts) =>
    set({
      spotAssetContexts: merge(get().spotAssetContexts, contexts),
      contextsCameAt: noteTime(get(), contexts),
    }),
  setMidPrices: (prices) =>
    set({ midPrices: merge(get().midPrices, prices), midPricesUpdatedAt: Date.now() }),
  setSpotBalances: (spotBalances) => set({ spotBalances }),
}));

onNetworkSwitch(() => useHyperliquidStore.setState(useHyperliquidStore.getInitialState(), true));

/** An entry that has not changed keeps its identity, so that its row is not drawn again. */
function merge<Value>(stored: Record<string, Value>, incoming: Record<string, Value>): Record<string, Value> {
  const merged = { ...stored };
  for (const [symbol, value] of Object.entries(incoming)) {
    const key = normalizePerpRealtimeKey(symbol);
    if (!shallow(merged[key], value)) merged[key] = value;
  }
  return merged;
}

function noteTime({ contextsCameAt }: MarketState, contexts: object): Record<string, number> {
  const now = Date.now();
  const news = Object.keys(contexts).map((symbol) => [normalizePerpRealtimeKey(symbol), now]);
  return { ...contextsCameAt, ...Object.fromEntries(news) };
}

/** What an answer tells may be some seconds old when it comes. */
const ANSWER_LAG_MS = 10_000;

/**
 * Whether a symbol's context tells more than an answer that came at `readAt`. It stays as it is when nobody follows the
 * market any more, and while the socket is out.
 */
export function isContextNewer(
  { contextsCameAt }: Pick<MarketState, 'contextsCameAt'>,
  symbol: string | null | undefined,
  readAt: number,
): boolean {
  const cameAt = contextsCameAt[normalizePerpRealtimeKey(symbol)];
  return cameAt !== undefined && cameAt > readAt - ANSWER_LAG_MS;
}

export function normalizePerpRealtimeKey(symbol?: string | null): string {
  return symbol?.trim().toUpperCase() ?? '';
}

export function selectPerpRealtimeAssetContext(
  assetContexts: MarketState['assetContexts'],
  symbol?: string | null,
): RealtimeAssetContext | undefined {
  const key = normalizePerpRealtimeKey(symbol);
  return key ? assetContexts[key] : undefined;
}

/** The mark price, else the context's mid, else the mid of the all-mids feed. */
export function resolvePerpRealtimePrice({
  assetContexts,
  midPrices,
  symbol,
}: Pick<MarketState, 'assetContexts' | 'midPrices'> & { symbol?: string | null }): number | undefined {
  const key = normalizePerpRealtimeKey(symbol);
  if (!key) return undefined;
  return [assetContexts[key]?.markPx, assetContexts[key]?.midPx, midPrices[key]]
    .map(Number)
    .find((price) => Number.isFinite(price) && price > 0);
}
