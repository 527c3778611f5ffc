import { track } from '@/core/analytics';
import type { ParsedOutcome } from '@/core/markets/outcomes/marketOutcomes';
import type { PredictionPurchaseAttempt } from '@/core/trading/purchases/purchaseAttempt';
import type { ComboDraftPick } from '@/features/combos/draft/comboPick';
import { toReviewLeg } from '@/features/combos/review/reviewRules';
import { createBuyReviewFixture } from '@/features/developer/orderReviews/buyReview.fixture';
import { setAppLanguage } from '@/ui/language';
import { purchaseProgressCopy } from '../../notices/purchaseProgressCopy';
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

test.each([
  ['Yes', first, 'YES'],
  ['No', second, 'YES'],
  ['No', first, 'NO'],
] as const)('both sides of a pressed "%s" speak the language of the app', async (label, place, side) => {
  await setAppLanguage('fr');
  const pressed = { outcome: { label, probability: 0.4, price: 2.5, ...place }, side, tokenId: '' };
  const sides = getBuySides(pressed, getOpenedOutcomeIndex(pressed));
  const reopened = reopenOn('NO', pressed, sides);
  const named = [sides, getBuySides(reopened, getOpenedOutcomeIndex(reopened))].map(({ YES, NO }) =>
    [YES, NO].map((one) => `${one.tokenId} ${one.label} ${one.outcomeLabel} ${one.outcomeName}`).sort(),
  );
  await setAppLanguage('en');
  expect(named).toEqual([
    ['a Oui Oui Yes', 'b Non Non No'],
    ['a Oui Oui Yes', 'b Non Non No'],
  ]);
});

test('what is kept of a purchase or a combo is English, and drawn in the language of the app', async () => {
  await setAppLanguage('fr');
  const outcome = { label: 'Lakers', probability: 0.4, price: 2.5, ...first };
  const { NO } = getBuySides({ outcome, side: 'NO', tokenId: '' }, 0);
  const display = { marketTitle: 'Rain?', outcomeLabel: 'Yes' };
  const { outcome: leg, sideLabel } = toReviewLeg({ side: 'YES', display } as ComboDraftPick, 0.4, {});
  const restarted = purchaseProgressCopy({
    terms: { outcome: 'NO', outcomeLabel: 'No' },
    marketTitle: 'Rain?',
    status: { state: 'filled', active: false, result: { filledShares: '12.82' } },
  } as PredictionPurchaseAttempt);
  await setAppLanguage('en');
  expect([NO.outcomeName, NO.outcomeLabel, leg, sideLabel]).toEqual([
    'Lakers · No',
    'Lakers · Non',
    'Oui',
    'OUI',
  ]);
  expect(restarted).toMatchObject({ title: '12.82 parts Non achetées', detail: 'Rain?' });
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
