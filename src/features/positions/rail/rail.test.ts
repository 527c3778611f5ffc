import { formatDockPnl, getDockPnlTone, getPositionsPnl } from '../positionPnl';
import type { PositionPriceEntry } from '../prices/positionPrices';
import { getRailSellInput } from './railActions';
import { normalizePolymarketPosition, normalizePolymarketPositions } from './railPosition';

test.each([
  [
    {
      size: '2.5',
      tokenId: ' t ',
      currentPrice: 0.4,
      initialValue: 1,
      outcome: 'Yes',
      eventSlug: 'e',
      slug: 'm',
    },
    { id: 't-Yes-3', size: 2.5, tokenId: 't', stake: 1, currentValue: 1, pnl: 0, marketId: 'e', title: 'm' },
  ],
  [
    { size: 3, tokenId: 't', avgPrice: 0.5, currentPrice: null, value: 2, outcomeIndex: 0 },
    { stake: 1.5, curPrice: undefined, pnl: 0.5, title: 'Prediction market', outcomeLabel: 'Outcome 1' },
  ],
])('an open row is brought into shape: %j', (row, expected) => {
  expect(normalizePolymarketPosition(row, 3)).toMatchObject(expected);
});

test.each([{ redeemable: true }, { closed: true }, { size: 0 }, { size: '' }, { tokenId: ' ' }])(
  'a row with %j is no open position',
  (fields) => expect(normalizePolymarketPosition({ size: 1, tokenId: 't', ...fields }, 0)).toBeNull(),
);

test.each<[Partial<PositionPriceEntry> | undefined, number]>([
  [undefined, 1],
  [{ bestBid: '0.7', lastTradePrice: '0.1' }, 3],
  [{ bestBid: '0' }, -4],
  [{ bestBid: '1.2', lastTradePrice: '0.6' }, 2],
  [{ bestAsk: '0.9' }, 1],
  [{ bestBid: '0.3', resolvedPrice: 0 }, -4],
])('with the live entry %j ten shares bought for $4 have gained %d', (entry, gain) => {
  const positions = normalizePolymarketPositions([
    { tokenId: 'a', size: 10, initialValue: 4, currentPrice: 0.5 },
    { tokenId: 'without a price', size: 10, initialValue: 1, value: 101 },
    { tokenId: 'without a cost', size: 10, value: 7 },
  ]);
  const prices = new Map(entry ? [['a', { assetId: 'a', bestBid: '', bestAsk: '', ...entry }]] : []);
  expect(getPositionsPnl(positions, prices)).toBeCloseTo(gain + 100);
});

test('nobody knows what positions without any cost have gained', () => {
  const unpriced = normalizePolymarketPositions([{ tokenId: 'a', size: 10, value: 7 }]);
  expect([getPositionsPnl(unpriced, new Map()), getPositionsPnl([], new Map())]).toEqual([undefined, 0]);
});

test.each([
  [0.004, '$0.00', 'neutral'],
  [-0.004, '$0.00', 'neutral'],
  [-0.006, '-$0.01', 'negative'],
  [999.99, '+$999.99', 'positive'],
  [-1000, '-$1.0K', 'negative'],
  [1_500_000, '+$1.5M', 'positive'],
])('a result of %d reads %s', (amount, text, tone) => {
  expect([formatDockPnl(amount), getDockPnlTone(amount)]).toEqual([text, tone]);
});

test('a sale starts from the live price, else the last one, else the middle', () => {
  const startPrices = (row: object) =>
    normalizePolymarketPositions([{ tokenId: 't', size: 1, ...row }]).flatMap((position) =>
      [0, null].map((live) => getRailSellInput(position, live).curPrice),
    );
  expect(startPrices({ currentPrice: 0.3 })).toEqual([0, 0.3]);
  expect(startPrices({})).toEqual([0, 0.5]);
});
