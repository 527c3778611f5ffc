/*
 * Tables of inputs and the exact text that shared cards print for them. Figures are keyed by that
 * text, with one value or several that must all give it; titles are listed as question and result.
 * Many rows sit at an edge: values that round to zero, half cents, a change in the number of
 * decimals, or the length limit of a title.
 */
import {
  formatPrintedAssetPrice,
  formatPrintedCents,
  formatPrintedPercent,
  formatPrintedSignedUsd,
  formatPrintedUsd,
  formatRecordTitle,
  formatSignedWholePercent,
  formatTradeSize,
} from './shareFormat';

// For cents, a price above 1 is taken as cents and anything up to 1 as a probability: 1 prints as
// 100¢, but 1.5 as 2¢. 250 is capped at 100¢.
test.each<[(value: number) => string, Record<string, number | number[]>]>([
  [formatPrintedUsd, { '$1,234.50': 1234.5, '-$3.00': -3, '$0.00': [0, -0] }],
  [
    formatPrintedSignedUsd,
    { '+$0.00': 0, '-$0.00': -0.004, '—': Number.NaN, '+$1,000.00': 1000, '-$12.35': -12.345678 },
  ],
  [formatPrintedPercent, { '+12.50%': 12.5, '+150.0%': 150, '-5.00%': -5, '-100.0%': -100, '—': Number.NaN }],
  [formatPrintedPercent, { '+0.00%': 0, '-0.00%': -0.001 }],
  [formatSignedWholePercent, { '+12%': 12.4, '-3%': -2.6, '0%': [0.4, -0.5], '+1%': 0.5 }],
  [
    formatPrintedCents,
    { '46¢': 0.456, '45¢': 45, '100¢': [1, 250], '2¢': 1.5, '0¢': -0.2, '29¢': [0.285, 28.5] },
  ],
  [formatPrintedAssetPrice, { '$0.123457': 0.123456789, '$12.30': 12.3, '$1,234.5': 1234.5, '$-3.00': -3 }],
  [formatPrintedAssetPrice, { '$99.1235': 99.12346, '$100.12': 100.123, '$64,000': 64_000 }],
  [formatTradeSize, { '1.50K': 1500, '12.5000': 12.5, '0.500000': 0.5, '-2.00K': -2000 }],
])('%p', (format, texts) => {
  for (const [text, values] of Object.entries(texts)) {
    for (const value of [values].flat()) expect(format(value)).toBe(text);
  }
});

// A title over 42 units is cut to 41, which leaves room for the ellipsis. In the election row
// "early, in" still fits; then "in" and the comma are dropped. In the last row the cut falls
// inside the first emoji, so its remaining half goes too.
test.each([
  ['Will it rain?', 'It rain'],
  [' will  Spain win ?? ', 'Spain win'],
  ['Willow wins', 'Willow wins'],
  ['Will ?', 'Will ?'],
  [`Will ${'a'.repeat(42)}?`, `A${'a'.repeat(41)}`],
  ['a'.repeat(43), `A${'a'.repeat(40)}…`],
  ['Will Arsenal beat Chelsea at home in the Premier League final?', 'Arsenal beat Chelsea at home…'],
  ['Bitcoin above $100,000 by December, 31 2026 or', 'Bitcoin above $100,000 by December, 31…'],
  ['The championship of Los Angeles Lakers vs. Boston', 'The championship of Los Angeles Lakers…'],
  ['Somebody calls the election early, in Ohio, again', 'Somebody calls the election early…'],
  [`${'a'.repeat(40)}😀😀`, `A${'a'.repeat(39)}…`],
])('%s → %s', (question, title) => {
  expect(formatRecordTitle(question)).toBe(title);
});
