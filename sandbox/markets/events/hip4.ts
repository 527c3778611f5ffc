/*
 * Serves the HIP-4 part of the world over three routes: a paged list of events, the order book of
 * one outcome and the candles of one side. Each answer is worked out from the world at the
 * sandbox's clock, and nothing is stored here. Markets are turned into their sent form first and
 * events are put together from those, so the status of an event follows from its markets. A quote
 * holds the price of side 0 (YES); side 1 is shown as one minus it.
 */
import { discoveryPaths } from '../../../src/core/backendPaths.ts';
import type {
  Hip4EventDto,
  Hip4HistoryDto,
  Hip4Interval,
  Hip4MarketDto,
  Hip4OrderbookDto,
  Hip4Payoff,
  Hip4SourceMeta,
} from '../../../src/core/predictions/discovery/hip4Contract.ts';
import { backend, notFound, Refusal } from '../../backend/api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { chanceAt, hashText } from '../noise.ts';
import { bookOf, tradingQuote } from '../world/quotes.ts';
import { allEvents, findMarket, isTrading, opensAt, quoteOf, resolutionOf } from '../world/world.ts';
import { DAY, HOUR, MINUTE, type WorldEvent, type WorldMarket } from '../world/worldModel.ts';
import { idOf, numberOf } from './eventLists.ts';

/** The catalogue of HIP-4 outcomes in its versioned forms. */

const INTERVALS: Record<Hip4Interval, number> = {
  '1m': MINUTE,
  '3m': 3 * MINUTE,
  '5m': 5 * MINUTE,
  '15m': 15 * MINUTE,
  '30m': 30 * MINUTE,
  '1h': HOUR,
  '2h': 2 * HOUR,
  '4h': 4 * HOUR,
  '8h': 8 * HOUR,
  '12h': 12 * HOUR,
  '1d': DAY,
  '3d': 3 * DAY,
  '1w': 7 * DAY,
  '1M': 30 * DAY,
};

/**
 * Case counts: '1m' is a minute, '1M' is thirty days. `hasOwn` keeps inherited names such as
 * "toString" from passing as intervals.
 */
const isInterval = (value: string): value is Hip4Interval => Object.hasOwn(INTERVALS, value);
const iso = (at: number) => new Date(at).toISOString();

const metaAt = (sandbox: Sandbox, cacheState: Hip4SourceMeta['cacheState']): Hip4SourceMeta => ({
  source: 'HYPERLIQUID_INFO',
  observedAt: iso(sandbox.now()),
  cacheState,
  revision: null,
  network: 'mainnet',
});

/**
 * The kind of odds decides the form. For price odds, the market's index picks its rung as the
 * threshold, so `rungs` must be in the same order as the event's markets.
 */
function payoffOf(market: WorldMarket): Hip4Payoff {
  const { odds, endsAt } = market.event;
  if (odds.kind === 'price') {
    return {
      source: 'legacy',
      kind: 'binary_at_time',
      underlying: odds.asset,
      threshold: String(odds.rungs[market.index]),
      deadline: iso(endsAt),
      twapSeconds: null,
      period: null,
      priceDescription: null,
    };
  }
  if (odds.kind === 'exclusive') {
    return {
      source: 'legacy',
      kind: 'categorical',
      selectionLabel: market.groupItemTitle ?? market.question,
    };
  }
  return { source: 'provider', kind: 'custom' };
}

/**
 * A market without an outcome id counts as outcome 0, here and in every id built from it.
 */
const outcomeOf = (market: WorldMarket): number => market.outcomeId ?? 0;

