import { aMarket, anEvent } from '@/core/markets/market.fixture';
import { getOutcomeDisplayLabel } from '@/core/markets/texts/outcomeTexts';
import { getEventsLiveOddsTokenIds } from '@/core/realtime/liveOdds/liveOddsTokens';
import {
  filterMarketCardEvents,
  projectUsablePredictionDiscoveryEvent,
} from '@/features/discovery/feed/cardEvents';
import { getMarketCardAmbientGradient, getMultiOutcomeAccent } from './ambience';
import { isHip4PriceEvent } from './hip4Price';
import { getCardsLiveOddsTokenIds } from './liveTokens';
import { attachMarketOutcomeImages, hasDistinctOutcomeImages } from './outcomeImages';

test('a list shows the events of its venue and category; other venues never', () => {
  const events = [
    anEvent({ id: 'sport', tags: [' Sports '] }),
    anEvent({ id: 'unnamed', platform: undefined, category: 'Politics' }),
    anEvent({ id: 'hip4', platform: 'hyperliquid', tags: ['sports'] }),
    anEvent({ id: 'kalshi', platform: 'kalshi' }),
  ];
  const ids = (...choice: [boolean, string, string]) =>
    filterMarketCardEvents(events, ...choice).map(({ id }) => id);
  expect(ids(false, 'polymarket', 'politics')).toEqual(['sport', 'unnamed', 'hip4']);
  expect(ids(true, 'all', ' SPORTS')).toEqual(['sport']);
  expect(ids(true, 'all', 'hyperliquid')).toEqual(['hip4']);
  expect(ids(true, 'polymarket', 'all')).toEqual(['sport', 'unnamed']);
  const themed = filterMarketCardEvents(
    [...events, anEvent({ title: 'Number of #tweets in May' })],
    false,
    'all',
    'all',
    'mentions',
  );
  expect(themed).toHaveLength(1);
});

test('only markets that can be traded stay, and an event that loses none stays itself', () => {
  const whole = anEvent();
  expect(projectUsablePredictionDiscoveryEvent(whole)).toBe(whole);
  const closed = aMarket({ id: 'closed', status: 'closed' });
  const untradeable = aMarket({ id: 'no token', tokenIds: [] });
  const [open] = whole.markets;
  const project = (fields: Parameters<typeof anEvent>[0]) =>
    projectUsablePredictionDiscoveryEvent(anEvent(fields));
  expect(project({ markets: [closed, ...whole.markets, untradeable] })?.markets).toEqual([open]);
  expect([project({ markets: [closed] }), project({ status: 'closed' })]).toEqual([null, null]);
});

test('price events of HIP-4, by their own word, their payoff or their form', () => {
  const read = (fields: object) => isHip4PriceEvent({ markets: [{}], ...fields });
  const pays = (kind: string) => [{ backendPayoff: { kind } }];
  expect(read({ description: 'x metadata=a:b|category: price ', markets: pays('other') })).toBe(true);
  expect(read({ description: 'x metadata=category:news', priceBucket: {} })).toBe(false);
  expect(read({ markets: pays('binary_touch') })).toBe(true);
  expect(read({ markets: pays('categorical') })).toBe(false);
  expect(read({ type: 'priceBinary' })).toBe(false);
  expect(read({ type: 'priceBinary', priceBinary: {} })).toBe(true);
});

test.each([
  ['↓ $90,000', 'Will Bitcoin dip to $90,000 in May?', 'Falls to $90,000'],
  ['↑ $150,000', 'Will Bitcoin hit $150,000?', 'Rises to $150,000'],
  ['↓ $90,000', 'Bitcoin under $90,000?', '↓ $90,000'],
  ['↓ $90', 'Will it dip to $90,000?', '↓ $90'],
  ['below 950', 'Price of ether on May 1?', 'Below $950'],
  ['above 1,500', 'Ether above $1,500?', 'Above $1.5K'],
  ['99,500 to 100,000', 'Bitcoin price on May 1?', '$99.5K - $100.0K'],
  ['above 90', 'Points in the final?', 'Above 90'],
  ['1,500 to 2,000', 'Measles cases in May?', '1,500 - 2,000'],
  ['Above 1.2.3', '', 'Above 1.2.3'],
  [' Above average ', '', 'Above average'],
  ['Draw (Everton vs. Chelsea)', 'Will it end in a draw?', 'Draw'],
])('"%s" under "%s" reads "%s"', (label, question, text) => {
  expect(getOutcomeDisplayLabel(label, question)).toBe(text);
});

test('the wash of a card, and the accents of its rows', () => {
  const tone = (text: string) => getMarketCardAmbientGradient(text).tone;
  expect(['Crypto markets', 'AI', 'Politically', ''].map(tone)).toEqual([
    'finance',
    'technology',
    'general',
    'general',
  ]);
  expect(getMarketCardAmbientGradient('bitcoin').backgroundImage).toBe(
    'radial-gradient(ellipse at top right, rgba(91, 211, 184, 0.09) 0%, rgba(91, 211, 184, 0.035) 34%, transparent 68%), ' +
      'radial-gradient(ellipse at right, rgba(91, 199, 226, 0.06) 0%, rgba(91, 199, 226, 0.02) 38%, transparent 72%)',
  );
  expect([getMultiOutcomeAccent(4), getMultiOutcomeAccent(0, ' red ')]).toEqual(['#F5C542', 'red']);
});

test("outcomes borrow their market's picture, and show pictures only when each has its own", () => {
  const markets = [aMarket({ id: 'a', imageUrl: 'a.png' }), aMarket({ id: 'b', imageUrl: ' ' })];
  const [own, borrowed, none] = attachMarketOutcomeImages({ markets }, [
    { marketId: 'a', imageUrl: 'own.png' },
    { marketId: 'a' },
    { marketId: 'b' },
  ]);
  expect([own?.imageUrl, borrowed?.imageUrl, none?.imageUrl]).toEqual(['own.png', 'a.png', undefined]);
  expect(hasDistinctOutcomeImages([{ imageUrl: 'a' }, { imageUrl: 'b' }])).toBe(true);
  expect(hasDistinctOutcomeImages([{ imageUrl: 'a' }, { imageUrl: ' a ' }])).toBe(false);
  expect(hasDistinctOutcomeImages([{ imageUrl: 'a' }, {}])).toBe(false);
});

test('what the cards show is live, however many other answers their events have', () => {
  const answers = Array.from({ length: 40 }, (_, index) => {
    const chance = (index + 1) / 100;
    const outcomes = [['Yes', chance] as const, ['No', 1 - chance] as const];
    const id = `${index + 10}`;
    return aMarket({ id, groupItemTitle: `Runner ${id}`, tokenIds: [`${id}y`, `${id}n`], outcomes });
  });
  const other = (platform: string, ...tokenIds: string[]) =>
    anEvent({ platform, markets: [aMarket({ tokenIds })] });
  const events = [
    anEvent({ markets: answers }),
    other('polymarket', '98', '99'),
    other('hyperliquid', '1', '2'),
  ];
  const followed = getCardsLiveOddsTokenIds(events, 48);
  expect(followed).toHaveLength(48);
  expect(followed.slice(0, 6)).toEqual(['47y', '48y', '49y', '98', '99', '10n']);
  // With room for all, the order is the only difference.
  expect(getCardsLiveOddsTokenIds(events, 100).sort()).toEqual(getEventsLiveOddsTokenIds(events, 100));
});
