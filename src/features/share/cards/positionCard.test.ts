/*
 * Checks the share card of a prediction position in each stage: running, won, lost and sold early.
 * Most tests spread a few changes over one open position and compare the finished card, so a case
 * shows only what differs from that base. The closed winner first goes through the portfolio's own
 * converter, which ties both modules to one result. The clock and the theme are fixed before each
 * test, because the card reads both while it is being built.
 */
import { createClosedPositionCard } from '@/features/portfolio/list/shareHistory';
import { forceScheme } from '@/ui/theme/styleRuntime';
import { createPredictionPositionShareCard, type PositionShareInput } from './positionCard';

/**
 * The card stamps its event with the current time, so the fake clock and the expected `capturedAt`
 * share this value.
 */
const now = '2026-06-05T14:00:00.000Z';

/**
 * The numbers agree with each other: 100 shares at 0.40 cost $40, and a value of $60 makes a share
 * worth 0.60. Cases that override only some fields leave the rest as they are here, `pnlPercent`
 * included.
 */
const open: PositionShareInput = {
  question: 'Will Spain win?',
  outcome: 'Yes',
  shares: 100,
  avgPrice: 0.4,
  invested: 40,
  value: 60,
  pnl: 20,
  pnlPercent: 50,
  isResolved: false,
  tokenId: 'token',
  slug: 'spain',
};

/**
 * Laid over the open position, this question and outcome turn it into an up-or-down round, which
 * fills `upOrDown`.
 */
const round = { question: 'Bitcoin Up or Down - June 5, 10AM ET', outcome: 'Up' };

beforeEach(() => {
  jest.useFakeTimers({ now: new Date(now) });
  // Background names depend on the theme; the dark one gives the names without a suffix that the
  // tests expect.
  forceScheme('dark');
});

afterEach(() => jest.useRealTimers());

// Amounts in dollars must carry `private: true`, while prices, percentages and the outcome stay
// unmarked.
test('an open position tells where its price went and keeps its amounts private', () => {
  expect(createPredictionPositionShareCard(open)).toMatchObject({
    kind: 'prediction-position',
    headline: 'Prediction live',
    subtitle: 'Picked Yes at 40¢',
    statusLabel: 'Active',
    hero: { value: '+50.00%', label: 'Live return', tone: 'up' },
    movement: { from: '40¢', to: '60¢' },
    backgroundImage: 'predictionProfit',
    route: { type: 'prediction', slug: 'spain' },
    predictionEventId: 'spain',
    messageTitle: 'My Nuvra prediction is live',
    event: {
      entry: { price: 0.4 },
      tokenId: 'token',
      capturedAt: now,
      chance: 0.6,
      result: { value: '+$20.00', label: 'Unrealized P&L', tone: 'up', private: true },
      returnLabel: '+50.00%',
      status: 'Open',
      metrics: [
        { label: 'Position', value: 'Yes' },
        { label: 'Avg. cost', value: '40¢' },
        { label: 'Invested', value: '$40.00', private: true },
      ],
    },
  });
});

// The columns are the changes, the headline, the hero and the movement. Whether a card is a call
// depends on the price and not on `pnlPercent`: 41.99 / 100 against 0.40 is a gain of 4.975 %,
// still a call, while 42 / 100 reaches 5 % and is live. A call shows the payout of a dollar per
// share, so 1 / 0.4 gives 2.5× and 1 / 0.45 gives 2.2×. Without an entry price there is no
// multiple, and the hero falls back to the return.
test.each<[string, Partial<PositionShareInput>, string, string, string | null]>([
  ['a small gain', { value: 41.99 }, 'Prediction call', '2.5× Payout if correct', null],
  ['exactly 5 %', { value: 42 }, 'Prediction live', '+50.00% Live return', '40¢ → 42¢'],
  [
    'a loss of 5 %',
    { value: 38, pnl: -2, pnlPercent: -5 },
    'Prediction live',
    '-5.00% Live return',
    '40¢ → 38¢',
  ],
  [
    'a loss of 40 %',
    { value: 24, pnl: -16, pnlPercent: -40 },
    'Prediction live',
    '-40.00% Live return',
    '40¢ → 24¢',
  ],
  ['a price in cents', { avgPrice: 45, value: 45 }, 'Prediction call', '2.2× Payout if correct', null],
  ['an unlikely pick', { avgPrice: 0.005, value: 0.5 }, 'Prediction call', '200× Payout if correct', null],
  ['no shares', { shares: 0, value: 0 }, 'Prediction call', '2.5× Payout if correct', null],
  ['no entry price', { avgPrice: 0 }, 'Prediction call', '+50.00% Live return', null],
  ['an unknown return', { pnlPercent: Number.NaN }, 'Prediction live', 'Yes Outcome', '40¢ → 60¢'],
])('%s', (_name, changes, headline, figure, move) => {
  const card = createPredictionPositionShareCard({ ...open, ...changes });
  expect(card.headline).toBe(headline);
  expect(`${card.hero.value} ${card.hero.label}`).toBe(figure);
  expect(card.movement ? `${card.movement.from} → ${card.movement.to}` : null).toBe(move);
});

