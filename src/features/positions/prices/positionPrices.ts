import { PREDICTION_POSITIONS_QUERY_KEY } from '@/core/positions/fetchPredictionPositions';
import type { PolymarketPositionRecord } from '@/core/positions/positionRecords';
import { queryClient } from '@/core/query';
import { parseNumeric } from '@/core/records';
import { createPersonStore } from '@/core/stores/createStore';

/** What the market's stream last said of one outcome. Prices are decimal texts, empty while there is none. */
export interface PositionPriceEntry {
  assetId: string;
  bestBid: string;
  bestAsk: string;
  lastTradePrice?: string;
  lastTradeSide?: string;
  lastTradeSize?: string;
  /** 1 for the winner of a decided market, 0 for the others. Once it is there it stays. */
  resolvedPrice?: number;
  /** Since when the stream says nothing of it. Missing while it vouches for the prices. */
  silentSince?: number;
}

export type PositionPrices = ReadonlyMap<string, PositionPriceEntry>;

interface PositionsPriceStore {
  prices: PositionPrices;
  /** Changes nothing, and wakes nobody, when no price is another. */
  updatePrices(pairs: Iterable<readonly [tokenId: string, entry: Partial<PositionPriceEntry>]>): void;
  /** The stream no longer vouches for these prices. They stay the last ones known. */
  silence(tokenIds: Iterable<string>): void;
  /** Takes the prices of positions that were read since the stream fell silent. */
  carryOn(records: readonly PolymarketPositionRecord[], readAt: number): void;
}

/** The fields that a screen can see. */
const COMPARED = ['resolvedPrice', 'bestBid', 'bestAsk', 'lastTradePrice'] as const;

/**
 * The last known prices of held outcomes, by token id, so that every screen counts a position alike, whether it follows
 * the stream or not. A position without an entry counts at its snapshot's price.
 */
export const usePositionsPriceStore = createPersonStore<PositionsPriceStore>((set, get) => ({
  prices: new Map(),
  updatePrices(pairs) {
    const { prices } = get();
    let changed: Map<string, PositionPriceEntry> | undefined;
    for (const [tokenId, update] of pairs) {
      const current = (changed ?? prices).get(tokenId);
      const merged = { assetId: tokenId, bestBid: '', bestAsk: '', ...current, ...update };
      merged.resolvedPrice = current?.resolvedPrice ?? update.resolvedPrice;
      delete merged.silentSince;
      const isVouchedFor = current && current.silentSince === undefined;
      if (isVouchedFor && COMPARED.every((field) => merged[field] === current[field])) continue;
      changed ??= new Map(prices);
      changed.set(tokenId, merged);
    }
    if (changed) set({ prices: changed });
  },
  silence(tokenIds) {
    const prices = new Map(get().prices);
    const silentSince = Date.now();
    for (const tokenId of tokenIds) {
      const entry = prices.get(tokenId);
      if (entry) prices.set(tokenId, { silentSince, ...entry });
    }
    set({ prices });
  },
  carryOn(records, readAt) {
    const prices = new Map(get().prices);
    let hasChanged = false;
    for (const record of records) {
      const entry = prices.get(record.tokenId ?? '');
      const isOlder = entry?.silentSince !== undefined && entry.silentSince < readAt;
      if (!isOlder || entry.resolvedPrice !== undefined) continue;
      // A record that says nothing of the price takes none away.
      if (record.currentPrice === undefined && !isOver(record)) continue;
      const moved = moveWith(record, entry);
      if (moved) prices.set(entry.assetId, { ...moved, silentSince: readAt });
      else prices.delete(entry.assetId);
      hasChanged = true;
    }
    if (hasChanged) set({ prices });
  },
}));

const isOver = ({ closed, redeemable }: PolymarketPositionRecord) => closed === true || redeemable === true;

/**
 * A snapshot tells the middle of the market, and a share brings the bid. Both move together, so the last known distance
 * between them gives the bid. Where one of the two was missing, or once trading is over, the snapshot alone counts.
 */
function moveWith(
  record: PolymarketPositionRecord,
  entry: PositionPriceEntry,
): PositionPriceEntry | undefined {
  const { currentPrice } = record;
  const [bid, ask] = [readPrice(entry.bestBid), readPrice(entry.bestAsk)];
  if (currentPrice === undefined || isOver(record) || bid === null || ask === null) return undefined;
  const distance = (ask - bid) / 2;
  return {
    assetId: entry.assetId,
    bestBid: Math.max(currentPrice - distance, 0).toFixed(6),
    bestAsk: Math.min(currentPrice + distance, 1).toFixed(6),
  };
}

queryClient.getQueryCache().subscribe((event) => {
  if (event.type !== 'updated' || event.action.type !== 'success') return;
  const { queryKey, state } = event.query;
  if (queryKey[0] !== PREDICTION_POSITIONS_QUERY_KEY || !Array.isArray(state.data)) return;
  usePositionsPriceStore.getState().carryOn(state.data, state.dataUpdatedAt);
});

/** How many screens watch each token. */
const watchers = new Map<string, number>();

/** The stream vouches for the tokens' prices until the returned function is called, and as long as others follow them. */
export function retainPositionPrices(tokenIds: readonly string[]): () => void {
  const retained = new Set(tokenIds);
  for (const tokenId of retained) watchers.set(tokenId, (watchers.get(tokenId) ?? 0) + 1);
  return () => {
    const unwatched: string[] = [];
    for (const tokenId of retained) {
      const others = (watchers.get(tokenId) ?? 1) - 1;
      if (others > 0) {
        watchers.set(tokenId, others);
        continue;
      }
      watchers.delete(tokenId);
      unwatched.push(tokenId);
    }
    usePositionsPriceStore.getState().silence(unwatched);
  };
}

/** What a share would bring now. Never the ask: nobody offers that to a seller. */
export function getPositionLivePrice(entry: PositionPriceEntry | undefined): number | null {
  if (!entry) return null;
  return entry.resolvedPrice ?? readPrice(entry.bestBid) ?? readPrice(entry.lastTradePrice);
}

function readPrice(text: string | undefined): number | null {
  const price = parseNumeric(text);
  return price !== undefined && price >= 0 && price <= 1 ? price : null;
}

export function usePositionLivePrice(tokenId: string | null | undefined): number | null {
  return usePositionsPriceStore(({ prices }) => (tokenId ? getPositionLivePrice(prices.get(tokenId)) : null));
}
