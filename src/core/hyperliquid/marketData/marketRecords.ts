/** A market's trades, candles and book, and the spot markets, as the exchange sends them. */
import * as v from 'valibot';
import { anyItems, FilledText, knownItems, maybe, orNull, validItems } from '@/core/schemas';
import { FigureText } from '../answers';

const Trade = v.pipe(
  v.object({
    tid: maybe(v.number()),
    hash: maybe(v.string()),
    px: FigureText,
    sz: FigureText,
    /** "B" is a buy. */
    side: maybe(v.picklist(['A', 'B'])),
    time: maybe(v.number()),
  }),
  v.check(({ tid, hash }) => (tid ?? hash) !== undefined),
);

const MaybeFigureText = maybe(FigureText);

export const Candle = v.object({
  /** The symbol and the interval. */
  s: v.string(),
  i: v.string(),
  /** When it opened. */
  t: v.number(),
  /** The closing price; the others are the first, the highest and the lowest one, and the volume. */
  c: FigureText,
  o: MaybeFigureText,
  h: MaybeFigureText,
  l: MaybeFigureText,
  v: MaybeFigureText,
});

const Level = v.object({ px: FigureText, sz: FigureText, n: maybe(v.number()) });

export const OrderBook = v.object({
  /** Bids, then asks. What is missing is empty. */
  levels: v.pipe(
    anyItems(anyItems(Level)),
    v.transform(([bids = [], asks = []]) => [bids, asks]),
  ),
  /** Milliseconds. */
  time: maybe(v.number()),
});

/** The best bid and the best offer. */
export const BestPrices = v.object({
  bbo: v.tuple([orNull(Level), orNull(Level)]),
  time: maybe(v.number()),
});

export const Trades = validItems(Trade);
export const Candles = validItems(Candle);

export type MarketTrade = v.InferOutput<typeof Trade>;
export type Candle = v.InferOutput<typeof Candle>;
export type OrderBook = v.InferOutput<typeof OrderBook>;
export type BestPrices = v.InferOutput<typeof BestPrices>;

const Token = v.object({
  name: FilledText,
  index: v.number(),
  szDecimals: maybe(v.number()),
  weiDecimals: maybe(v.number()),
  fullName: maybe(v.string()),
  isCanonical: maybe(v.boolean()),
});

/** A pair's tokens by their `index`. */
const Pair = v.object({ index: v.number(), tokens: v.array(v.number()) });

const Context = v.object({
  coin: maybe(v.string()),
  markPx: MaybeFigureText,
  midPx: MaybeFigureText,
  prevDayPx: MaybeFigureText,
});

/** The spot tokens and pairs, and each pair's context. Pairs and contexts are found by their places, so all keep theirs. */
export const SpotMarkets = v.tuple([
  v.object({
    tokens: knownItems(Token),
    universe: v.array(v.fallback(Pair, { index: -1, tokens: [] })),
  }),
  v.array(v.fallback(Context, {})),
]);

export type SpotMarkets = v.InferOutput<typeof SpotMarkets>;
