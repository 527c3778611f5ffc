import { isRecord, readList, type UnknownRecord } from '@/core/records';

/** A level as the feed sends it: decimal texts or numbers, the levels in no promised order. */
export interface FeedLevel {
  price: string | number;
  size: string | number;
}

const isLevel = (level: unknown): level is FeedLevel =>
  isRecord(level) && (typeof level.price === 'string' || typeof level.price === 'number');

/** A side without offers may be missing. What has neither side, or something else in its place, is no book. */
export function readSides(book: unknown): { bids: unknown[]; asks: unknown[] } | undefined {
  if (!isRecord(book)) return undefined;
  const sides = [book.bids ?? undefined, book.asks ?? undefined].filter((side) => side !== undefined);
  if (sides.length === 0 || !sides.every(Array.isArray)) return undefined;
  return { bids: readList(book.bids), asks: readList(book.asks) };
}

export const readLevels = (levels: unknown): FeedLevel[] =>
  Array.isArray(levels) ? levels.filter(isLevel) : [];

/** The price at the top of one side of a book, written as it came. */
export function bestPrice(side: 'bids' | 'asks', levels: unknown): string | number | undefined {
  const direction = side === 'bids' ? 1 : -1;
  let best: { written: string | number; rank: number } | undefined;
  for (const { price } of readLevels(levels)) {
    const rank = Number(price) * direction;
    if (!Number.isNaN(rank) && (!best || rank > best.rank)) best = { written: price, rank };
  }
  return best?.written;
}

/** The best offers for one outcome. Null where nobody offers; what a message does not say is undefined. */
export interface TopOfBook {
  tokenId: string;
  bestBid: string | number | null | undefined;
  bestAsk: string | number | null | undefined;
}

/** A best price as it came. An empty text, or an end of the scale, at which nobody trades, stands for an empty side. */
function readOffer(price: unknown): string | number | null | undefined {
  if (typeof price !== 'number' && typeof price !== 'string') return undefined;
  if (String(price).trim() === '') return null;
  const number = Number(price);
  if (Number.isNaN(number)) return undefined;
  return number === 0 || number === 1 ? null : price;
}

const readTop = ({ asset_id, best_bid, best_ask }: UnknownRecord): TopOfBook => ({
  tokenId: String(asset_id ?? ''),
  bestBid: readOffer(best_bid),
  bestAsk: readOffer(best_ask),
});

/** What a message of the market feed says of best prices, however it says it. */
export function readTops(event: string, data: UnknownRecord): TopOfBook[] {
  switch (event) {
    case 'book': {
      const sides = readSides(data);
      if (!sides) return [];
      const [bestBid, bestAsk] = [bestPrice('bids', sides.bids), bestPrice('asks', sides.asks)];
      return [{ tokenId: String(data.asset_id ?? ''), bestBid: bestBid ?? null, bestAsk: bestAsk ?? null }];
    }
    case 'price_change':
      return readList(data.price_changes).filter(isRecord).map(readTop);
    case 'best_bid_ask':
      return [readTop(data)];
    default:
      return [];
  }
}
