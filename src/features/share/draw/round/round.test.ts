import type { ShareCardModel, ShareCardRound } from '../../cards/shareCard';
import { getUpOrDownRoundPlot, ROUND_PLOT } from './roundPlot';
import {
  formatRoundClock,
  getRoundTimeframeLabel,
  getRoundWindowLabel,
  getUpOrDownVerdict,
} from './roundTexts';
import { toShareCardUpOrDownRound } from './useShareCardUpOrDownRound';

const START = Date.parse('2026-06-05T13:30:00Z');
const MINUTE = 60_000;
const END = START + 10 * MINUTE;
const SIZES = { badgeHeight: 36, pinHeight: 24, pinWidth: 150 };

const round = (prices: readonly number[], changes: Partial<ShareCardRound> = {}): ShareCardRound => ({
  startTimeMs: START,
  endTimeMs: END,
  targetPrice: 100,
  points: prices.map((p, index) => ({ t: START + index * MINUTE, p })),
  sourceLabel: 'Chainlink',
  ...changes,
});
const plot = (prices: readonly number[], changes?: Partial<ShareCardRound>, pick: 'Up' | 'Down' = 'Up') =>
  getUpOrDownRoundPlot(round(prices, changes), pick, SIZES);

describe('the verdict', () => {
  const verdict = (card: Partial<ShareCardModel>, running?: Partial<ShareCardRound>, now = START) =>
    getUpOrDownVerdict(
      { kind: 'prediction-position', ...card },
      { direction: 'Up', round: running && round([], running) },
      now,
    );

  test('the end of the round counts for more than the status of the card', () => {
    const won = { label: 'Called it', tone: 'up' };
    const lost = { label: 'Missed', tone: 'down' };
    expect(verdict({ statusLabel: 'Lost' }, { outcome: 'Up' })).toEqual(won);
    expect(verdict({ statusLabel: 'Won' }, { outcome: 'Down' })).toEqual(lost);
    expect(verdict({ statusLabel: 'Won' }, {})).toEqual(won);
    expect(verdict({ statusLabel: 'Lost' })).toEqual(lost);
  });

  test.each([
    [3_725_000, 'Live · 1h 2m left'],
    [65_000, 'Live · 1:05 left'],
    [0, 'Live'],
  ])('with %d ms left it says "%s"', (left, label) => {
    expect(verdict({ statusLabel: 'Active' }, {}, END - left)).toEqual({ label, tone: 'neutral' });
  });

  test('shares that were sold while the round runs have neither won nor lost', () => {
    const event = { status: 'Closed' } as ShareCardModel['event'];
    const sold = { statusLabel: 'Won', event };
    expect(verdict(sold, {}).label).toBe('Sold early');
    expect(verdict(sold, {}, END).label).toBe('Called it');
    expect(verdict(sold, { outcome: 'Down' }).label).toBe('Missed');
  });

  test('a trade says what was done, however the round ended', () => {
    const event = { status: 'Bought' } as ShareCardModel['event'];
    expect(verdict({ kind: 'prediction-trade', event }, { outcome: 'Up' })).toEqual({
      label: 'Bought',
      tone: 'neutral',
    });
    expect(verdict({ kind: 'social-trade' }).label).toBe('Call');
  });
});

test('a round is named by its length and by New York time', () => {
  const lengths = [0, 5, 90, 240, 1440].map((minutes) =>
    getRoundTimeframeLabel({ startTimeMs: START, endTimeMs: START + minutes * MINUTE }),
  );
  expect(lengths).toEqual([undefined, '5M', '2H', '4H', '1D']);
  expect(getRoundWindowLabel(round([]))).toBe('Jun 5 · 9:30 AM–9:40 AM ET');
  expect(formatRoundClock(Date.parse('2026-01-05T17:05:00Z'))).toBe('12:05 PM');
});

