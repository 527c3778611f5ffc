/*
 * Serves HIP-4 outcomes as events with their markets, as order books and as candle history, all
 * read from the sandbox's simulated world. Each market is an outcome with a YES side at index 0
 * and a NO side at index 1, and the outcome number plus that index yields the ids that clients
 * use. Settlement drives the status of a market and, through its markets, that of the event. Two
 * levers change the shared set of lost books, which the order book answer consults for each side.
 */
import { discoveryPaths } from '../../../src/core/backendPaths.ts';
import type {
  Hip4EventDto,
  Hip4HistoryDto,
  Hip4MarketDto,
  Hip4OrderbookDto,
  Hip4Payoff,
  Hip4SourceMeta,
} from '../../../src/core/predictions/discovery/hip4Contract.ts';
import { backend, idOf, notFound, numberOf, Refusal } from '../../api.ts';
import { addLever, field } from '../../levers.ts';
import type { Sandbox } from '../../sandbox.ts';
import { withGaps } from '../../world/gaps.ts';
import { ONE, text } from '../../world/hyperliquid/amounts.ts';
import { bookFor, type Level } from '../../world/hyperliquid/books.ts';
import { candlesOf, isInterval } from '../../world/hyperliquid/candles.ts';
import { lostBooks } from '../../world/hyperliquid/lostBooks.ts';
import { outcomeEvents, outcomeOptions, outcomeSide, outcomeVenue } from '../../world/hyperliquid/markets.ts';
import { settlementOf } from '../../world/hyperliquid/settlements.ts';
import { expiryText } from '../../world/markets/catalogue/hip4.ts';
import { DAY, type WorldEvent, type WorldMarket } from '../../world/markets/catalogue/worldModel.ts';
import { findMarket, isTrading, quoteOf } from '../../world/markets/world.ts';

/** The catalogue of HIP-4 outcomes in its versioned forms. */

const iso = (at: number) => new Date(at).toISOString();

/**
 * Callers choose just the cache state: "live" for order books, "fresh" for events and history. The
 * time is read from the sandbox's clock at each call.
 */
const metaAt = (sandbox: Sandbox, cacheState: Hip4SourceMeta['cacheState']): Hip4SourceMeta => ({
  source: 'HYPERLIQUID_INFO',
  observedAt: iso(sandbox.now()),
  cacheState,
  revision: null,
  network: 'mainnet',
});

/**
 * The kind of odds decides the payoff's shape. Price rungs use the market's index to find their
 * threshold, so with rungs 90, 100 and 110 the market at index 1 gets "100". Exclusive and range
 * markets have no threshold here and are told apart by their label.
 */
function payoffOf({ event, index, groupItemTitle, question }: WorldMarket): Hip4Payoff {
  const { odds, endsAt } = event;
  // Shared by the price and between cases, which have no averaging window. The touch case writes
  // out its own values, as it has a 60-second window and a price description.
  const rule = { deadline: iso(endsAt), twapSeconds: null, priceDescription: null };
  switch (odds.kind) {
    case 'price': {
      const threshold = String(odds.rungs[index]);
      const period = event.period ?? null;
      return { source: 'legacy', kind: 'binary_at_time', underlying: odds.asset, threshold, period, ...rule };
    }
    case 'touch':
      return {
        source: 'template',
        kind: 'binary_touch',
        underlying: odds.asset,
        target: String(odds.target),
        deadline: iso(endsAt),
        twapSeconds: 60,
        priceDescription: `the mark price of ${odds.asset}`,
      };
    case 'between': {
      const [low, high] = [String(odds.low), String(odds.high)];
      return { source: 'template', kind: 'scalar', underlying: odds.asset, low, high, ...rule };
    }
    case 'exclusive':
    case 'ranges':
      return { source: 'legacy', kind: 'categorical', selectionLabel: groupItemTitle ?? question };
    default:
      return { source: 'provider', kind: 'custom' };
  }
}

/**
 * Touch markets alone have a template. Its target and its "60" seconds repeat what payoffOf gives
 * for the same market, so a change to one has to be made in the other.
 */
function templateOf({ odds, endsAt }: WorldEvent): Hip4MarketDto['template'] {
  if (odds.kind !== 'touch') return null;
  const fields = { perp: odds.asset, target: String(odds.target), time: expiryText(endsAt), seconds: '60' };
  return { id: 'priceTouch', role: 'standalone', fields };
}

/** How long after its end an event stays in the catalogue. */
const LISTED_FOR = 30 * DAY;

/**
 * A market without an outcome id counts as outcome 0 in the ids built from this number.
 */
const outcomeOf = (market: WorldMarket): number => market.outcomeId ?? 0;

