/*
 * Turns the simulated markets into the exchange's metadata, prices, contexts, books, trades and
 * candles. Prices come from the world's books at the sandbox's present time; volumes, funding
 * rates, hashes and addresses are derived from names and ids, so repeated requests agree without
 * anything being stored here. Metadata and contexts are separate lists that clients match by
 * position, so both have to keep the same market order.
 */
import { digest } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { withGaps } from '../../../world/gaps.ts';
import { ONE, text, units } from '../../../world/hyperliquid/amounts.ts';
import {
  bookFor,
  type CrowdTrade,
  isOpen,
  type Level,
  markOf,
  payoutOf,
  priceAt,
  tickAt,
} from '../../../world/hyperliquid/books.ts';
import { candlesOf, type Interval } from '../../../world/hyperliquid/candles.ts';
import {
  DEXES,
  type Dex,
  type Market,
  outcomeEvents,
  outcomeSides,
  type PerpMarket,
  perpsOf,
  SPOT_PAIRS,
  TOKENS,
  tokenNumber,
  USDC_TOKEN_ID,
} from '../../../world/hyperliquid/markets.ts';
import { DAY, HOUR } from '../../../world/markets/catalogue/worldModel.ts';
import { chanceAt, hashText } from '../../../world/noise.ts';

/** Markets in the exchange's own forms, the same over `/info` and the socket. */

const addressFor = (...seed: unknown[]) => `0x${digest(...seed).slice(0, 40)}`;

/** The pairs in the order of their numbers, then the sides of every outcome that is not settled. */
function spotMarkets(sandbox: Sandbox): Market[] {
  // A side leaves the list as soon as it has a payout, even a payout of zero, because the test is
  // for `undefined`.
  const sides = outcomeEvents(sandbox).flatMap(({ markets }) => markets.flatMap(outcomeSides));
  return [...SPOT_PAIRS, ...sides.filter((side) => payoutOf(sandbox, side) === undefined)];
}

/**
 * Spot pairs and outcome sides are added for the unnamed dex only; a named dex lists just its own
 * perps.
 */
export function mids(sandbox: Sandbox, dex: Dex): Record<string, string> {
  const markets = [...perpsOf(dex), ...(dex === '' ? spotMarkets(sandbox) : [])];
  return Object.fromEntries(markets.map((market) => [market.coin, text(markOf(sandbox, market))]));
}

export const perpMeta = (dex: Dex) => ({
  universe: perpsOf(dex).map(({ coin, sizeDecimals, maxLeverage }) => ({
    name: coin,
    szDecimals: sizeDecimals,
    maxLeverage,
    marginTableId: maxLeverage,
  })),
  marginTables: [],
  collateralToken: tokenNumber('USDC'),
});

/**
 * The unnamed dex is sent as `null` but keeps its place, so the positions of the others still
 * match `DEXES`.
 */
export const perpDexes = () =>
  DEXES.map((name) =>
    name === ''
      ? null
      : {
          name,
          fullName: name.toUpperCase(),
          deployer: addressFor('deployer', name),
          oracleUpdater: null,
          feeRecipient: null,
          assetToStreamingOiCap: [],
          subDeployers: [],
          deployerFeeScale: '1',
          lastDeployerFeeScaleChangeTime: '1970-01-01T00:00:00',
          assetToFundingMultiplier: [],
          assetToFundingInterestRate: [],
        },
  );

/**
 * Pairs and tokens are numbered by their place in `SPOT_PAIRS` and `TOKENS`; reordering either
 * list would renumber them for clients. A pair whose name starts with `@` is not canonical.
 */
export const spotMeta = () => ({
  universe: SPOT_PAIRS.map(({ coin, token }, index) => ({
    tokens: [tokenNumber(token), tokenNumber('USDC')],
    name: coin,
    index,
    isCanonical: !coin.startsWith('@'),
  })),
  tokens: TOKENS.map((token, index) => ({
    ...token,
    index,
    tokenId: token.name === 'USDC' ? USDC_TOKEN_ID : `0x${digest('token', token.name).slice(0, 32)}`,
    evmContract: null,
    deployerTradingFeeShare: '0',
  })),
});

/**
 * A pair or perp has a constant volume: a million dollars plus an amount from the coin's hash. An
 * outcome takes an equal share of its event's volume, so 900 dollars over 3 markets is 300 for
 * each, and both sides of a market show the same figure.
 */
function dayVolume(market: Market): bigint {
  if (market.kind !== 'outcome') return units(1_000_000 + (hashText(market.coin) % 90_000_000));
  const { volume24h, markets } = market.place.market.event;
  return units(Math.round(volume24h / markets.length));
}

