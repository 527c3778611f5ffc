import type { PredictionOrder } from '@/core/markets/account/openOrders';
import type { PredictionPosition } from '@/core/positions/predictionPosition';
import { t } from '@/ui/language';
import { getDisplayOutcomeLabel } from './outcomeLabel';
import { getOrderValue } from './ScoreboardOrderRow';
import { getScoreboardRow, type ScoreboardRowInput } from './scoreboardRow';

const END = new Date(2026, 1, 1, 12).getTime();
const open = { status: 'open', size: 50, stake: 31, curPrice: 0.84, potentialPayout: 42 } as const;

test.each([
  [
    'a running call at its live price',
    { position: open, livePrice: 0.9 },
    { detail: '90¢ · pays $50.00 · Feb 1', value: '$45.00', result: '+$14.00', countsDownTo: undefined },
  ],
  [
    'hidden balances',
    { position: open, isBalanceHidden: true },
    { detail: '84¢ · pays •••• · Feb 1', value: '••••', result: '••••', pnl: 11 },
  ],
  [
    'one whose cost and value nobody knows',
    {
      position: {
        ...open,
        size: undefined,
        curPrice: undefined,
        costUnavailable: true,
        valueUnavailable: true,
      },
    },
    { detail: 'Feb 1', value: '—', result: undefined },
  ],
  [
    'the last day',
    { position: open, group: 'resolving' },
    { detail: '84¢ · pays $50.00', countsDownTo: END },
  ],
  [
    'a closed market without a result',
    { position: { ...open, status: 'pending_redemption' } },
    { countsDownTo: 0 },
  ],
  [
    'a loss',
    { position: { ...open, status: 'resolved', curPrice: 0, potentialPayout: 0 }, group: 'settled' },
    { detail: 'Lost', value: '$0.00', result: '−$31.00' },
  ],
  [
    'a market that nobody won',
    { position: { ...open, status: 'resolved', curPrice: 0.5, potentialPayout: 25 }, group: 'settled' },
    { state: 'settled', detail: 'Settled', value: '$25.00', result: '−$6.00' },
  ],
])('%s', (_, { position, ...input }, expected) => {
  const full = { placedAt: new Date(END).toISOString(), ...position } as PredictionPosition;
  const row = { group: 'live', livePrice: null, isBalanceHidden: false, ...input, position: full };
  expect(getScoreboardRow(row as ScoreboardRowInput, t)).toMatchObject(expected);
});

test('an order holds back what is left to buy, and a sale no cash at all', () => {
  const order = { side: 'buy', size: 10, filledSize: 4, price: 0.5 } as PredictionOrder;
  expect(getOrderValue(order)).toBe(3);
  expect(getOrderValue({ ...order, filledSize: 12 })).toBe(0);
  expect(getOrderValue({ ...order, side: 'sell' })).toBeUndefined();
});

test('the first two outcomes have a name even where the venue gives none', () => {
  const names = [
    [' Lions ', 1],
    ['  ', 0],
    [undefined, 1],
    [null, 2],
  ] as const;
  expect(names.map(([label, index]) => getDisplayOutcomeLabel(label, index, t))).toEqual([
    'Lions',
    'Yes',
    'No',
    '',
  ]);
});
