import { t } from '@/ui/language';
import {
  formatTradeAge,
  formatTradePrice,
  formatTradeValue,
  isWhale,
  keyTrades,
  splitOutcome,
} from './tradeLabels';

test.each([
  // Shares at 2 cents each: twenty dollars, and no whale.
  [1000, 0.02, '$20', false],
  [1999, 0.5, '$1000', false],
  [2000, 0.5, '$1.0K', true],
  [5_000_000, 0.5, '$2.5M', true],
  [undefined, 0.5, '—', false],
  [10, Number.NaN, '—', false],
])('%p shares at %p are %s', (size, price, value, whale) => {
  expect([formatTradeValue({ size, price }), isWhale({ size, price })]).toEqual([value, whale]);
});

test('a price is in cents', () => {
  expect([0.5, 0.123, undefined].map((price) => formatTradePrice({ price }))).toEqual([
    '50.0¢',
    '12.3¢',
    '—',
  ]);
});

test.each([
  [59, '59s ago'],
  [60, '1m ago'],
  [3599, '59m ago'],
  [3600, '1h ago'],
  [86_399, '23h ago'],
  [86_400, '1d ago'],
  [-5, 'just now'],
])('%d seconds after a trade it was "%s"', (seconds, age) => {
  const now = 1_700_000_000_000;
  const timestamp = now / 1000 - seconds;
  expect(formatTradeAge({ timestamp }, t, now)).toBe(age);
  expect(formatTradeAge({ timestamp: timestamp * 1000 }, t, now)).toBe(age);
});

test('a trade without a time has no age', () => {
  expect(formatTradeAge({}, t, Date.now())).toBe('');
});

test.each([
  ['Lakers · Yes', { title: 'Lakers', tag: 'Yes' }],
  ['Lakers', { title: 'Lakers', tag: undefined }],
  ['A · B · C', { title: 'A · B · C' }],
])('the outcome "%s" is split into %j', (outcome, parts) => {
  expect(splitOutcome(outcome)).toEqual(parts);
});

test('trades that one order made at once have keys of their own', () => {
  const trade = { transactionHash: '0x1', timestamp: 5 };
  expect(new Set(keyTrades([trade, trade, trade, {}, {}])).size).toBe(5);
});
