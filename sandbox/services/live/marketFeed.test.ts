import type { Json } from '../../api.ts';
import { createSandbox } from '../../sandbox.ts';
import { services } from '../../services.ts';
import { shapeBook } from '../../world/markets/bookShapes.ts';
import { needMarket } from '../../world/markets/marketViews.ts';
import { tellNews } from '../../world/markets/quotes.ts';
import { breakVenueFeed } from '../../world/markets/venueFeed.ts';
import { bookChangedAt, quoteOf } from '../../world/markets/world.ts';
import { marketFeed } from './marketFeed.ts';

const MARKET = 'will-turnout-in-the-norlund-election-exceed-70';

test('a book is told once, then what changes in it, and nothing while the venue is away', () => {
  let now = Date.UTC(2026, 2, 2, 12);
  const sandbox = createSandbox(services, { now: () => now });
  const market = needMarket(sandbox, MARKET);
  tellNews(market.event, 0.4, now);
  const jobs: (() => void)[] = [];
  let heard: (Json & { type: string })[] = [];
  const answers = marketFeed(sandbox, {
    origin: 'http://localhost',
    send: (message) => void heard.push(message),
    onTick: (work) => void jobs.push(work),
    onClose: () => undefined,
  });
  // Forgets earlier messages, moves the clock and runs one tick, so the result holds only what
  // that tick sent.
  const typesAfter = (ms: number) => {
    heard = [];
    now += ms;
    for (const work of jobs) work();
    return heard.map(
      ({ type, connected }) => type.replace('POLYMARKET_', '') + (connected === false ? ' lost' : ''),
    );
  };
  const [tokenId] = market.tokenIds;
  answers.SUBSCRIBE_POLYMARKET_ORDERBOOK?.({ tokenIds: [tokenId] });
  // The repeated subscription must not tell the book a second time.
  answers.SUBSCRIBE_POLYMARKET_ORDERBOOK?.({ tokenIds: [tokenId] });
  expect(heard.filter(({ type }) => type === 'POLYMARKET_BOOK')).toHaveLength(1);

  // Nobody does anything: the book keeps its time.
  shapeBook(market, 'silent', now);
  expect(typesAfter(600_000)).toEqual([]);
  expect(now - bookChangedAt(sandbox, market)).toBeGreaterThan(600_000);

  shapeBook(market, null, now);
  tellNews(market.event, 0.7, now);
  // No time passes here; the news alone makes the book newer than the one last told.
  expect(typesAfter(0)).toEqual(['PRICE_CHANGE', 'BEST_BID_ASK']);
  const { bid, ask } = quoteOf(sandbox, market);
  expect(heard[0]?.data).toMatchObject({
    price_changes: [{ asset_id: tokenId, best_bid: String(bid), best_ask: String(ask) }],
    timestamp: String(now),
  });
  shapeBook(market, 'one-sided', now + 1);
  // Losing the ask side changes the best prices, so both messages come, with an empty text for the
  // ask.
  expect(typesAfter(1)).toEqual(['PRICE_CHANGE', 'BEST_BID_ASK']);
  expect(heard[0]?.data).toMatchObject({ price_changes: [{ best_bid: String(bid), best_ask: '' }] });

  breakVenueFeed(sandbox, 60_000);
  expect(typesAfter(0)).toEqual(['MARKET_STATUS lost']);
  tellNews(market.event, 0.2, now + 1);
  // Half of the 60,000 ms outage is over, and the news told meanwhile stays unheard.
  expect(typesAfter(30_000)).toEqual([]);
  // The outage ends with this tick. The news arrives as part of a whole book, not as a price
  // change.
  expect(typesAfter(30_000)).toEqual(['MARKET_STATUS', 'BOOK']);
});
