import { startTestApp } from '@test/testApp';
import { type ComboMarket, listComboMarkets } from './comboMarkets';
import {
  computeComboQuoteFromPrices,
  formatComboOdds,
  getComboLegPositionIds,
  getComboLegPrice,
  getComboMarketLiveTokenIds,
  withComboLegPrice,
} from './comboQuote';

const market = (yes: object, no: object = {}): ComboMarket => ({
  conditionId: '0x1',
  title: 'Will it rain?',
  outcomes: { yes, no },
});

test.each([
  [[0.5, 0.5], 10, [0.25, 4, 40]],
  [[0.5, 0, 0.4, 45, -1, undefined], '12.5', [0.2, 5, 62.5]],
  [[0.5, 0.5], 'ten', [0.25, 4, 0]],
  [[0.5], 10, null],
  [[0.5, 45], 10, null],
  [Array(1100).fill(0.5), 1, null],
] as const)('prices %j with a stake of %s', (prices, stake, expected) => {
  const quote = computeComboQuoteFromPrices(prices, stake);
  const figures = quote && [quote.combinedPrice, quote.multiplier, quote.potentialPayout];
  expect(figures?.map((figure) => Number(figure.toFixed(6))) ?? null).toEqual(expected);
});

test.each([
  [4, '4.00x'],
  [12.34, '12.3x'],
  [9.999, '10.00x'],
  [0, '-'],
  [Number.POSITIVE_INFINITY, '-'],
  ['4', '-'],
])('the multiplier %s reads %s', (multiplier, text) => expect(formatComboOdds(multiplier)).toBe(text));

test('a leg’s price is a chance; another one makes a new leg, the same one does not', () => {
  const legAt = (indicativePrice: unknown) =>
    ({ market: market({}, { label: 'No', indicativePrice }), side: 'NO' }) as const;
  expect([55, 150, -0.2, 1, undefined, Number.NaN].map((price) => getComboLegPrice(legAt(price)))).toEqual([
    0.55,
    1,
    0,
    1,
    null,
    null,
  ]);
  const leg = legAt(0.4);
  expect([0.4, 40, null, '0.5'].map((price) => withComboLegPrice(leg, price) === leg)).toEqual([
    true,
    true,
    true,
    true,
  ]);
  expect(withComboLegPrice(leg, 0.42)).toEqual(legAt(0.42));
  expect(leg).toEqual(legAt(0.4));
});

test('position ids to follow: trimmed, each once, up to the limit', () => {
  const markets = [
    market({ positionId: ' a ' }, { positionId: 'b' }),
    market({ positionId: 'a' }, { positionId: '' }),
  ];
  expect(getComboMarketLiveTokenIds(markets)).toEqual(['a', 'b']);
  expect(getComboMarketLiveTokenIds(markets, 1)).toEqual(['a']);
  expect(getComboLegPositionIds(markets.map((one) => ({ market: one, side: 'NO' })))).toEqual(['b']);
});

test('the markets that the backend lists can be priced as they are', async () => {
  await startTestApp({ user: 'guest' });
  const { data } = await listComboMarkets({ limit: 40 });
  const legs = data.flatMap((game) => {
    const [listed] = Object.values(game.legs).flat();
    return listed ? { market: listed, side: 'YES' as const } : [];
  });
  const pair = legs.slice(0, 2);
  expect(new Set(getComboLegPositionIds(pair)).size).toBe(2);
  expect(computeComboQuoteFromPrices(pair.map(getComboLegPrice))?.multiplier).toBeGreaterThan(1);
});