function marketDto(sandbox: Sandbox, market: WorldMarket): Hip4MarketDto {
  const { event } = market;
  const outcome = outcomeOf(market);
  const resolution = resolutionOf(sandbox, market);
  const { price } = quoteOf(sandbox, market);
  // The event's volume is split evenly: 1000 over three markets shows 333 for each, so the parts
  // need not add up to the event's own figure. Both sides repeat the same number.
  const volume24h = String(Math.round(event.volume24h / event.markets.length));
  // Only a resolution settles a market; one whose end time has passed without a resolution still
  // reads "open".
  const state = resolution ? 'settled' : 'open';
  // For outcome 101, side 1 gets the encoding "1011", the token name "+1011" and the asset id
  // 100001011. With a price of 0.63 the mark prices are "0.63" and "0.37"; going through `toFixed`
  // and `Number` removes floating-point noise and trailing zeros.
  const side = <Index extends 0 | 1>(sideIndex: Index) => ({
    side: sideIndex === 0 ? ('YES' as const) : ('NO' as const),
    sideIndex,
    label: market.outcomes[sideIndex],
    encoding: `${outcome}${sideIndex}`,
    coin: market.tokenIds[sideIndex],
    tokenName: `+${outcome}${sideIndex}`,
    assetId: String(100_000_000 + outcome * 10 + sideIndex),
    markPrice: String(Number((sideIndex === 0 ? price : 1 - price).toFixed(4))),
    volume24h,
  });
  // The event id tells the container: "outcome-…" stands alone, anything else is read as
  // "question-" plus a number, so "question-12" gives 12. In the settlement, winner 0 pays YES "1"
  // and NO "0", winner 1 the reverse; until then the payouts are null.
  return {
    id: `hyperliquid:outcome-${outcome}`,
    providerMarketId: `outcome-${outcome}`,
    platform: 'hyperliquid',
    outcomeId: outcome,
    eventId: `hyperliquid:${event.id}`,
    container: event.id.startsWith('outcome-')
      ? { kind: 'standalone' }
      : {
          kind: 'question_child',
          questionId: Number(event.id.slice('question-'.length)),
          questionState: resolution ? 'settled' : 'active',
          selectionIndex: market.index,
        },
    title: market.groupItemTitle ?? event.title,
    description: event.description,
    payoff: payoffOf(market),
    template: null,
    quoteToken: 'USDC',
    venue: 'hyperliquid',
    feeScale: null,
    deployerFeeScale: null,
    deployer: null,
    status: state,
    endTime: iso(event.endsAt),
    volume24h,
    sides: [side(0), side(1)],
    settlement: {
      state,
      fraction: resolution ? String(1 - resolution.winner) : null,
      yesPayout: resolution ? String(1 - resolution.winner) : null,
      noPayout: resolution ? String(resolution.winner) : null,
      details: null,
    },
  };
}

function eventDto(sandbox: Sandbox, event: WorldEvent): Hip4EventDto {
  const markets = event.markets.map((market) => marketDto(sandbox, market));
  // With three markets, none settled makes the event "open", one or two "partially_settled", three
  // "settled". An event without markets is "open", since zero settled is tested first.
  const settled = markets.filter(({ status }) => status === 'settled');
  return {
    id: `hyperliquid:${event.id}`,
    providerEventId: event.id,
    platform: 'hyperliquid',
    containerKind: event.id.startsWith('outcome-') ? 'standalone' : 'question',
    title: event.title,
    description: event.description,
    status:
      settled.length === 0 ? 'open' : settled.length === markets.length ? 'settled' : 'partially_settled',
    endTime: iso(event.endsAt),
    volume24h: String(event.volume24h),
    fallbackOutcomeId: null,
    settledOutcomeIds: settled.map(({ outcomeId }) => outcomeId),
    marketIds: markets.map(({ id }) => id),
    markets,
  };
}

/**
 * A market that no longer trades still answers with both sides, each marked "empty" and without
 * levels, while the book as a whole stays "complete".
 */
function orderbookDto(sandbox: Sandbox, market: WorldMarket): Hip4OrderbookDto {
  const outcome = outcomeOf(market);
  const trading = isTrading(sandbox, market);
  const side = (index: 0 | 1) => {
    const { bids, asks } = trading ? bookOf(market, index, sandbox.now()) : { bids: [], asks: [] };
    // The order count is derived from the size and lies between 1 and 5: a size of 12.4 is sent as
    // "12" with 1 + 12 % 5 = 3 orders.
    const level = ({ price, size }: { price: number; size: number }) => ({
      price: String(price),
      size: String(Math.round(size)),
      orderCount: 1 + (Math.round(size) % 5),
    });
    return {
      side: index === 0 ? ('YES' as const) : ('NO' as const),
      coin: market.tokenIds[index],
      assetId: String(100_000_000 + outcome * 10 + index),
      state: trading ? ('complete' as const) : ('empty' as const),
      bids: bids.map(level),
      asks: asks.map(level),
      observedAt: iso(sandbox.now()),
      errorCode: null,
    };
  };
  return {
    version: 'hip4-orderbook-v1',
    marketId: `hyperliquid:outcome-${outcome}`,
    outcomeId: outcome,
    state: 'complete',
    sides: [side(0), side(1)],
  };
}

