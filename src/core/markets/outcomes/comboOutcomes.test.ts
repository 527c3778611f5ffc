/*
 * Checks which eligibility records are accepted and how a token leads to a combo position and its
 * side. One eligible record serves most cases, and variants of it break a single rule at a time.
 * The link between the two lists is position: the token's index in the market's list picks the
 * entry in `comboPositionIds`, and index 0 is YES.
 */
import { countEligibleComboMarkets, getComboEligibility, getEligibleComboSide } from './comboEligibility';
import {
  getComboPositionIdForOrdinaryToken,
  getComboSideForOrdinaryToken,
  resolveComboOutcomeIdentity,
} from './comboOutcomes';

const checked = { revision: 'r1', checkedAt: '2027-01-01T00:00:00Z' };
const eligible = { state: 'eligible', comboPositionIds: ['yes', 'no'], catalogStatus: 'stale', ...checked };

test.each<[object, boolean]>([
  [eligible, true],
  [{ ...eligible, comboPositionIds: ['yes', 'no', 'draw'] }, false],
  [{ ...eligible, comboPositionIds: ['yes', ' '] }, false],
  [{ ...eligible, catalogStatus: 'warming' }, false],
  [{ ...eligible, checkedAt: undefined }, false],
  [{ state: 'ineligible', catalogStatus: 'fresh', ...checked }, true],
  [{ state: 'ineligible', catalogStatus: 'stale', ...checked }, false],
  [{ state: 'unknown', catalogStatus: 'warming' }, true],
  [{ state: 'unknown', catalogStatus: 'fresh' }, false],
])('%j counts: %s', (record, isAccepted) => {
  // `toBe` asks for the same object: an accepted record is handed back, not copied.
  expect(getComboEligibility({ comboEligibility: record })).toBe(isAccepted ? record : undefined);
  // Here the record is passed bare, without a market around it. Ineligible and unknown records are
  // valid but don't count as legs.
  expect(countEligibleComboMarkets([record, {}])).toBe(isAccepted && record === eligible ? 1 : 0);
});

test('only the first two outcomes have a side', () => {
  expect([0, 1, 2, 0.5, -1].map((index) => getEligibleComboSide(eligible, index))).toEqual([
    'YES',
    'NO',
    undefined,
    undefined,
    undefined,
  ]);
});

// A list, its JSON, JSON with bare numbers, and text with stray spaces and a trailing comma must
// all give the texts "12" and "34".
test.each([[['12', '34']], ['["12","34"]'], ['[12, 34]'], [' 12 , 34 ,']])(
  'the tokens %j lead to their combo positions',
  (clobTokenIds) => {
    const market = { clobTokenIds, comboEligibility: eligible };
    // "34" is at index 1, so it leads to the second position, "no".
    expect(getComboPositionIdForOrdinaryToken(market, '34')).toBe('no');
    expect(getComboSideForOrdinaryToken(market, '12')).toBe('YES');
    expect(getComboPositionIdForOrdinaryToken(market, '56')).toBeUndefined();
    // `withTokenIds` has to offer `positionIds` as `clobTokenIds` for this to work.
    const ofVersion2 = { positionIds: clobTokenIds, comboEligibility: eligible };
    expect(getComboSideForOrdinaryToken(ofVersion2, '12')).toBe('YES');
    // The record of another object is not the market's.
    expect(getComboSideForOrdinaryToken({ clobTokenIds, ...eligible }, '12')).toBeUndefined();
  },
);

test('an outcome is named by both its position and its side, or not at all', () => {
  const outcome = {
    label: 'Yes',
    probability: 0.5,
    price: 2,
    comboPositionId: 'yes',
    comboOppositePositionId: 'no',
  };
  // The position is there but `comboSide` is not, and half an identity counts as none.
  expect(resolveComboOutcomeIdentity(outcome)).toBeNull();
  expect(resolveComboOutcomeIdentity({ ...outcome, comboOppositeSide: 'NO' }, true)).toEqual({
    positionId: 'no',
    side: 'NO',
  });
});
