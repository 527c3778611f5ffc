import type { ShareRoute } from '@/frame/routes/shareRoutes';
import { type ComboShareInput, createComboShareCard } from './comboCard';
import { createPredictionTradeShareCard, type TradeShareInput } from './tradeCard';
import { getShareCardUpOrDown } from './upOrDown';

const trade: TradeShareInput = {
  title: 'ETH Up or Down on 5 minutes',
  outcome: 'Down',
  side: 'BUY',
  price: 0.4,
  size: 12.5,
  timestamp: 1_780_000_000,
  timestampLabel: 'Jun 5',
  tokenId: 'token',
  slug: 'eth-5m',
  eventSlug: 'eth',
  transactionHash: '0x1',
};

const tell = (metrics: readonly { label: string; value: string; private?: boolean }[] = []) =>
  metrics.map(({ label, value, private: isPrivate }) => `${label} ${value}${isPrivate ? ' (private)' : ''}`);

test('a purchase tells its price, and keeps size and amount private', () => {
  const card = createPredictionTradeShareCard(trade, { campaign: 'prediction_trade_history' });
  expect(card).toMatchObject({
    subtitle: 'Bought Down',
    statusLabel: 'BUY',
    hero: { value: '40¢', label: 'Fill price', tone: 'up' },
    shareId: '0x1',
    campaign: 'prediction_trade_history',
    predictionEventId: 'eth',
    messageBody: 'Bought Down on Nuvra.',
    event: { entry: { price: 0.4, timestamp: 1_780_000_000 }, status: 'Bought', tokenId: 'token' },
    upOrDown: { asset: 'ETH', roundLabel: '5 minutes', slug: 'eth-5m' },
  });
  const amounts = ['Shares 12.5000 (private)', 'Value $5.00 (private)'];
  expect(tell(card.metrics)).toEqual([...amounts, 'Time Jun 5']);
  expect(tell(card.event?.metrics)).toEqual(['Position Down', ...amounts, 'Filled Jun 5']);
  expect(tell(card.upOrDown?.metrics)).toEqual([amounts[0], 'Spent $5.00 (private)']);
});

test('a sale has no entry; without a price the outcome takes its place', () => {
  const sale = createPredictionTradeShareCard({ ...trade, side: 'sell', value: 6 });
  expect(sale).toMatchObject({
    statusLabel: 'SELL',
    backgroundImage: 'predictionLoss',
    hero: { tone: 'down' },
  });
  expect(sale.event).toMatchObject({ entry: undefined, status: 'Sold' });
  expect(tell(sale.upOrDown?.metrics)).toContain('Received $6.00 (private)');

  const bare = createPredictionTradeShareCard({ title: 'Will it rain?', price: Number.NaN, size: 3 });
  expect(bare).toMatchObject({
    subtitle: 'Traded Outcome',
    statusLabel: 'Trade',
    productLabel: 'Predictions',
  });
  expect(bare.hero).toEqual({ value: 'Outcome', label: 'Outcome', tone: 'up' });
  expect(tell(bare.metrics)).toEqual(['Shares 3.0000 (private)']);
  expect(bare.route).toBeUndefined();
});

const combo: ComboShareInput = {
  title: 'Spain + Lakers',
  legs: [{ label: 'Spain' }, { label: 'Lakers' }],
  stake: ' $10.00 ',
  estimatedReturn: '$42.00',
  estimatedReturnLabel: 'Payout',
  odds: '4.2x',
};

test.each<[string, Partial<ComboShareInput>, object]>([
  [
    'a stake',
    {},
    {
      primaryPill: 'Stake $10.00',
      secondaryPill: 'Payout $42.00',
      secondaryPillPrivate: true,
      comboSummary: { stake: '$10.00', payout: '$42.00', payoutLabel: 'Payout', odds: '4.2x' },
      hero: { value: '2 pick combo', label: 'Estimated odds 4.2x' },
    },
  ],
  ...['-', '$0.00', ''].map((stake): [string, Partial<ComboShareInput>, object] => [
    `"${stake}" as its stake`,
    { stake, odds: '-' },
    {
      primaryPill: undefined,
      secondaryPill: undefined,
      secondaryPillPrivate: false,
      metrics: [],
      hero: { label: 'Combo build' },
    },
  ]),
])('a combo with %s', (_name, changes, expected) => {
  expect(createComboShareCard({ ...combo, ...changes })).toMatchObject(expected);
});

test.each<[string, string, ShareRoute | undefined, object | undefined]>([
  [
    'Bitcoin Up or Down - June 5, 10AM ET',
    ' UP ',
    { type: 'upOrDown', slug: 'btc' },
    { asset: 'Bitcoin', direction: 'Up', roundLabel: 'June 5, 10AM ET', slug: 'btc' },
  ],
  [
    ' arch Solana up or down — 5 PM',
    'down',
    { type: 'socialPost', postId: '1' },
    { asset: 'Solana', direction: 'Down', roundLabel: '5 PM' },
  ],
  ['ETH Up or Down on 5 minutes', 'Yes', undefined, undefined],
  ['ETH Up or Down on 5 minutes', 'Up', { type: 'hip4', eventId: 'e' }, undefined],
  ['ETH Up or Down-5 minutes', 'Up', undefined, undefined],
  ['Will ETH go up or down?', 'Up', undefined, undefined],
])('%s, %s', (title, outcome, route, round) => {
  expect(getShareCardUpOrDown(title, outcome, route)).toEqual(round);
});