test('a history becomes a round; one that was split has no winner and no final price', () => {
  const history = {
    startTimeMs: START,
    endTimeMs: END,
    targetPrice: 100,
    points: [{ timestampMs: START, price: 101 }],
    resolverFeed: 'BINANCE_SPOT',
  };
  const settled = {
    outcome: 'DOWN',
    targetPrice: 99,
    finalPrice: 98,
    resolverFeed: 'CHAINLINK_STREAM',
  } as const;
  expect(toShareCardUpOrDownRound(history)).toMatchObject({
    targetPrice: 100,
    points: [{ t: START, p: 101 }],
    sourceLabel: 'Binance',
  });
  expect(toShareCardUpOrDownRound({ ...history, resolution: settled })).toMatchObject({
    targetPrice: 99,
    outcome: 'Down',
    finalPrice: 98,
    sourceLabel: 'Chainlink',
  });
  const split = toShareCardUpOrDownRound({ ...history, resolution: { ...settled, outcome: 'SPLIT' } });
  expect([split.outcome, split.finalPrice]).toEqual([undefined, undefined]);
});

describe('the plot', () => {
  test('there is none without a price to beat, and a line only from two points on', () => {
    expect(plot([100, 101], { targetPrice: undefined })).toBeUndefined();
    const begun = plot([101]);
    expect([begun?.path, begun?.dot]).toEqual([undefined, { x: 0, y: ROUND_PLOT.edge }]);
    // The final price ends the line, at the right edge.
    expect(plot([101], { outcome: 'Down', finalPrice: 99 })).toMatchObject({
      path: 'M0.0,10.0 L284.0,174.0',
      dot: { x: 284 },
      closePrice: 99,
      leader: 'Down',
      settled: true,
    });
  });

  test('only prices of the round itself are drawn, in their order', () => {
    const points = [
      { t: START + 5 * MINUTE, p: 101 },
      { t: START, p: 99 },
      { t: START - 1, p: 500 },
      { t: END + 1, p: 500 },
      { t: START + MINUTE, p: 0 },
      { t: Number.NaN, p: 100 },
    ];
    expect(plot([], { points })?.path).toBe('M0.0,174.0 L142.0,10.0');
  });

  test.each([
    ['on the price to beat', [100, 100], 92, 'Up'],
    ['far above it', [200, 300], 124, 'Up'],
    ['far below it', [50, 20], 60, 'Down'],
  ] as const)('a price %s', (_, prices, targetY, leader) => {
    expect(plot(prices)).toMatchObject({ targetY, leader });
  });

  test.each([
    ['just above', [100, 90, 101]],
    ['just below', [100, 110, 99]],
    ['at the upper edge', [100, 300]],
    ['at the lower edge', [100, 20]],
    ['on it', [100]],
  ])('badges of a price %s do not overlap and stay inside', (_, prices) => {
    const { targetBadgeY = 0, closeBadgeY = 0 } = plot(prices) ?? {};
    expect(Math.abs(targetBadgeY - closeBadgeY)).toBeGreaterThanOrEqual(40);
    for (const top of [targetBadgeY, closeBadgeY]) {
      expect(top).toBeGreaterThanOrEqual(0);
      expect(top).toBeLessThanOrEqual(ROUND_PLOT.height - SIZES.badgeHeight);
    }
  });

  test('the pin stays on the side that was picked and leaves the line free', () => {
    // The line runs where the pin would be.
    const busy = plot([100, 102, 102, 102, 102, 102, 102, 90]);
    expect(busy?.pinY).toBeGreaterThanOrEqual(4);
    expect((busy?.pinY ?? 0) + SIZES.pinHeight).toBeLessThanOrEqual((busy?.targetY ?? 0) - 4);
    const free = plot([100, 99], {}, 'Down');
    expect(free?.pinY).toBeGreaterThan(free?.targetY ?? 0);
    expect(plot([], {}, 'Up')).toMatchObject({ pinY: 32, showPickLabel: true });
    expect(plot([], {}, 'Down')).toMatchObject({ pinY: 128, showPickLabel: true });
  });
});
