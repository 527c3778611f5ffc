/*
 * Pins the exact texts that amounts, prices, times, token ids and badges turn into, including the
 * dash for what can't be read. Values run through `map`, so a formatter also receives the index
 * and the list as further arguments. Times are compared with each other or by month, which keeps
 * the machine's time zone out of the results.
 */
import { formatCompactCurrency, formatPriceCents } from '@/core/figures';
import {
  calculateYesNoPrices,
  formatDate,
  formatPercent,
  formatSharePrice,
  formatSize,
  formatStatusVariant,
  formatTimeOfDay,
  parseTokenIds,
} from './formatting';

test('amounts, prices, percentages and sizes', () => {
  const compact = [1234567, 999999, '2500', 950, null, 'x'].map(formatCompactCurrency);
  // 999999 stays in thousands, because its unit is settled before rounding makes it 1000.0.
  expect(compact).toEqual(['$1.2M', '$1000.0K', '$2.5K', '$950', '—', '—']);
  expect([0.5, 1.5, '0', undefined].map(formatSharePrice)).toEqual(['0.500', '1.50', '0', '—']);
  // The sign comes from the value before rounding: -0.00001 is -0.001%, which still reads
  // "-0.00%".
  expect([0.1234, 0, -0.05, -0.00001, null].map(formatPercent)).toEqual([
    '+12.34%',
    '+0.00%',
    '-5.00%',
    '-0.00%',
    '—',
  ]);
  expect([1500.4, 12.3, '0.5'].map(formatSize)).toEqual(['1500', '12.30', '0.500']);
});

test('cents within limits, without symbol and decimal', () => {
  const options = { minCents: 1, maxCents: 99, includeCentSymbol: false, showDecimal: false };
  // 0.001 is 0.1 cents, raised to the lower limit of 1.
  expect(formatPriceCents(0.001, options)).toBe('1');
  expect(formatPriceCents(undefined, options)).toBe('—');
  // With `false` the price is that of No, so Yes is (1 - 0.3) * 100 = 70.
  expect(calculateYesNoPrices(0.3, false)).toEqual({ yesCents: 70, noCents: 30 });
});

test('times in seconds and in milliseconds; what is no time', () => {
  // The first is below 1e12 and gets multiplied by 1000; the second is taken as it is.
  expect(formatTimeOfDay(1_700_000_000)).toBe(formatTimeOfDay('1700000000000'));
  expect([undefined, '', 'soon', Number.POSITIVE_INFINITY].map(formatTimeOfDay)).toEqual([
    '—',
    '—',
    '—',
    '—',
  ]);
  expect(formatDate('2026-05-05T12:00:00Z')).toMatch(/May/);
  expect(formatDate('soon')).toBeUndefined();
});

test('token ids come as JSON or between commas', () => {
  // Longer than a number can hold, so they stay texts.
  const ids = ['71321045679252212594626385532706912750332728571942532289631379312455583992563', '12'];
  expect(parseTokenIds(JSON.stringify(ids))).toEqual(ids);
  expect(parseTokenIds(ids.join(', '))).toEqual(ids);
  expect(parseTokenIds('')).toEqual([]);
});

test('status badges', () => {
  expect(formatStatusVariant('closing_soon', '3h')).toEqual({ variant: 'urgent', label: '3h' });
  // An empty label gives way to "Open" here, while `closing_soon` replaces just null or undefined.
  expect(formatStatusVariant('open', '')).toEqual({ variant: 'info', label: 'Open' });
  expect(formatStatusVariant('resolved', '3h', () => 'Entschieden').label).toBe('Entschieden');
});