// 33.333333 shares at 0.37 cost 12.33333321; with a profit of 21 that makes 33.33333321, a hair
// more than a dollar a share. The worth has to be capped at 1 so that it prints as 100¢ and is not
// taken for one cent.
test('a winner that was sold for a trifle over a dollar a share reads as won, at 100¢', () => {
  const closed = { title: 'Will Spain win?', outcome: 'Yes', avgPrice: 0.37, totalBought: 33.333333 };
  const card = createPredictionPositionShareCard(createClosedPositionCard({ ...closed, realizedPnl: 21 }));
  expect(card).toMatchObject({
    headline: 'Prediction settled',
    statusLabel: 'Won',
    ctaLabel: 'View result',
    hero: { label: 'Final return' },
    movement: { from: '37¢', to: '100¢' },
    messageTitle: 'My Nuvra prediction settled',
    event: { status: 'Closed', result: { value: '+$21.00', label: 'Realized P&L' } },
  });
  expect(card.event?.chance).toBeUndefined();
  // Searches the whole card, so that no wording of a running position slips into a settled one.
  expect(JSON.stringify(card)).not.toMatch(/\b1¢|live|Unrealized|if correct/i);
});

// An open round promises a dollar for each share, a finished one tells what came in. The two sold
// cases leave out `isWin`, so the sign of `pnl` decides between won and lost. The value of -1e-9
// stands for a rounding remainder and must print as $0.00.
test.each<[string, Partial<PositionShareInput>, { label: string; value: string }, string, string]>([
  ['open', {}, { label: 'If Up wins', value: '$100.00' }, 'Active', 'predictionProfit'],
  [
    'won',
    { isResolved: true, isWin: true, value: 100 },
    { label: 'Payout', value: '$100.00' },
    'Won',
    'predictionProfit',
  ],
  [
    'lost',
    { isResolved: true, isWin: false, value: 0, pnl: -40 },
    { label: 'Payout', value: '$0.00' },
    'Lost',
    'predictionLoss',
  ],
  [
    'sold early',
    { isResolved: true, value: 55, pnl: 15 },
    { label: 'Payout', value: '$55.00' },
    'Won',
    'predictionProfit',
  ],
  [
    'sold for nothing',
    { isResolved: true, value: -1e-9, pnl: -40 },
    { label: 'Payout', value: '$0.00' },
    'Lost',
    'predictionLoss',
  ],
])('a round, %s', (_name, changes, { label, value }, statusLabel, backgroundImage) => {
  const card = createPredictionPositionShareCard({ ...open, ...round, ...changes });
  expect(card).toMatchObject({ statusLabel, backgroundImage });
  expect(card.upOrDown).toMatchObject({ asset: 'Bitcoin', direction: 'Up', slug: 'spain', entryPrice: 0.4 });
  expect(card.upOrDown?.metrics).toEqual([
    { label, value, private: true },
    { label: 'Invested', value: '$40.00', private: true },
  ]);
});

// An empty `username` is kept because it was given, while a null avatar or share id ends up
// absent. The share address comes from the position, since the options have none.
test('whoever shares has the last word, and a Hyperliquid position has no price history', () => {
  const route = { type: 'hip4', eventId: 'e1', outcomeId: 7 } as const;
  const options = { route, username: '', avatarUrl: null, shareId: null, campaign: 'win' };
  const card = createPredictionPositionShareCard({ ...open, ...round, shareUrl: 'https://a.b' }, options);
  expect(card).toMatchObject({ route, username: '', campaign: 'win', shareUrl: 'https://a.b' });
  expect([card.avatarUrl, card.shareId, card.event?.tokenId, card.upOrDown]).toEqual(
    Array(4).fill(undefined),
  );
});

test('the background follows the theme', () => {
  // The theme has to change before the card is made, as the background is chosen at that moment.
  forceScheme('light');
  expect(createPredictionPositionShareCard(open).backgroundImage).toBe('predictionProfitLight');
});