/** Candles of one side; a span of more than 2000 candles shows its end. */
function candles(
  sandbox: Sandbox,
  market: WorldMarket,
  side: 0 | 1,
  { span, from, to }: { span: number; from: number; to: number },
): Hip4HistoryDto['candles'] {
  // No candle starts in the future or after the event has ended, whatever the request asks for.
  const end = Math.min(to, sandbox.now(), market.event.endsAt);
  // Rounding down to a multiple of the span puts candles on a fixed grid: with hourly candles, a
  // start at 10:20 gives a first candle at 10:00. It also means that the limit of 2000 can yield
  // one candle more.
  const first = Math.floor(Math.max(from, opensAt(market.event), end - 2000 * span) / span) * span;
  // Times past the end take the price at the end, so a candle that is still running closes at the
  // latest price.
  const priceAt = (at: number) => {
    const { price } = tradingQuote(market, Math.min(at, end));
    return Number((side === 0 ? price : 1 - price).toFixed(4));
  };
  const made: Hip4HistoryDto['candles'] = [];
  for (let openTime = first; openTime < end; openTime += span) {
    // Five evenly spaced samples stand for the whole candle. The last one falls on the opening
    // time of the next candle, so full neighbours join without a gap, and high and low always
    // enclose open and close.
    const prices = [0, 0.25, 0.5, 0.75, 1].map((part) => priceAt(openTime + span * part));
    // The inputs are the market and the candle's place on the grid, not the side, so YES and NO
    // show the same volume.
    const volume = 100 + 900 * chanceAt(hashText(market.slug), Math.floor(openTime / span));
    made.push({
      openTime,
      closeTime: openTime + span - 1,
      open: String(prices[0]),
      close: String(prices.at(-1)),
      high: String(Math.max(...prices)),
      low: String(Math.min(...prices)),
      volume: volume.toFixed(0),
      tradeCount: Math.round(volume / 60),
    });
  }
  return made;
}

export function hip4(sandbox: Sandbox): void {
  // The path carries the bare outcome id, while the world is searched with "hip4-" in front of it.
  const needOutcome = (id: string): WorldMarket => {
    const market = findMarket(sandbox, `hip4-${id}`);
    if (!market) throw notFound('This outcome');
    return market;
  };
  backend(sandbox, (routes) => {
    routes.get(`/v1${discoveryPaths.hip4Events}`, (c) => {
      const events = allEvents(sandbox).filter(({ platform }) => platform === 'hyperliquid');
      // The cursor is an offset written as text. Over 250 events with a limit of 100 the answers
      // carry "100", "200" and then null. A cursor that is no number starts from the beginning.
      const from = Number(c.req.query('cursor') ?? 0) || 0;
      // At least one event per page, since a limit of 0 would hand back the same cursor for ever.
      const limit = Math.max(numberOf(c, 'limit', 100, 100), 1);
      const hasMore = from + limit < events.length;
      return c.json({
        version: 'hip4-events-v1',
        data: events.slice(from, from + limit).map((event) => eventDto(sandbox, event)),
        cursor: hasMore ? String(from + limit) : null,
        hasMore,
        meta: metaAt(sandbox, 'fresh'),
      });
    });
    routes.get('/v1/hip4/outcomes/:id/orderbook', (c) =>
      c.json({ data: orderbookDto(sandbox, needOutcome(idOf(c))), meta: metaAt(sandbox, 'live') }),
    );
    routes.get('/v1/hip4/outcomes/:id/history', (c) => {
      const market = needOutcome(idOf(c));
      const { side, interval = '', startTime, endTime } = c.req.query();
      const [from, to] = [Number(startTime), Number(endTime)];
      // A missing or unreadable time becomes NaN, and every comparison with NaN is false. `!(from
      // < to)` therefore refuses it, which `from >= to` would not.
      if (!isInterval(interval) || (side !== 'YES' && side !== 'NO') || !(from < to)) {
        throw new Refusal(400, 'INVALID_REQUEST', 'side, interval, startTime and endTime are required.');
      }
      const sideIndex = side === 'YES' ? 0 : 1;
      const data: Hip4HistoryDto = {
        version: 'hip4-history-v1',
        marketId: `hyperliquid:outcome-${outcomeOf(market)}`,
        outcomeId: outcomeOf(market),
        side,
        coin: market.tokenIds[sideIndex],
        interval,
        observedAt: iso(sandbox.now()),
        candles: candles(sandbox, market, sideIndex, { span: INTERVALS[interval], from, to }),
      };
      return c.json({ data, meta: metaAt(sandbox, 'fresh') });
    });
  });
}
