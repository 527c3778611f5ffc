import {
  describeResolutionSource,
  getCategoryDisplayName,
  getFirstSentence,
  getHandle,
  getPlatformDisplayName,
  getSourceLabel,
  getSourceUrl,
  getTagDisplayNames,
} from './nameTexts';
import {
  formatBinaryChances,
  formatChance,
  formatCompactUsd,
  formatMarketPrice,
  formatMove,
  formatPayout,
  formatShares,
  formatSignedUsd,
  formatUsd,
  getBuyPrices,
  getMovePoints,
  getSignTone,
} from './priceTexts';
import { formatEtDate, formatEtDateTime, formatRelativeAgo, formatTimeLeft, formatWindow } from './timeTexts';

const NOW = Date.UTC(2026, 6, 4);

/** Each function with its inputs, written as texts, and what it makes of them. */
const tables: [
  name: string,
  format: (input: number) => unknown,
  expected: Record<string, string | undefined>,
][] = [
  [
    'price',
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
    'chance',
    formatChance,
    { 0: '0%', 0.004: '<1%', 0.01: '1%', 0.015: '2%', 0.99: '99%', 0.9901: '>99%', 1: '100%' },
  ],
  [
    'both chances',
    (p) => Object.values(formatBinaryChances(p)).join(' '),
    { 0: '0% 100%', 0.005: '<1% >99%', 0.985: '99% 1%', 0.995: '>99% <1%', NaN: '— —' },
  ],
  [
    'dollars',
    formatUsd,
    { 1234567.5: '$1,234,567.50', '-1234.567': '−$1,234.57', '-0.004': '$0.00', 2.675: '$2.67' },
  ],
  ['signed dollars', formatSignedUsd, { 1234.5: '+$1,235', '-12.5': '−$13', '-0.4': '$0' }],
  ['tone', getSignTone, { 0.005: 'up', '-0.005': 'down', 0.004: 'neutral', NaN: 'neutral' }],
  [
    'compact dollars',
    formatCompactUsd,
    {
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
  [
    'payout',
    formatPayout,
    {
      0.3: '$10 pays $33.33',
      0.001: '$10 pays $10,000.00',
      1: '$10 pays $10.00',
      0: undefined,
      1.01: undefined,
    },
  ],
  [
    'shares',
    formatShares,
    { 0.5: '0.5', 1.234: '1.23', 9.999: '10', 10.5: '11', 1234.5: '1,235', '-5.5': '5.5' },
  ],
  [
    'move',
    (points) => formatMove(points)?.text,
    { 3: '▲ 3 pts today', '-1': '▼ 1 pt today', 0: '— flat today', NaN: undefined },
  ],
  [
    'age',
    (ms) => formatRelativeAgo(NOW - ms, NOW),
    { '-5000': '0s ago', 59999: '59s ago', 60000: '1m ago', 3600000: '1h ago', 86400000: '1d ago' },
  ],
  [
    'time left',
    (ms) => formatTimeLeft(NOW + ms, NOW),
    {
      0: undefined,
      1: '1 minute left',
      120000: '2 minutes left',
      3600000: '1 hour left',
      86399999: '23 hours left',
      86400000: '1 day left',
    },
  ],
  [
    'window',
    formatWindow,
    {
      0: undefined,
      1: '1 min',
      90: '2 min',
      3569: '59 min',
      3570: '1 hour',
      5400: '2 hours',
      172800: '2 days',
    },
  ],
];

test.each(tables)('%s', (_, format, expected) => {
  const written = Object.keys(expected).map((input) => [input, format(Number(input))]);
  expect(Object.fromEntries(written)).toEqual(expected);
});

test.each([Number.NaN, Number.POSITIVE_INFINITY, undefined, null, '0.5'])('%p is no number', (value) => {
  const formats = [
    formatMarketPrice,
    formatChance,
    formatUsd,
    formatSignedUsd,
    formatCompactUsd,
    formatShares,
  ];
  expect(new Set(formats.map((format) => format(value as number)))).toEqual(new Set(['—']));
});

test.each([
  [{ bestBid: 0.25, bestAsk: 0.3 }, 0.5, { yes: 0.3, no: 0.75 }],
  [{ bestBid: 0, bestAsk: 0 }, 0.25, { yes: 0.25, no: 0.75 }],
  [{ bestAsk: 0.3 }, undefined, { yes: 0.3, no: undefined }],
])('buy prices of the book %j at a mid of %p', (book, mid, prices) => {
  expect(getBuyPrices(book, mid)).toEqual(prices);
});

test('a move is whole points from the first point to the last, and never minus zero', () => {
  expect(getMovePoints([{ p: 0.4 }, { p: 0.9 }, { p: 0.43 }])).toBe(3);
  expect(getMovePoints([{ p: 0.4 }, { p: 0.399 }])).toBe(0);
  expect(getMovePoints([{ p: 0.4 }])).toBeUndefined();
  expect(formatMove(0, '')).toEqual({ text: '— flat', tone: 'flat' });
});

test.each([
  ['2026-03-08T06:59:00Z', 'Mar 8, 1:59 AM ET'],
  ['2026-03-08T07:00:00Z', 'Mar 8, 3:00 AM ET'],
  ['2026-11-01T05:59:00Z', 'Nov 1, 1:59 AM ET'],
  ['2026-11-01T06:00:00Z', 'Nov 1, 1:00 AM ET'],
  ['2027-03-13T12:00:00Z', 'Mar 13, 7:00 AM ET'],
  ['2027-03-14T12:00:00Z', 'Mar 14, 8:00 AM ET'],
  [new Date('2026-07-04T16:07:00Z'), 'Jul 4, 12:07 PM ET'],
  ['2026-01-01T03:00:00Z', 'Dec 31, 10:00 PM ET'],
  [1_700_000_000, 'Nov 14, 5:13 PM ET'],
  [1_700_000_000_000, 'Nov 14, 5:13 PM ET'],
  ['soon', undefined],
  [null, undefined],
])('Eastern time of %p', (time, text) => {
  expect(formatEtDateTime(time)).toBe(text);
  expect(formatEtDate(time)).toBe(text?.split(',')[0]);
});

test.each([
  [getTagDisplayNames(['Crypto', 'crypto', ' CRYPTO ', 'us-politics', 7]).join(), 'Crypto'],
  [getCategoryDisplayName(['us-politics']), 'Us Politics'],
  [getCategoryDisplayName(['us-politics'], ''), 'General'],
  [getPlatformDisplayName(''), 'Polymarket'],
  [getPlatformDisplayName('other_venue'), 'Other Venue'],
  [getSourceLabel(' HTTPS://WWW.Example.org?q=1 '), 'example.org'],
  [getSourceUrl('javascript:alert(1)'), undefined],
  [describeResolutionSource('', 'A Consensus of credible reporting.'), 'Credible-source consensus'],
  [getFirstSentence('Above 2.5%\n by May. Else no.'), 'Above 2.5% by May.'],
  [getHandle({ displayName: ' ', wallet: `0xabcd${'0'.repeat(32)}1234` }), '0xabcd…1234'],
  [getHandle({}), 'Anonymous'],
])('name %#: %p', (written, expected) => {
  expect(written).toBe(expected);
});
