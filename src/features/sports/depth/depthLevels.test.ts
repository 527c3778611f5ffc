import {
  buildDepthRows,
  formatDepthCents,
  formatDepthSize,
  getTopDepthLevels,
  getTopOfBook,
} from './depthLevels';

const level = (price: number, size = 100) => ({ price, size });

test('only real levels count, best first', () => {
  const levels = [
    { price: '0.45', size: '100' },
    { price: 0.47, size: 50 },
    { price: 'soon', size: 10 },
    { price: 0.44, size: 0 },
    { price: -1, size: 5 },
    { price: null, size: 5 },
  ];
  const [low, high] = [level(0.45), level(0.47, 50)];
  expect(getTopDepthLevels(levels, 'bid')).toEqual([high, low]);
  expect(getTopDepthLevels(levels, 'ask')).toEqual([low, high]);
  expect(getTopDepthLevels(levels, 'bid', 1)).toEqual([high]);
  expect(getTopDepthLevels(null, 'bid')).toEqual([]);
});

test('the top of a book needs both sides, and may be crossed', () => {
  const top = getTopOfBook([level(0.4), level(0.47)], [level(0.52), level(0.6)]);
  expect(top).toMatchObject({ bestBid: 0.47, bestAsk: 0.52 });
  expect(top?.spread).toBeCloseTo(0.05);
  expect(top?.midpoint).toBeCloseTo(0.495);
  expect(getTopOfBook([level(0.55)], [level(0.5)])?.spread).toBeCloseTo(-0.05);
  expect(getTopOfBook([level(0.5)], undefined)).toBeNull();
});

test('the ladder pairs the ten best of both sides, each measured by its own largest', () => {
  const bids = Array.from({ length: 12 }, (_, index) => level(0.4 - index / 100, index === 2 ? 200 : 50));
  const rows = buildDepthRows(bids, [level(0.5, 9000), level(0.51, 90)]);
  expect(rows).toHaveLength(10);
  expect(rows[0]).toMatchObject({ bid: { price: 0.4, share: 0.25 }, ask: { price: 0.5, share: 1 } });
  expect(rows[1]?.ask?.share).toBeCloseTo(0.01);
  expect(rows[2]).toEqual({ index: 2, bid: expect.objectContaining({ share: 1 }), ask: undefined });
});

test('prices are written in cents, sizes shortly', () => {
  expect([0.455, 0.5, Number.NaN, Number.POSITIVE_INFINITY].map(formatDepthCents)).toEqual([
    '45.5¢',
    '50.0¢',
    '--',
    '--',
  ]);
  expect([999, 999.6, 1500, 2_500_000].map(formatDepthSize)).toEqual(['999', '1000', '1.5K', '2.5M']);
});
