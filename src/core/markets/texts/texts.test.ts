/*
 * Checks the text helpers mostly by tables of inputs and expected results. The number formatters
 * share one test, which turns each table's keys back into numbers and compares all results at
 * once; book prices, Eastern times and names have tables of their own. The current time is passed
 * in as a constant, so ages and times left do not depend on when the tests run.
 */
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
  formatMove,
  formatPayout,
  getBuyPrices,
  getMovePoints,
  getSignTone,
} from './priceTexts';
import {
  formatEtDate,
  formatEtDateTime,
  formatMinutesAgo,
  formatRelativeAgo,
  formatTimeLeft,
  formatWindow,
} from './timeTexts';

/**
 * Months count from zero in `Date.UTC`, so this is midnight UTC on 4 July.
 */
const NOW = Date.UTC(2026, 6, 4);

/** Each function with its inputs, written as texts, and what it makes of them. */
const tables: [
  name: string,
  format: (input: number) => unknown,
  expected: Record<string, string | undefined>,
][] = [
  [
    'both chances',
    (p) => Object.values(formatBinaryChances(p)).join(' '),
    { 0: '0% 100%', 0.005: '<1% >99%', 0.985: '99% 1%', 0.995: '>99% <1%', NaN: '— —' },
  ],
  ['tone', getSignTone, { 0.005: 'up', '-0.005': 'down', 0.004: 'neutral', NaN: 'neutral' }],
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
    'age by the minute',
    (ms) => formatMinutesAgo(NOW - ms, NOW),
    { '-5000': 'just now', 59999: 'just now', 60000: '1m ago', NaN: undefined },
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

// Many rows sit on either side of a limit: 59999 ms is still '59s ago' and 60000 is '1m ago'. In
// the window table 3569 seconds stay '59 min', while 3570 are 59.5 minutes, which round up to '1
// hour'.
test.each(tables)('%s', (_, format, expected) => {
  // Object keys are strings, so '-5000' and 'NaN' become numbers again here. The results go back
  // under the same keys, and a failure shows which input was wrong.
  const written = Object.keys(expected).map((input) => [input, format(Number(input))]);
  expect(Object.fromEntries(written)).toEqual(expected);
});

// The price of No is 1 less the best bid: 1 - 0.25 = 0.75. A bid or ask of 0 counts as an empty
// side and takes the mid price; with no mid either, that side stays undefined.
test.each([
  [{ bestBid: 0.25, bestAsk: 0.3 }, 0.5, { yes: 0.3, no: 0.75 }],
  [{ bestBid: 0, bestAsk: 0 }, 0.25, { yes: 0.25, no: 0.75 }],
  [{ bestAsk: 0.3 }, undefined, { yes: 0.3, no: undefined }],
])('buy prices of the book %j at a mid of %p', (book, mid, prices) => {
  expect(getBuyPrices(book, mid)).toEqual(prices);
});

test('a move is whole points from the first point to the last, and never minus zero', () => {
  // Only the ends count: 0.4 to 0.43 is 3 points, whatever the 0.9 between them.
  expect(getMovePoints([{ p: 0.4 }, { p: 0.9 }, { p: 0.43 }])).toBe(3);
  // A fall of 0.1 points rounds to minus zero, which `toBe` tells apart from 0.
  expect(getMovePoints([{ p: 0.4 }, { p: 0.399 }])).toBe(0);
  expect(getMovePoints([{ p: 0.4 }])).toBeUndefined();
  // An empty suffix drops the tail, where leaving it out would add 'today'.
  expect(formatMove(0, '')).toEqual({ text: '— flat', tone: 'flat' });
});

// The first four rows stand at the clock changes: in March 1:59 AM is followed by 3:00, in
// November by a second 1:00. The two bare numbers are one moment, in seconds and in milliseconds.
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
  // The date must be the part before the comma; for an unreadable time both texts are undefined.
  expect(formatEtDate(time)).toBe(text?.split(',')[0]);
});

// The functions run while this table is built, so the test itself only compares. An empty category
// gives 'General' even beside a usable tag, and the dot in "2.5%" does not end the sentence.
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
