/*
 * Tests the three parsers of the welcome bet against one set of figures that agree with each
 * other. The fixtures build on one another: account and terms go into the offer, the offer into
 * the list, and the market into both list and review. Refusal cases typically damage a valid
 * answer in one small way, so a case that stops throwing points to a single rule. A change to a
 * shared figure can therefore make other cases fail for a reason they do not name.
 */
import {
  parseFirstPredictionMarkets,
  parseFirstPredictionOffer,
  parseFirstPredictionReview,
} from './firstPrediction';

/**
 * Refusals are all expected with this one message, so it never tells which rule was broken; the
 * name of the case does.
 */
const REFUSED = new TypeError('Invalid welcome response');

/**
 * The address has mixed capitals on purpose. The account id is "managed:" and that address in
 * lower case, and an id that keeps the capitals is refused below.
 */
const account = {
  owner: '0x1111111111111111111111111111111111111111',
  address: '0xAbCdEf0000000000000000000000000000000001',
  accountId: 'managed:0xabcdef0000000000000000000000000000000001',
};
const terms = { budgetUsd: '1.10', notionalUsd: '1.05', userPaymentUsd: '0', feesCovered: true };
/**
 * The figures fit the budget terms: a stake of 1.05 at an average price of 0.5 buys 2.1 shares,
 * which pay 2.1 if correct. The stake and the fee reserve of 0.05 make the collateral of 1.10, and
 * the estimated fee of 0.02 stays within that reserve.
 */
const economics = {
  maximumPrice: '0.55',
  averagePrice: '0.5',
  expectedShares: '2.1',
  payoutIfCorrectUsd: '2.1',
  estimatedFeesUsd: '0.02',
  feeReserveUsd: '0.05',
  requiredCollateralUsd: '1.10',
};
/** The one-dollar welcome: the person's dollar and the fees on top of it. */
const dollarTerms = { notionalUsd: '1', userPaymentUsd: '0', feesCovered: true };
/**
 * A stake of 1 and the same reserve of 0.05 make 1.05.
 */
const dollarEconomics = { ...economics, requiredCollateralUsd: '1.05' };

/**
 * The changes are spread last, so a case can replace any field, even with undefined. Index 0 gets
 * token "10000" and index 1 gets "20000", which keeps the two sides apart.
 */
const outcome = (index: number, changes: object = {}) => ({
  index,
  label: index === 0 ? 'Yes' : 'No',
  tokenId: `${index + 1}0000`,
  quoteId: `quote-${index}`,
  expiresAt: '2026-01-02T03:04:05Z',
  budgetUsd: '1.10',
  notionalUsd: '1.05',
  ...economics,
  ...changes,
});
const market = {
  platform: 'polymarket',
  marketId: `0x${'ab'.repeat(32)}`,
  question: 'Will it rain?',
  description: 'Rain at noon.',
  resolutionSource: 'https://weather.example',
  outcomes: [outcome(0), outcome(1)],
};
const offer = { eligible: true, account, campaignId: 'welcome', policyVersion: 3, terms };
const list = { ...offer, rankedBy: 'volume24h', markets: [market] };
/**
 * The review picks outcome 1, so its quote, expiry, token and label repeat those of the market's
 * second outcome, and its terms repeat the stake and economics found there.
 */
const review = {
  version: 'first-prediction-review-v1',
  orderType: 'FAK',
  expiresAt: '2026-01-02T03:04:05Z',
  quoteId: 'quote-1',
  campaignId: 'welcome',
  policyVersion: 3,
  account,
  market,
  terms: { ...terms, ...economics },
  outcome: { index: 1, tokenId: '20000', label: 'No' },
};
/**
 * The market id is in capitals, and the review below still passes: ids are compared without regard
 * to case.
 */
const request = { accountId: account.accountId, marketId: market.marketId.toUpperCase(), outcomeIndex: 1 };
/**
 * Pads to 64 digits, so idOf(7) is 0x, 63 zeros and a 7. Different numbers give different markets.
 */
const idOf = (number: number) => `0x${String(number).padStart(64, '0')}`;