/**
 * Volume and mark have the same scale, so their quotient is a plain whole number: 1,000,000
 * dollars at a mark of 50 is 20,000. The check for zero is needed because bigint division by zero
 * throws. A market that is not open has a mark but no mid.
 */
function context(sandbox: Sandbox, market: Market) {
  const mark = markOf(sandbox, market);
  return {
    prevDayPx: text(priceAt(market, sandbox.now() - DAY)),
    dayNtlVlm: text(dayVolume(market)),
    dayBaseVlm: String(mark === 0n ? 0n : dayVolume(market) / mark),
    markPx: text(mark),
    midPx: isOpen(sandbox, market) ? text(mark) : null,
  };
}

/**
 * Fixed for each coin and hour. A draw of 0.3 gives no funding, a lower one a negative rate; 0.8
 * gives 0.5 / 25,000 = 0.00002.
 */
const fundingRate = ({ coin }: PerpMarket, at: number): string =>
  text(units((chanceAt(hashText(`funding/${coin}`), Math.floor(at / HOUR)) - 0.3) / 25_000));

export function perpContext(sandbox: Sandbox, market: PerpMarket) {
  const mark = markOf(sandbox, market);
  const tick = tickAt(market, mark);
  // Open interest is twice the day's volume in coins, and dividing by the mark needs it to be
  // above zero. The impact prices lie one tick to either side of the mark.
  const shown = {
    ...context(sandbox, market),
    funding: fundingRate(market, sandbox.now()),
    openInterest: String((2n * dayVolume(market)) / mark),
    premium: '0',
    oraclePx: text(mark),
    impactPxs: [text(mark - tick), text(mark + tick)],
  };
  // A thin book has no price in its middle.
  return withGaps(shown, market.coin, { midPx: null, premium: null, impactPxs: null });
}

export const perpContexts = (sandbox: Sandbox, dex: Dex) =>
  perpsOf(dex).map((market) => perpContext(sandbox, market));

export function spotContext(sandbox: Sandbox, market: Market) {
  // Dividing by `ONE` removes the fixed-point scale and leaves a whole number: a volume of 300
  // dollars gives a supply of 6000.
  const supply = String((20n * dayVolume(market)) / ONE);
  const shown = {
    ...context(sandbox, market),
    coin: market.coin,
    circulatingSupply: supply,
    totalSupply: supply,
  };
  // Only the mid can be missing here, since a spot context has no premium or impact prices.
  return withGaps(shown, market.coin, { midPx: null });
}

export const spotContexts = (sandbox: Sandbox) =>
  spotMarkets(sandbox).map((market) => spotContext(sandbox, market));

/**
 * The next full hour, strictly later than now: 9:00 and 9:59 both give 10:00. The rate is the one
 * that `perpContext` will show once that hour begins.
 */
export function predictedFundings(sandbox: Sandbox) {
  const nextFundingTime = (Math.floor(sandbox.now() / HOUR) + 1) * HOUR;
  return perpsOf('').map((market) => [
    market.coin,
    [
      [
        'HlPerp',
        { fundingRate: fundingRate(market, nextFundingTime), nextFundingTime, fundingIntervalHours: 1 },
      ],
    ],
  ]);
}

/**
 * The client tells the sides apart by position alone: bids first, then asks.
 */
export function book(sandbox: Sandbox, market: Market) {
  const { bids, asks } = bookFor(sandbox, market);
  const level = ({ price, size, orders }: Level) => ({ px: text(price), sz: text(size), n: orders });
  return { coin: market.coin, time: sandbox.now(), levels: [bids.map(level), asks.map(level)] };
}

/**
 * Hash and both users are derived from the trade's id, so a trade looks the same each time it is
 * sent.
 */
export const tradeView = ({ coin }: Market, { id, isBuy, price, size, at }: CrowdTrade) => ({
  coin,
  side: isBuy ? 'B' : 'A',
  px: text(price),
  sz: text(size),
  time: at,
  hash: `0x${digest('trade', coin, id)}`,
  tid: id,
  users: [addressFor('buyer', id), addressFor('seller', id)],
});

/**
 * Prices and volume are passed on as `candlesOf` gives them, without going through `text` as in
 * the other views.
 */
export const candles = (sandbox: Sandbox, market: Market, interval: Interval, from: number, to: number) =>
  candlesOf(sandbox, market, { interval, from, to }).map((candle) => ({
    t: candle.openTime,
    T: candle.closeTime,
    s: market.coin,
    i: interval,
    o: candle.open,
    c: candle.close,
    h: candle.high,
    l: candle.low,
    v: candle.volume,
    n: candle.tradeCount,
  }));