/** Nobody has named the day of what is so far off. */
const endTimeOf = (sandbox: Sandbox, { endsAt }: WorldEvent): string | null =>
  endsAt > sandbox.now() + 200 * DAY ? null : iso(endsAt);

function marketDto(sandbox: Sandbox, market: WorldMarket): Hip4MarketDto {
  const { event } = market;
  const outcome = outcomeOf(market);
  const settlement = settlementOf(sandbox, market);
  // Once settled, the price is the payout of YES and no longer a quote, so the sides' mark prices
  // agree with the settlement below.
  const price = settlement ? Number(text(settlement.toYes)) : quoteOf(sandbox, market).price;
  // The event's volume is split evenly among its markets and rounded. A volume of 1000 over three
  // markets gives "333" each, so the shares need not add up to the event's own figure.
  const volume24h = String(Math.round(event.volume24h / event.markets.length));
  const state = settlement ? 'settled' : 'open';
  // Builds one side from its index. For outcome 12, the NO side has the encoding "121", the token
  // name "+121" and the asset id 100000121. NO is priced as one minus YES; rounding to four places
  // turns a result like 0.09999999999999998 into "0.1".
  const side = <Index extends 0 | 1>(sideIndex: Index) =>
    withGaps(
      {
        side: sideIndex === 0 ? ('YES' as const) : ('NO' as const),
        sideIndex,
        label: market.outcomes[sideIndex],
        encoding: `${outcome}${sideIndex}`,
        coin: market.tokenIds[sideIndex],
        tokenName: `+${outcome}${sideIndex}`,
        assetId: String(100_000_000 + outcome * 10 + sideIndex),
        markPrice: String(Number((sideIndex === 0 ? price : 1 - price).toFixed(4))),
        volume24h,
      } as const,
      market.tokenIds[sideIndex],
      { markPrice: null, volume24h: null },
    );
  // The prefix of the event's id decides the container: "outcome-…" stands alone, while
  // "question-7" makes this a child of question 7. Range markets carry their position as the
  // description, such as "index:2". The payouts of YES and NO add up to ONE, and all settlement
  // amounts are null until there is a settlement.
  const dto: Hip4MarketDto = {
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
          questionState: settlement ? 'settled' : 'active',
          selectionIndex: market.index,
        },
    title: market.groupItemTitle ?? event.title,
    description: event.odds.kind === 'ranges' ? `index:${market.index}` : event.description,
    payoff: payoffOf(market),
    template: templateOf(event),
    quoteToken: 'USDC',
    venue: outcomeVenue(event),
    feeScale: null,
    deployerFeeScale: null,
    deployer: null,
    status: state,
    endTime: endTimeOf(sandbox, event),
    volume24h,
    sides: [side(0), side(1)],
    settlement: {
      state,
      fraction: settlement ? text(settlement.toYes) : null,
      yesPayout: settlement ? text(settlement.toYes) : null,
      noPayout: settlement ? text(ONE - settlement.toYes) : null,
      details: null,
    },
  };
  return withGaps(dto, market.conditionId, { volume24h: null, venue: null });
}

function eventDto(sandbox: Sandbox, event: WorldEvent): Hip4EventDto {
  const markets = event.markets.map((market) => marketDto(sandbox, market));
  // Counted from the finished market records, so the event cannot disagree with the markets listed
  // inside it. One settled out of three gives "partially_settled". Zero settled is tested first,
  // so an event without markets would be "open" and not "settled".
  const settled = markets.filter(({ status }) => status === 'settled');
  const dto: Hip4EventDto = {
    id: `hyperliquid:${event.id}`,
    providerEventId: event.id,
    platform: 'hyperliquid',
    containerKind: event.id.startsWith('outcome-') ? 'standalone' : 'question',
    title: event.title,
    description: event.description,
    status:
      settled.length === 0 ? 'open' : settled.length === markets.length ? 'settled' : 'partially_settled',
    endTime: endTimeOf(sandbox, event),
    volume24h: String(event.volume24h),
    fallbackOutcomeId: null,
    settledOutcomeIds: settled.map(({ outcomeId }) => outcomeId),
    marketIds: markets.map(({ id }) => id),
    markets,
  };
  return withGaps(dto, dto.id, { volume24h: null });
}