describe('the offer', () => {
  test('passes in both forms, and says nothing more when there is none', () => {
    expect(parseFirstPredictionOffer(offer)).toEqual(offer);
    // The dollar form has no budgetUsd. The test flag and the remaining credit are optional, and
    // come through when they are there.
    const dollar = { ...offer, terms: dollarTerms, controlledTest: true, remainingCreditUsd: '0.5' };
    expect(parseFirstPredictionOffer(dollar)).toEqual(dollar);
    // Once eligible is false the other fields are dropped unread, so even an account that is mere
    // text does no harm.
    expect(parseFirstPredictionOffer({ eligible: false, account: 'anything' })).toEqual({ eligible: false });
  });

  // Fixed amounts count as text and not as numbers: "1.1" is refused for "1.10", and "1.0" for
  // "1". A bet of 1.2 lies above the budget of 1.10, and 0.99 lies below a dollar.
  test.each<[string, unknown]>([
    ['a list', []],
    ['no word on eligibility', { ...offer, eligible: undefined }],
    ['a read-only answer', { eligible: false, readOnly: true }],
    [
      'an account id in capitals',
      { ...offer, account: { ...account, accountId: `managed:${account.address}` } },
    ],
    ['the zero address', { ...offer, account: { ...account, owner: `0x${'0'.repeat(40)}` } }],
    ['no campaign', { ...offer, campaignId: '' }],
    ['a policy version of half', { ...offer, policyVersion: 1.5 }],
    ['something to pay', { ...offer, terms: { ...terms, userPaymentUsd: '0.01' } }],
    ['uncovered fees', { ...offer, terms: { ...terms, feesCovered: false } }],
    ['another budget', { ...offer, terms: { ...terms, budgetUsd: '1.1' } }],
    ['too large a bet', { ...offer, terms: { ...terms, notionalUsd: '1.2' } }],
    ['too small a bet', { ...offer, terms: { ...terms, notionalUsd: '0.99' } }],
    ['a dollar written otherwise', { ...offer, terms: { ...dollarTerms, notionalUsd: '1.0' } }],
    ['a credit that is a number', { ...offer, remainingCreditUsd: 1 }],
    ['a test flag of false', { ...offer, controlledTest: false }],
  ])('is refused with %s', (_, damaged) => {
    expect(() => parseFirstPredictionOffer(damaged)).toThrow(REFUSED);
  });
});

describe('the market list', () => {
  const withMarket = (changes: object) => ({ ...list, markets: [{ ...market, ...changes }] });
  // Damages the first outcome alone. The second stays valid, so it cannot be the cause of a
  // refusal.
  const withOutcome = (changes: object) => withMarket({ outcomes: [outcome(0, changes), outcome(1)] });

  test('passes for a person and for a preview', () => {
    expect(parseFirstPredictionMarkets(list)).toMatchObject(list);
    expect(parseFirstPredictionMarkets({ eligible: false })).toEqual({ eligible: false });
    const preview = { readOnly: true, account, rankedBy: 'volume24h', markets: [market] };
    expect(parseFirstPredictionMarkets(preview, true)).toMatchObject(preview);
    // The two forms exclude each other: a preview that speaks of eligibility is refused, and so is
    // a person's list that is read as a preview.
    expect(() => parseFirstPredictionMarkets({ ...preview, eligible: true }, true)).toThrow(REFUSED);
    expect(() => parseFirstPredictionMarkets(list, true)).toThrow(REFUSED);
  });

  test.each(['', '  ', 7, undefined])('what only decorates reads as missing: %p', (odd) => {
    // The image gets the odd value only when it is 7; for the other three values it is left
    // undefined.
    const decorations = { resolutionSource: odd, closesAt: odd, imageUrl: odd === 7 ? odd : undefined };
    expect(parseFirstPredictionMarkets(withMarket(decorations))).toMatchObject({
      markets: [{ resolutionSource: null, closesAt: null, imageUrl: null }],
    });
  });

  test('does without a market that cannot be read', () => {
    // One market without outcomes is left out and the rest of the list stands. It has an id of its
    // own, so it is not a duplicate of the good one.
    const damaged = { ...market, marketId: idOf(1), outcomes: null };
    expect(parseFirstPredictionMarkets({ ...list, markets: [damaged, market] })).toMatchObject({
      markets: [{ marketId: market.marketId }],
    });
  });

  // These faults refuse the whole list, where the test above loses just one market. The eleven
  // markets have different ids, so their number alone is at fault, while the repeated market
  // differs only in the case of its id. A stake of 1.06 and the reserve of 0.05 come to 1.11,
  // above the budget of 1.10. A payout of "2.0" is refused beside "2" shares because the texts
  // differ, and 0.0500001 has a seventh decimal.
  test.each<[string, unknown]>([
    ['another ranking', { ...list, rankedBy: 'age' }],
    [
      'eleven markets',
      { ...list, markets: Array.from({ length: 11 }, (_, at) => ({ ...market, marketId: idOf(at) })) },
    ],
    ['one market twice', { ...list, markets: [market, { ...market, marketId: `0x${'AB'.repeat(32)}` }] }],
    ['one outcome', withMarket({ outcomes: [outcome(0)] })],
    ['the same outcome twice', withMarket({ outcomes: [outcome(0), outcome(0, { tokenId: '5' })] })],
    ['the same token twice', withOutcome({ tokenId: '20000' })],
    ['a token id with a leading zero', withOutcome({ tokenId: '01' })],
    ['an average above the maximum', withOutcome({ averagePrice: '0.6' })],
    ['a certain price', withOutcome({ maximumPrice: '1' })],
    ['another payout than shares', withOutcome({ expectedShares: '2', payoutIfCorrectUsd: '2.0' })],
    ['fees above their reserve', withOutcome({ estimatedFeesUsd: '0.06' })],
    ['a reserve finer than a millionth', withOutcome({ feeReserveUsd: '0.0500001' })],
    ['more than the budget', withOutcome({ notionalUsd: '1.06' })],
    ['other collateral', withOutcome({ requiredCollateralUsd: '1.11' })],
    ['a price that is a number', withOutcome({ averagePrice: 0.5 })],
  ])('is refused with %s', (_, damaged) => {
    expect(() => parseFirstPredictionMarkets(damaged)).toThrow(REFUSED);
  });
});

