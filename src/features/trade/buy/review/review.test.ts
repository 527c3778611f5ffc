import { track } from '@/core/analytics';
import type { ParsedOutcome } from '@/core/markets/outcomes/marketOutcomes';
import { createBuyReviewFixture } from '@/features/developer/orderReviews/buyReview.fixture';
import { trackReviewExit } from '../../order/reviewExit';
import { type BuySide, getBuySides, getOpenedOutcomeIndex, reopenOn } from '../buySides';
import type { PredictionBuy } from '../usePredictionBuySheet';
import { getDetailRows, reviewBuy } from './buyRows';
import { getWarningNotice } from './warningNotice';

jest.mock('@/core/analytics', () => ({ track: jest.fn() }));

const review = (changes: Partial<PredictionBuy> = {}) => reviewBuy(createBuyReviewFixture(changes));

test.each<[Partial<PredictionBuy>, string]>([
  [{}, 'Potential payout: ≈$20.00\nIncludes your stake'],
  [{ buyMode: 'limit' }, 'Potential payout: ≈$20.00\nIncludes your stake · If filled'],
  [{ amount: 0 }, 'Enter an amount'],
  [{ isPriceOutdated: true, isBookLoading: true }, 'Estimates unavailable · Price outdated'],
  [{ oneClickEligible: true, oneClickIsQuoting: true }, 'Updating estimates…'],
  [{ estimatedShares: -1 }, 'Estimates unavailable'],
  [{ oneClickProcessing: true }, 'Purchase pending · Check status for actual fills'],
])('the review of %j', (changes, summary) => {
  expect(review(changes).summary).toBe(summary);
});

test('a review that is not ready shows no figure', () => {
  expect(review({ buyMode: 'limit' }).rows[2]?.value).toBe('Up to 50¢ / share');
  const { rows, feeLabel } = review({ buyMode: 'limit', oneClickEligible: true });
  expect([feeLabel, ...rows.map(({ value }) => value)]).toEqual(['Fees —', '—', '—', '—']);
});

test('only a venue that is known to take no fee names the most that a buy can cost', () => {
  const labels = [0, 0.001, undefined].map((feeRate) => {
    const buy = createBuyReviewFixture({ feeRate });
    return getDetailRows(buy, reviewBuy(buy)).find(({ key }) => key === 'total')?.label;
  });
  expect(labels).toEqual(['Maximum cost', 'Maximum cost before fees', 'Maximum cost before fees']);
});

// The market's first token is "a", its second "b".
const first = { tokenId: 'a', noTokenId: 'b', outcomeIndex: 0 };
const second = { tokenId: 'b', noTokenId: 'a', outcomeIndex: 1 };

test.each<[string, Partial<ParsedOutcome>, BuySide, string[]]>([
  ['"No" on a card', { ...second, label: 'No' }, 'YES', ['b 1 No', 'a 0 Yes']],
  ['"No" on the market page', { ...first, label: 'No' }, 'NO', ['a 0 Yes', 'b 1 No']],
  ['the other side of "Yes"', { ...first, label: 'Yes' }, 'NO', ['a 0 Yes', 'b 1 No']],
  ['the second team', { ...second, label: 'Owls', oppositeLabel: 'Elks' }, 'YES', ['b 1 Owls', 'a 0 Elks']],
  ['a second team without its rival', { ...second, label: 'Owls' }, 'YES', ['b 1 Owls', 'a 0 Owls · No']],
  ['one answer of several', { ...first, label: 'Lakers' }, 'NO', ['a 0 Lakers', 'b 1 Lakers · No']],
  [
    'an answer of unknown place',
    { tokenId: 'a', noTokenId: 'b', label: 'Lakers' },
    'NO',
    ['a ? Lakers', 'b ? Lakers · No'],
  ],
])('%s names each token and its place truly', (_, fields, side, expected) => {
  const pressed = { outcome: { label: '', probability: 0.4, price: 2.5, ...fields }, side, tokenId: '' };
  const sides = getBuySides(pressed, getOpenedOutcomeIndex(pressed));
  const reopened = (['YES', 'NO'] as const).map((one) => reopenOn(one, pressed, sides));
  for (const opened of [pressed, ...reopened]) {
    const named = Object.values(getBuySides(opened, getOpenedOutcomeIndex(opened)));
    expect(named.map((one) => `${one.tokenId} ${one.outcomeIndex ?? '?'} ${one.outcomeLabel}`)).toEqual(
      expected,
    );
  }
});

test('of several warnings only the worst is told', () => {
  const worstFirst = {
    showCriticallyStale: 'critically-stale',
    showNoSellers: 'no-sellers',
    showOneSidedBook: 'one-sided',
    showDangerSpread: 'very-wide-spread',
    showPriceImpact: 'thin-depth',
    showHighSpread: 'wide-spread',
    showStale: 'stale',
  };
  const flags = Object.fromEntries(Object.keys(worstFirst).map((flag) => [flag, true]));
  const told = () => getWarningNotice({ ...flags, liquidityFormatted: '$5' } as never)?.key;
  for (const [flag, key] of Object.entries(worstFirst)) {
    expect(told()).toBe(key);
    flags[flag] = false;
  }
  expect(told()).toBeUndefined();
});

test('closing after the slide is not giving up', () => {
  for (const explicitClose of [true, false]) {
    for (const confirmationRequested of [true, false])
      trackReviewExit({}, { explicitClose, confirmationRequested });
  }
  expect(jest.mocked(track).mock.calls).toEqual([
    ['flow_abandoned', { exit_reason: 'explicit_close', confirmation_requested: false }],
    ['flow_exited', { exit_reason: 'surface_unmounted', confirmation_requested: true }],
    ['flow_exited', { exit_reason: 'surface_unmounted', confirmation_requested: false }],
  ]);
});
