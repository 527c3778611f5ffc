import { createPersonStore } from '@/core/stores/createStore';
import { readPositionNumber } from './snapshot/positionRecords';

/** What the market's stream last said of one outcome. Prices are decimal texts, empty while there is none. */
export interface PositionPriceEntry {
  assetId: string;
  bestBid: string;
  bestAsk: string;
  lastTradePrice?: string;
  lastTradeSide?: string;
  lastTradeSize?: string;
  /** 1 for the winner of a decided market, 0 for the others. */
  resolvedPrice?: number;
}

export type PositionPrices = ReadonlyMap<string, PositionPriceEntry>;

/** Live prices of held outcomes, by token id. A position without an entry counts at its snapshot's price. */
export const usePositionsPriceStore = createPersonStore<{ prices: PositionPrices }>(() => ({
  prices: new Map(),
}));

/** What a share would bring now. Never the ask: nobody offers that to a seller. */
export function getPositionLivePrice(entry: PositionPriceEntry | undefined): number | null {
  if (!entry) return null;
  return entry.resolvedPrice ?? readPrice(entry.bestBid) ?? readPrice(entry.lastTradePrice);
}

function readPrice(text: string | undefined): number | null {
  const price = readPositionNumber(text);
  return price !== undefined && price >= 0 && price <= 1 ? price : null;
}

export function usePositionLivePrice(tokenId: string | null | undefined): number | null {
  return usePositionsPriceStore(({ prices }) => (tokenId ? getPositionLivePrice(prices.get(tokenId)) : null));
}