describe('the review', () => {
  test('passes when terms, market and request say the same', () => {
    // A preview review has neither of these two fields, so the expectation shared by both forms
    // does without them.
    const { campaignId: _, policyVersion: __, ...shown } = review;
    expect(parseFirstPredictionReview(review, false, request)).toMatchObject(shown);
    // The undefined values override the defaults of outcome, because changes are spread last. In
    // the dollar form the outcomes name no budget or stake; the stake stands in the terms alone.
    const unbudgeted = { budgetUsd: undefined, notionalUsd: undefined, ...dollarEconomics };
    const dollar = {
      ...review,
      orderType: 'FOK',
      terms: { ...dollarTerms, ...dollarEconomics },
      market: { ...market, outcomes: [outcome(0, unbudgeted), outcome(1, unbudgeted)] },
    };
    // No request is passed, so the review only has to agree with itself. Its order type FOK goes
    // with the dollar terms; with the budget terms it is refused below.
    expect(parseFirstPredictionReview(dollar)).toMatchObject({ terms: dollar.terms });
    const preview = { ...shown, readOnly: true };
    expect(parseFirstPredictionReview(preview, true, request)).toMatchObject(shown);
    // The same answer that passes as a preview is refused as a person's review.
    expect(() => parseFirstPredictionReview(preview, false, request)).toThrow(REFUSED);
  });

  // Each case breaks one link between review, market and request. The outcome that was not asked
  // for agrees with the market in token, label and quote, so only the request's outcomeIndex of 1
  // can refuse it.
  test.each<[string, object]>([
    ['another version', { version: 'first-prediction-review-v2' }],
    ['an order that must fill whole', { orderType: 'FOK' }],
    ['another quote than its outcome', { quoteId: 'quote-0' }],
    ['another expiry than its outcome', { expiresAt: '2026-01-02T03:04:06Z' }],
    ['a token of the other side', { outcome: { ...review.outcome, tokenId: '10000' } }],
    ['a label of the other side', { outcome: { ...review.outcome, label: 'Yes' } }],
    ['an outcome that the market lacks', { outcome: { index: 2 } }],
    [
      'the outcome that was not asked for',
      { outcome: { index: 0, tokenId: '10000', label: 'Yes' }, quoteId: 'quote-0' },
    ],
    ['another price than the market', { terms: { ...review.terms, averagePrice: '0.51' } }],
    ['another stake than the market', { terms: { ...review.terms, notionalUsd: '1.04' } }],
    ['no economics', { terms }],
    ['another market', { market: { ...market, marketId: idOf(7) } }],
  ])('is refused with %s', (_, changes) => {
    // The spread is shallow: a case replaces a whole top-level field, which is why several cases
    // first copy review.outcome or review.terms.
    expect(() => parseFirstPredictionReview({ ...review, ...changes }, false, request)).toThrow(REFUSED);
  });

  test('is refused for another account than the one asked for', () => {
    // The review itself stays valid; only the account in the request differs.
    const other = { ...request, accountId: 'managed:0x2' };
    expect(() => parseFirstPredictionReview(review, false, other)).toThrow(REFUSED);
  });
});