function orderbookDto(sandbox: Sandbox, market: WorldMarket): Hip4OrderbookDto {
  const outcome = outcomeOf(market);
  const trading = isTrading(sandbox, market);
  const lost = lostBooks(sandbox);
  const side = (index: 0 | 1) => {
    const coin = market.tokenIds[index];
    const shared = {
      side: index === 0 ? ('YES' as const) : ('NO' as const),
      coin,
      assetId: String(100_000_000 + outcome * 10 + index),
    };
    // A lost side returns before its book is read, with no levels and no observation time. The
    // other side is built independently and keeps its book.
    if (lost.has(coin)) {
      const errorCode = 'HIP4_UPSTREAM_UNAVAILABLE';
      return { ...shared, state: 'unavailable' as const, bids: [], asks: [], observedAt: null, errorCode };
    }
    const { bids, asks } = bookFor(sandbox, outcomeSide({ market, outcome: index }));
    const level = ({ price, size, orders }: Level) => ({
      price: text(price),
      size: text(size),
      orderCount: orders,
    });
    // The state follows whether the market trades, not how many levels the book has.
    return {
      ...shared,
      state: trading ? ('complete' as const) : ('empty' as const),
      bids: bids.map(level),
      asks: asks.map(level),
      observedAt: iso(sandbox.now()),
      errorCode: null,
    };
  };
  // The count of lost sides picks the overall state: 0 is "complete", 1 is "partial", 2 is
  // "unavailable". A market that no longer trades therefore still reads "complete" here, while its
  // sides say "empty".
  const lostSides = market.tokenIds.filter((coin) => lost.has(coin)).length;
  return {
    version: 'hip4-orderbook-v1',
    marketId: `hyperliquid:outcome-${outcome}`,
    outcomeId: outcome,
    state: (['complete', 'partial', 'unavailable'] as const)[lostSides] ?? 'unavailable',
    sides: [side(0), side(1)],
  };
}

export function hip4(sandbox: Sandbox): void {
  // Callers pass the bare outcome number, and the prefix is added here: "12" looks up "hip4-12".
  // Levers and endpoints share this, so an unknown outcome is refused in the same way by both.
  const needOutcome = (id: string): WorldMarket => {
    const market = findMarket(sandbox, `hip4-${id}`);
    if (!market) throw notFound('This outcome');
    return market;
  };
  addLever(sandbox, {
    path: '/hip4/lost-books',
    name: 'Lose an outcome’s book',
    about: 'The backend cannot serve one side’s order book any more; the other side’s stays.',
    fields: {
      outcome: field.text('Outcome', { options: () => outcomeOptions(sandbox) }),
      side: field.oneOf('Side', ['YES', 'NO']),
    },
    run({ outcome, side }) {
      const market = needOutcome(outcome);
      // Lost books are kept by the coin of a side, not by outcome, which is what lets one side
      // fail alone.
      lostBooks(sandbox).add(market.tokenIds[side === 'YES' ? 0 : 1]);
      return { message: `The ${side} book of "${market.question}" is unavailable.` };
    },
  });
  addLever(sandbox, {
    path: '/hip4/lost-books',
    method: 'DELETE',
    name: 'Find the outcomes’ books again',
    about: 'The backend serves every book.',
    fields: {},
    run() {
      // This clears the whole set, so books lost on other outcomes come back too.
      lostBooks(sandbox).clear();
      return { message: 'Every book is there.' };
    },
  });

  backend(sandbox, (routes) => {
    routes.get(`/v1${discoveryPaths.hip4Events}`, (c) => {
      const events = outcomeEvents(sandbox).filter(({ endsAt }) => endsAt > sandbox.now() - LISTED_FOR);
      // The cursor is an offset written as text. A missing or non-numeric one starts at the
      // beginning.
      const from = Number(c.req.query('cursor') ?? 0) || 0;
      // The lower bound of 1 makes each page move forward; with a limit of 0 the next cursor would
      // equal the current one and a client would never finish.
      const limit = Math.max(numberOf(c, 'limit', 100, 100), 1);
      // With 250 events and a limit of 100, the cursors are "100", then "200", then null, because
      // 300 is past the end. The offset counts into the list as it is at that request, so events
      // that drop out between pages shift the rest.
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
      // Written as !(from < to) and not as from >= to, because a missing time becomes NaN and
      // every comparison with NaN is false. This form refuses missing, equal and reversed times
      // alike.
      if (!isInterval(interval) || (side !== 'YES' && side !== 'NO') || !(from < to)) {
        throw new Refusal(400, 'INVALID_REQUEST', 'side, interval, startTime and endTime are required.');
      }
      // The same index selects the coin and the candles, which keeps both on the requested side.
      const sideIndex = side === 'YES' ? 0 : 1;
      const data: Hip4HistoryDto = {
        version: 'hip4-history-v1',
        marketId: `hyperliquid:outcome-${outcomeOf(market)}`,
        outcomeId: outcomeOf(market),
        side,
        coin: market.tokenIds[sideIndex],
        interval,
        observedAt: iso(sandbox.now()),
        candles: candlesOf(sandbox, outcomeSide({ market, outcome: sideIndex }), { interval, from, to }),
      };
      return c.json({ data, meta: metaAt(sandbox, 'fresh') });
    });
  });
}
