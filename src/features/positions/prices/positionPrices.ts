import { readFigure } from '@/core/records';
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
}

export type PositionPrices = ReadonlyMap<string, PositionPriceEntry>;

interface PositionsPriceStore {
  prices: PositionPrices;
  /** Changes nothing, and wakes nobody, when no price is another. */
  updatePrices(pairs: Iterable<readonly [tokenId: string, entry: Partial<PositionPriceEntry>]>): void;
  clear(): void;
  remove(tokenIds: Iterable<string>, keepResolved?: boolean): void;
}

/** The fields that a screen can see. */
const COMPARED = ['resolvedPrice', 'bestBid', 'bestAsk', 'lastTradePrice'] as const;

/** Live prices of held outcomes, by token id. A position without an entry counts at its snapshot's price. */
export const usePositionsPriceStore = createPersonStore<PositionsPriceStore>((set, get) => ({
  prices: new Map(),
  updatePrices(pairs) {
    const { prices } = get();
    let changed: Map<string, PositionPriceEntry> | undefined;
    for (const [tokenId, update] of pairs) {
      const current = (changed ?? prices).get(tokenId);
      const merged = { assetId: tokenId, bestBid: '', bestAsk: '', ...current, ...update };
      merged.resolvedPrice = current?.resolvedPrice ?? update.resolvedPrice;
      if (current && COMPARED.every((field) => merged[field] === current[field])) continue;
      changed ??= new Map(prices);
      changed.set(tokenId, merged);
    }
    if (changed) set({ prices: changed });
  },
  clear: () => set({ prices: new Map() }),
  remove(tokenIds, keepResolved = false) {
    const prices = new Map(get().prices);
    for (const tokenId of tokenIds) {
      if (!keepResolved || prices.get(tokenId)?.resolvedPrice === undefined) prices.delete(tokenId);
    }
    set({ prices });
  },
}));

/** How many screens watch each token. */
const watchers = new Map<string, number>();

/** Keeps the tokens' prices until the returned function is called, and as long as others want them. */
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
    usePositionsPriceStore.getState().remove(unwatched);
  };
}

/** What a share would bring now. Never the ask: nobody offers that to a seller. */
export function getPositionLivePrice(entry: PositionPriceEntry | undefined): number | null {
  if (!entry) return null;
  return entry.resolvedPrice ?? readPrice(entry.bestBid) ?? readPrice(entry.lastTradePrice);
}

function readPrice(text: string | undefined): number | null {
  const price = readFigure(text);
  return price !== undefined && price >= 0 && price <= 1 ? price : null;
}

export function usePositionLivePrice(tokenId: string | null | undefined): number | null {
  return usePositionsPriceStore(({ prices }) => (tokenId ? getPositionLivePrice(prices.get(tokenId)) : null));
}
