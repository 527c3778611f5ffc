/*
 * Drives the combo review against a simulated venue that turns requests down, and checks where
 * each refusal is told: at a pick in the draft, or as the review's lastError. The handles come
 * from startComboReview; a test prepares the refusal, presses, and reads the state afterwards. The
 * counts from writes() are quote requests, signatures and cancellations, in that order, and show
 * how far a press got.
 */
import { profileOf } from '@sandbox/world/people/profiles.ts';
import { refuseComboQuotes } from '@sandbox/world/venue/comboExecutions.ts';
import { removeComboLeg } from '@sandbox/world/venue/comboLegs.ts';
import { venueAccountOf } from '@sandbox/world/venue/venueAccount.ts';
import { act } from '@testing-library/react';
import { useAuthStore } from '@/core/auth/authStore';
import { linkedPredictionAccountSigner } from '@/core/trading/linked/signer/linkedPredictionAccountSigner';
import { startComboReview, whileSigning } from './combo.fixture';

jest.mock('expo-router', () => ({ usePathname: () => '/prediction', router: {} }));

const tradingRestriction = { scope: 'polymarket', reason: 'self_exclusion' };

afterEach(() => jest.restoreAllMocks());

describe('a refusal', () => {
  test('of a pick stands at the pick, and a check of the picks repeats it', async () => {
    const { sandbox, type, canPlace, press, draft, review } = await startComboReview();
    await type('10');
    await canPlace();
    const [first] = draft().picks;
    // The leg goes only after canPlace has let the press through, so it is the quote request that
    // meets the missing leg, not an earlier check of the picks.
    removeComboLeg(sandbox, first?.conditionId ?? '');
    await press();
    const gone = { availability: 'removed', availabilityMessage: expect.stringContaining('has left Combos') };
    expect(draft()).toMatchObject({
      validationStatus: 'invalid',
      picks: [gone, { availability: 'eligible' }],
    });
    expect(review()).toMatchObject({ lastError: null, canPlace: false });
    // No execution is pending after the refusal, so refreshReview goes straight to checking the
    // picks, which has to reach the same verdict as the quote did.
    await act(() => review().refreshComboReview());
    expect(draft()).toMatchObject({ validationStatus: 'invalid', picks: [gone, {}] });
  });

  test.each([
    ['COMBOS_DISABLED', 'Combos are temporarily unavailable.'],
    ['DUPLICATE_REQUEST', 'Combo quote is still being prepared. Try again in a moment.'],
    ['UPSTREAM_ERROR', 'Combo placement failed.'],
    ['PLATFORM_CREDS_MISSING', 'Approve Polymarket auth to refresh live RFQ.'],
  ] as const)('with %s is worded', async (code, message) => {
    const { sandbox, type, canPlace, press, review, writes } = await startComboReview();
    refuseComboQuotes(sandbox, code);
    await type('10');
    await canPlace();
    await press();
    expect(review().lastError).toBe(message);
    // Missing credentials are the one code that requestComboQuote answers with a renewal and a
    // second request, hence 2; the other codes are thrown on at once, hence 1.
    expect(writes()[0]).toBe(code === 'PLATFORM_CREDS_MISSING' ? 2 : 1);
  });

  test('for want of cash names no pick, so the review says it', async () => {
    const { type, canPlace, press, review } = await startComboReview();
    await type('1000000');
    await canPlace();
    await press();
    expect(review().lastError).toBe('Insufficient balance for this Combo.');
  });
});

test('lost credentials are renewed once, and the request goes out again as a new one', async () => {
  const { app, sandbox, getQuote, sentTo, paths } = await startComboReview();
  venueAccountOf(sandbox, app.person.id).isAuthorized = false;
  await getQuote();
  expect(sentTo(/predictions\/auth\/verify$/)).toHaveLength(1);
  const keys = sentTo(paths.quote).map(({ headers }) => headers.get('x-idempotency-key'));
  // Two requests with two different keys: the key is made inside send, so the repeat is not taken
  // for a duplicate of the refused one.
  expect([keys.length, new Set(keys).size]).toEqual([2, 2]);
});

test('somebody who has excluded themselves, before or while they sign, buys nothing and hears why', async () => {
  const { app, sandbox, getQuote, press, review, writes } = await startComboReview();
  const exclude = () => {
    profileOf(sandbox, app.person).tradingRestriction = tradingRestriction;
    const { user, setUser } = useAuthStore.getState();
    act(() => setUser(user && { ...user, tradingRestriction }));
  };
  await getQuote();
  // The exclusion arrives after the quote but before the signature is sent. The second press then
  // meets a restriction that is already set, and both leave the signature count at 0.
  whileSigning(exclude);
  await press();
  expect(review().lastError).toMatch(/^Polymarket trading is turned off/);
  await press();
  expect(review().lastError).toMatch(/^Polymarket trading is turned off/);
  expect(writes()).toEqual([1, 0, 0]);
});

test('a linked account without its key here asks for the key and sends nothing', async () => {
  const { app, linked, type, canPlace, press, review, writes } = await startComboReview('linked');
  // With the key gone before the first press, not even a quote is requested, so all three counts
  // stay 0.
  await linkedPredictionAccountSigner.remove(app.person.id, linked?.signerAddress ?? '');
  await type('10');
  await canPlace();
  await press();
  expect(review().lastError).toBe('Re-import this linked wallet on this device to place the Combo.');
  expect(writes()).toEqual([0, 0, 0]);
});
