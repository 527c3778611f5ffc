import type { PortfolioToken } from '@/core/assets/portfolio/portfolioToken';
import { aHip4Event } from '@/core/hyperliquid/catalog/hip4Event.fixture';
import { enrichHip4OpenOrders } from '@/features/portfolio/hip4History/enrichActivity';
import { describeOrder } from '@/features/positions/scoreboard/linkedOrders';
import { buildHip4LockedSharesMap, mapHip4OpenOrders, mapHip4Positions } from './hip4Positions';

const events = [aHip4Event({ markets: [{ quoteToken: 'USDH' }, { fraction: '1' }] })];

const order = {
  coin: '#51',
  side: 'A',
  limitPx: '0.42',
  sz: '3',
  origSz: '4',
  oid: 7,
  timestamp: 1_700_000_000_000,
};
const open = (...changes: object[]) =>
  enrichHip4OpenOrders(
    changes.map((change) => ({ ...order, ...change })),
    { events, cachedOutcomes: {} },
  );

function position(fields: Partial<PortfolioToken>, locks = new Map<string, number>()) {
  const token = {
    name: 'A race · Blue',
    uiAmount: 20,
    priceUsd: 0.4,
    valueUsd: 0,
    hip4OutcomeId: 5,
    ...fields,
  };
  const tokens = [token as PortfolioToken, { name: 'USDC' } as PortfolioToken];
  const [row, ...others] = mapHip4Positions({ enabled: true, tokens, events, lockedSharesMap: locks });
  expect(others).toEqual([]);
  return row;
}

test.each([
  [
    'bought at an unknown price',
    { hip4EntryPrice: Number.NaN, hip4EntryValue: 0 },
    { avgPrice: 0.4, stake: 8, potentialPayout: 8, pnl: 0, outcomeLabel: 'Yes', outcomeIndex: 0 },
  ],
  [
    'on the NO side',
    { hip4OutcomeSide: 'NO' as const, hip4EntryPrice: 0.2, hip4EntryValue: 4, valueUsd: 9 },
    {
      avgPrice: 0.2,
      stake: 4,
      pnl: 5,
      pnlPercent: 125,
      outcomeLabel: 'No',
      hip4QuoteAsset: 'USDH',
      status: 'open',
    },
  ],
  [
    'in a decided outcome',
    { hip4OutcomeId: 6, hip4EventId: 'question-2' },
    { status: 'pending_redemption', redeemable: false, marketId: 'question-2', question: 'Winner - Team 6' },
  ],
  [
    'in an outcome that nobody lists',
    { hip4OutcomeId: 9 },
    {
      id: 'hip4-position-9-YES',
      marketId: 'outcome-9',
      question: 'A race',
      outcomeLabel: 'Yes',
      hip4QuoteAsset: 'USDC',
    },
  ],
])('shares %s', (_, fields, expected) => {
  expect(position(fields)).toMatchObject(expected);
});

test('what waits in sell orders is locked on its own side only', () => {
  const orders = open({}, { oid: 8, sz: '2' }, { side: 'B' }, { coin: '#50', status: 'filled' });
  const locked = buildHip4LockedSharesMap(orders, true);
  expect([...locked]).toEqual([['5:NO', 5]]);
  expect(position({ hip4OutcomeSide: 'NO' }, new Map(locked))?.lockedShares).toBe(5);
  expect(position({}, new Map(locked))?.lockedShares).toBeUndefined();
});

test('an order names its outcome and side, so that it finds its position', () => {
  const [placed, unplaced] = mapHip4OpenOrders(open({}, { oid: null, cloid: '0xc1' }), events, true);
  expect(placed).toMatchObject({
    id: 'hl:7',
    marketId: 'question-2',
    marketTitle: 'Winner - Team 5',
    outcome: 'No',
    filledSize: 1,
    status: 'open',
    createdAt: '2023-11-14T22:13:20.000Z',
    hip4OutcomeId: 5,
    hip4OutcomeSide: 'NO',
  });
  expect(unplaced).toMatchObject({ id: 'hl:0xc1', status: 'expired' });
  // An order of an unknown size is not one for 0 shares.
  const [unsized] = mapHip4OpenOrders(open({ sz: undefined, origSz: undefined }), events, true);
  expect(unsized && describeOrder(unsized)).toBe('Sell — No at 42¢');
});
