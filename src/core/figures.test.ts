import { floorToCents, roundToCents } from './cents';
import {
  formatChance,
  formatCompactCurrency,
  formatCompactUsd,
  formatCount,
  formatExactCents,
  formatMarketPrice,
  formatPaidCents,
  formatPriceCents,
  formatPriceCentsWhole,
  formatShareCount,
  formatShares,
  formatShortCount,
  formatSignedPercent,
  formatSignedUsd,
  formatSignedWholeUsd,
  formatSpendableUsd,
  formatTenthCents,
  formatUsd,
  formatWholeUsd,
  withPlus,
} from './figures';

type Writer = (value: number) => string | undefined;

/** Each function with its inputs, written as texts, and what it makes of them. */
const tables: [format: Writer, expected: Record<string, string>][] = [
  [formatUsd, { 1234567.5: '$1,234,567.50', '-1234.567': '−$1,234.57', '-0.004': '$0.00', 2.675: '$2.67' }],
  [formatWholeUsd, { 1234.5: '$1,235', '-12.5': '−$13', '-0.4': '$0' }],
  [formatSignedUsd, { 1234.5: '+$1,234.50', '-1234.5': '−$1,234.50', '-0.004': '$0.00', 0.006: '+$0.01' }],
  [formatSignedWholeUsd, { 1234.5: '+$1,235', '-12.5': '−$13', '-0.4': '$0' }],
  [(amount) => withPlus(formatUsd(amount)), { 0: '+$0.00', '-0.004': '+$0.00', '-3.5': '−$3.50' }],
  [formatSignedPercent, { 12.34: '+12.3%', '-4': '−4.0%', '-0.04': '0.0%' }],
  [
    formatCompactUsd,
    {
      '-0.4': '$0',
      999.4: '$999',
      999.5: '$1,000',
      1000: '$1.00K',
      12345: '$12.3K',
      99950: '$100K',
      999499: '$999K',
      999500: '$1.00M',
      150000000: '$150.0M',
      999500000: '$1.00B',
      '-1234': '−$1.23K',
    },
  ],
  [formatCompactCurrency, { 950: '$950', 2500: '$2.5K', 1234567: '$1.2M', '-2500': '−$2.5K' }],
  [
    formatShortCount,
    {
      950: '950',
      999.96: '1K',
      1234: '1.2K',
      '-12000': '−12K',
      999940: '999.9K',
      999960: '1M',
      2500000: '2.5M',
    },
  ],
  [
    formatMarketPrice,
    {
      '-0.2': '0¢',
      0.0004: '0¢',
      0.0005: '0.1¢',
      0.0095: '1¢',
      0.0149: '2¢',
      0.455: '46¢',
      0.9994: '99¢',
      0.9995: '$1.00',
      1.5: '$1.00',
    },
  ],
  [
    formatPriceCents,
    {
      '-0.1': '0¢',
      0.00049: '0¢',
      0.005: '0.5¢',
      0.01: '1¢',
      0.555: '56¢',
      0.99: '99¢',
      0.995: '99.5¢',
      1.5: '100¢',
    },
  ],
  [formatSpendableUsd, { 248.745522: '$248.74', 1.15: '$1.15', 0.009: '$0.00' }],
  [formatPriceCentsWhole, { 0.456: '46¢' }],
  [formatTenthCents, { 0.625: '62.5¢', 0.5: '50.0¢', '-0.0001': '0.0¢' }],
  [formatExactCents, { 0.62: '62¢', 0.004: '0.4¢', 0.6125: '61.25¢' }],
  [formatPaidCents, { 0.026: '2.6¢', 0.03: '3¢', 0.0004: '0¢', 0.0999: '10¢', 0.435: '44¢', 0.995: '99.5¢' }],
  [formatChance, { 0: '0%', 0.004: '<1%', 0.015: '2%', 0.99: '99%', 0.9901: '>99%', 1: '100%' }],
  [formatShares, { 0.5: '0.5', 1.234: '1.23', 9.999: '10', 10.5: '11', 1234.5: '1,235', '-5.5': '5.5' }],
  [formatShareCount, { 1234.567: '1,234.57', 10: '10' }],
  [formatCount, { 12500: '12,500' }],
];

test.each(tables)('%p', (format, expected) => {
  const written = Object.keys(expected).map((input) => [input, format(Number(input))]);
  expect(Object.fromEntries(written)).toEqual(expected);
});

test.each([Number.NaN, Number.POSITIVE_INFINITY, undefined, null, 'some'])('%p is no number', (value) => {
  for (const [format] of tables) {
    const text = format(value as number) ?? '—';
    expect(text).toMatch(format === formatSignedUsd ? /^\$0\.00$/ : /^—¢?$/);
  }
});

test('dollars to the cent, without the noise of binary fractions', () => {
  expect([1.005, 1.15, 2.994, -0.5].map(roundToCents)).toEqual([1.01, 1.15, 2.99, -0.5]);
  expect([1.15, 2.999, 0.29].map(floorToCents)).toEqual([1.15, 2.99, 0.29]);
});
