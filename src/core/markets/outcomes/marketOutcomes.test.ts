/*
 * Checks how a market's raw prices become the rows a person can trade. Each table case builds a
 * market from a few overridden fields, runs it through extractOutcomes and compares short texts,
 * so order, chance, odds, position and token are checked together. The later tests read the rows
 * themselves, because combo fields and fallback ids are not part of those texts.
 */
import type { ComboEligibility } from '@/core/predictions/unifiedRecords';
import { aMarket } from '../market.fixture';
import { extractOutcomes } from './marketOutcomes';

type Fixture = Parameters<typeof aMarket>[0];

/** "Yes 0.62 @1.61 #0 buys a" for each row: its chance, its odds, its own position and its token. */
const rows = (fixture: Fixture) =>
  extractOutcomes(aMarket(fixture)).map(
    ({ label, probability, price, outcomeIndex, tokenId }) =>
      `${label} ${Number(probability.toFixed(4))} @${price} #${outcomeIndex} buys ${tokenId}`,
  );

/**
 * Takes unknown, so that a case can pass a text, null or undefined as a price. It sets nothing but
 * the outcomes, so book and last-trade fields can be spread in beside them.
 */
const priced = (yes: unknown, no: unknown): Pick<NonNullable<Fixture>, 'outcomes'> => ({
  outcomes: [
    ['Yes', yes],
    ['No', no],
  ],
});

test.each<[string, Fixture, string[]]>([
  ['yes/no prices sum to 1', priced(0.62, 0.4), ['Yes 0.6078 @1.65 #0 buys a', 'No 0.3922 @2.55 #1 buys b']],
  [
    'the likelier side comes first and keeps its own token',
    priced(0.2, 0.8),
    ['No 0.8 @1.25 #1 buys b', 'Yes 0.2 @5 #0 buys a'],
  ],
  ['percentages', priced('55', 45), ['Yes 0.55 @1.82 #0 buys a', 'No 0.45 @2.22 #1 buys b']],
  ['one price is enough', priced(0.7, null), ['Yes 0.7 @1.43 #0 buys a', 'No 0.3 @3.33 #1 buys b']],
  [
    "the book's middle",
    { ...priced(null, null), bestBid: 0.4, bestAsk: 0.44 },
    ['No 0.58 @1.72 #1 buys b', 'Yes 0.42 @2.38 #0 buys a'],
  ],
  [
    'an empty book, but a last trade',
    { ...priced(null, null), bestBid: 0, bestAsk: 1, lastPrice: 0.3 },
    ['No 0.7 @1.43 #1 buys b', 'Yes 0.3 @3.33 #0 buys a'],
  ],
  [
    'zero prices are no prices',
    { ...priced(0, 0), bestAsk: 0.25 },
    ['No 0.75 @1.33 #1 buys b', 'Yes 0.25 @4 #0 buys a'],
  ],
  [
    'nothing known: neither side is certain',
    { ...priced(0, 0), bestBid: 0, bestAsk: 1, lastPrice: 0 },
    ['Yes 0 @0 #0 buys a', 'No 0 @0 #1 buys b'],
  ],
  ['unpriced', { ...priced(null, undefined), bestBid: 0, bestAsk: 1, lastPrice: 0 }, []],
  ['no tokens', { tokenIds: [] }, []],
  [
    'a named pair keeps its order and its prices',
    {
      outcomes: [
        ['Up', 0.3],
        ['Down', 0.72],
      ],
    },
    ['Up 0.3 @3.33 #0 buys a', 'Down 0.72 @1.39 #1 buys b'],
  ],
  [
    'a named pair with a text price',
    {
      outcomes: [
        ['Up', '0.3'],
        ['Down', 0.72],
      ],
    },
    [],
  ],
  [
    'a HIP-4 pair keeps its order and its prices',
    { ...priced(0.3, 0.72), conditionId: 'hip4:5' },
    ['Yes 0.3 @3.33 #0 buys a', 'No 0.72 @1.39 #1 buys b'],
  ],
  ['a HIP-4 pair with an impossible price', { ...priced(1.2, 0.1), conditionId: 'hip4:5' }, []],
  [
    'three outcomes are normalised',
    {
      outcomes: [
        ['A', 0.3],
        ['B', 0.5],
        ['C', 0.1],
      ],
    },
    ['B 0.5556 @1.8 #1 buys b', 'A 0.3333 @3 #0 buys a', 'C 0.1111 @9 #2 buys c'],
  ],
])('%s', (_, fixture, expected) => {
  // The arrays are compared in order, so a wrong sort fails even when each row is right.
  expect(rows(fixture)).toEqual(expected);
});

test('each side names its opposite, also as a leg of a combo', () => {
  const comboEligibility: ComboEligibility = {
    state: 'eligible',
    comboPositionIds: ['yes-leg', 'no-leg'],
    catalogStatus: 'fresh',
    revision: 'r1',
    checkedAt: 'today',
  };
  // No is likelier and comes first, yet it keeps position 1: its own leg is read at index 1 and
  // the opposite one at 1 - 1 = 0.
  const [no] = extractOutcomes(aMarket({ ...priced(0.2, 0.8), comboEligibility }));
  expect(no).toMatchObject({
    label: 'No',
    tokenId: 'b',
    noTokenId: 'a',
    comboPositionId: 'no-leg',
    comboSide: 'NO',
    comboOppositePositionId: 'yes-leg',
    comboOppositeSide: 'YES',
    comboCatalogRevision: 'r1',
  });
  // One blank leg is enough to withdraw the combo from the market's rows.
  const broken = { ...comboEligibility, comboPositionIds: ['yes-leg', ' '] } as ComboEligibility;
  expect(extractOutcomes(aMarket({ comboEligibility: broken }))[0]?.comboPositionId).toBeUndefined();
});

test('a missing token leaves a row that can be told apart', () => {
  // One token for two outcomes: the second row's id is made from the market's id and position 1.
  const outcomes = extractOutcomes(aMarket({ tokenIds: ['a'] }));
  expect(outcomes.map(({ id }) => id)).toEqual(['a', 'polymarket:m1-1']);
});
