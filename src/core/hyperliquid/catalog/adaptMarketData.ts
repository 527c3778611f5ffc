import type {
  Hip4HistoryDto,
  Hip4OrderbookDto,
  Hip4SideName,
} from '@/core/predictions/discovery/hip4Contract';
import type { Hip4OutcomeMarket } from './hip4Event';

/** The book of one side as the exchange itself would send it. */
export interface ExchangeOrderbook {
  coin: string;
  /** Milliseconds; 0 when unknown. */
  time: number;
  /** Bids, then asks. */
  levels: [ExchangeLevel[], ExchangeLevel[]];
}

interface ExchangeLevel {
  px: string;
  sz: string;
  n: number;
}

/** The backend knows the outcome, but cannot serve this side of its book at the moment. */
export class BackendHip4SideUnavailableError extends Error {
  override name = 'BackendHip4SideUnavailableError';
  readonly retryable = true;
  readonly code: string;
  constructor(side: Hip4SideName, code: string | null) {
    super(`${side} HIP-4 order book is temporarily unavailable.`);
    this.code = code ?? 'HIP4_UNAVAILABLE';
  }
}

/** What a side trades as and at, or null while it has no price. */
export function getBackendHip4SideContext(
  market: Hip4OutcomeMarket | null | undefined,
  side: Hip4SideName,
): { coin: string; markPx: string } | null {
  const record = market?.backendDto?.sides[side === 'NO' ? 1 : 0];
  return record && record.markPrice !== null ? { coin: record.coin, markPx: record.markPrice } : null;
}

export function adaptBackendHip4Orderbook(record: Hip4OrderbookDto, side: Hip4SideName): ExchangeOrderbook {
  const book = record.sides[side === 'NO' ? 1 : 0];
  if (book.state === 'unavailable') throw new BackendHip4SideUnavailableError(side, book.errorCode);
  const toLevels = (levels: typeof book.bids): ExchangeLevel[] =>
    levels.map(({ price, size, orderCount }) => ({ px: price, sz: size, n: orderCount }));
  return {
    coin: book.coin,
    time: Date.parse(book.observedAt ?? '') || 0,
    levels: [toLevels(book.bids), toLevels(book.asks)],
  };
}

/** One side's candles as the exchange itself would send them. */
export const adaptBackendHip4History = ({ coin, interval, candles }: Hip4HistoryDto) =>
  candles.map(({ openTime, closeTime, open, close, high, low, volume, tradeCount }) => ({
    t: openTime,
    T: closeTime,
    s: coin,
    i: interval,
    o: open,
    c: close,
    h: high,
    l: low,
    v: volume,
    n: tradeCount,
  }));
