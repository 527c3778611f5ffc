/*
 * Checks how a prediction record is cleaned, which headline it earns and what its card says. Cases
 * start from a modest record and raise single figures to just below or above a threshold, so each
 * shows which headline takes precedence. A separate test makes sure that amounts of money stay out
 * of the card's own texts.
 */
import { createPredictionRecordShareCard } from './recordCard';
import { formatRecordCallDetail, selectRecordHeadline } from './recordHeadline';
import type { PredictionRecordShareInput } from './recordShare';
import type { ShareCardRecord } from './shareCard';

/**
 * The changes come last, so a case may replace the title as well.
 */
const call = (returnPct: number, changes = {}) => ({ title: 'Will Spain win?', returnPct, ...changes });

/**
 * No profit, streak or top call, so by itself it earns only the plain count of calls.
 */
const input: PredictionRecordShareInput = {
  range: '30d',
  realizedPnl: 0,
  calls: 8,
  wins: 5,
  currentStreak: 0,
  tape: [],
  topCalls: [],
  capturedAt: '2026-06-05T14:00:00.000Z',
};

const createRecord = (changes: Partial<PredictionRecordShareInput>): ShareCardRecord => {
  const { record } = createPredictionRecordShareCard({ ...input, ...changes });
  // Also narrows the type, since `record` is optional on the card model.
  if (!record) throw new Error('A record card has a record');
  return record;
};

test('a record holds together whatever it is told', () => {
  // The 15 oldest are misses and the 60 after them hits. If the tape were cut at the wrong end,
  // misses would remain in it.
  const tape = Array.from({ length: 75 }, (_, index) => index >= 15);
  // The blank title, the loss and NaN drop out; of 40, 20, 15 and 10 the best three stay. The
  // price of 1.2 and the empty picture vanish without taking their call along.
  const topCalls = [
    call(10),
    call(30, { title: ' ' }),
    call(20, { outcome: ' Yes ', entryPrice: 1.2, imageUrl: '' }),
    call(-5),
    call(40),
    call(Number.NaN),
    call(15),
  ];
  const record = createRecord({
    calls: 3.6,
    wins: 9,
    currentStreak: 12,
    tape,
    topCalls,
    realizedPnl: Number.NaN,
  });
  // 3.6 calls round to 4, which caps the 9 wins, and the wins in turn cap the streak of 12.
  expect(record).toMatchObject({ calls: 4, won: 4, currentStreak: 4, realizedPnl: 0 });
  expect(record.tape).toEqual(Array(60).fill(true));
  expect(record.topCalls.map(({ returnPct }) => returnPct)).toEqual([40, 20, 15]);
  expect(record.topCalls[1]).toEqual({ title: 'Will Spain win?', outcome: 'Yes', returnPct: 20 });
});

/**
 * Its return lies exactly on the threshold for a best call.
 */
const paid = call(50, { outcome: 'Yes', entryPrice: 0.37 });

test.each<[string, Partial<PredictionRecordShareInput>, boolean, string]>([
  [
    'a profit',
    { realizedPnl: 1, topCalls: [paid] },
    false,
    'CALLED IT FOR PROFIT | +$1.00 | Realized on closed calls. 5 called right, best one paid +50%.',
  ],
  [
    'a profit without a call worth telling',
    { realizedPnl: 1, topCalls: [call(0.4)] },
    false,
    'CALLED IT FOR PROFIT | +$1.00 | Realized on closed calls. 5 called right.',
  ],
  [
    'the best call, where amounts are hidden',
    { realizedPnl: 900, topCalls: [paid], currentStreak: 3 },
    true,
    'BEST CALL THIS MONTH | +50% | Spain win. Took Yes at 37¢.',
  ],
  [
    'the streak',
    { realizedPnl: 0.99, topCalls: [call(49.9)], currentStreak: 3 },
    false,
    'ON A RUN | 3 in a row | 3 straight calls right. 5 of 8 last 30 days.',
  ],
  [
    'the calls',
    { currentStreak: 2, calls: 1, wins: 1, range: 'all' },
    false,
    'MY CALLS | 1 right | 1 of 1 call right · all time.',
  ],
])('a record opens with %s', (_name, changes, hideAmounts, text) => {
  const { kicker, hero, subline } = selectRecordHeadline(createRecord(changes), { hideAmounts });
  expect([kicker, hero, subline].join(' | ')).toBe(text);
});

test("the card's own texts never speak of money", () => {
  const rich = { ...input, realizedPnl: 900 };
  const card = createPredictionRecordShareCard(rich);
  expect(card).toMatchObject({
    title: 'My prediction record · 8 calls',
    hero: { value: '5 right', label: 'Last 30 days', tone: 'neutral' },
    messageBody: '5 of 8 calls right · Last 30 days.',
  });
  const featured = createPredictionRecordShareCard({ ...rich, topCalls: [paid] });
  expect(featured.hero).toEqual({ value: '+50%', label: 'Best call this month', tone: 'up' });
  // The record itself is taken out first, because it does carry the raw profit; only the card's
  // texts must be free of it.
  expect(JSON.stringify([card, featured].map((one) => ({ ...one, record: null })))).not.toMatch(/\$|900/);
  expect(createPredictionRecordShareCard({ ...input, realizedPnl: -1 }).backgroundImage).toBe(
    'predictionLoss',
  );
});

test('a call tells what was bought, and at what price', () => {
  expect(formatRecordCallDetail({ outcome: ' Yes ', entryPrice: 0.37 })).toBe('Yes · bought at 37¢');
  // Zero is a known price and must not be treated as a missing one.
  expect(formatRecordCallDetail({ entryPrice: 0 })).toBe('bought at 0¢');
  expect(formatRecordCallDetail({ outcome: ' ' })).toBe('');
});
