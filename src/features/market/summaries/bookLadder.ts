import { formatExactCents } from '@/core/figures';
import type { NumberLike } from '@/core/predictions/unifiedRecords';
import { t } from '@/ui/language';

/** Price levels shown on each side of the book. */
export const BOOK_LEVELS = 5;

export interface LadderRow {
  key: string;
  kind: 'ask' | 'bid';
  price: number;
  shares: number;
  /** Dollars at this level. */
  total: number;
  /** The shares up to this level, as a part of the deeper side's: 0 to 1. */
  depth: number;
}

export interface BookLadder {
  /** Highest price first, so that the best ask stands above the best bid. */
  asks: LadderRow[];
  bids: LadderRow[];
  bestAsk?: number;
  bestBid?: number;
  spread?: number;
}

type LevelsInput = readonly { price: NumberLike; size: NumberLike }[] | undefined;
type Level = { price: number; size: number };

const readLevels = (levels: LevelsInput = []): Level[] =>
  levels
    .map(({ price, size }) => ({ price: Number(price), size: Number(size) }))
    .filter(({ price, size }) => price > 0 && price < 1 && size > 0 && Number.isFinite(size));

const mirror = (levels: Level[]): Level[] =>
  levels.map(({ price, size }) => ({ price: Number((1 - price).toFixed(6)), size }));

const sizeOf = (levels: Level[]) => levels.reduce((sum, { size }) => sum + size, 0);

/** The top of a book as rows. Always give it the Yes book: for the side "NO" it does the mirroring itself. */
export function buildBookLadder({
  side = 'YES',
  levels = BOOK_LEVELS,
  ...book
}: {
  bids: LevelsInput;
  asks: LevelsInput;
  side?: 'YES' | 'NO';
  levels?: number;
}): BookLadder {
  const [yesBids, yesAsks] = [readLevels(book.bids), readLevels(book.asks)];
  const asks = (side === 'YES' ? yesAsks : mirror(yesBids))
    .sort((a, b) => a.price - b.price)
    .slice(0, levels);
  const bids = (side === 'YES' ? yesBids : mirror(yesAsks))
    .sort((a, b) => b.price - a.price)
    .slice(0, levels);
  const scale = Math.max(sizeOf(asks), sizeOf(bids));
  const toRows = (kind: LadderRow['kind'], kept: Level[]) =>
    kept.map(({ price, size }, index) => ({
      key: `${kind}:${price}`,
      kind,
      price,
      shares: size,
      total: price * size,
      depth: sizeOf(kept.slice(0, index + 1)) / scale,
    }));
  const [bestAsk, bestBid] = [asks[0]?.price, bids[0]?.price];
  return {
    asks: toRows('ask', asks).reverse(),
    bids: toRows('bid', bids),
    bestAsk,
    bestBid,
    spread: bestAsk === undefined || bestBid === undefined ? undefined : Math.max(0, bestAsk - bestBid),
  };
}

export function describeSpread({ spread, bestBid, bestAsk }: BookLadder): { spread?: string; best?: string } {
  const hasBoth = bestBid !== undefined && bestAsk !== undefined;
  return {
    spread:
      spread === undefined
        ? undefined
        : t('sports.depth.spread', 'Spread {{spread}}', { spread: formatExactCents(spread) }),
    best: hasBoth
      ? t('market.book.best', 'Best bid {{bid}} · best ask {{ask}}', {
          bid: formatExactCents(bestBid),
          ask: formatExactCents(bestAsk),
        })
      : undefined,
  };
}
