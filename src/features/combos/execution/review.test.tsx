/*
 * Runs a combo quote through its whole life against a simulated venue: asking, signing, following
 * the execution, and its end by confirmation, failure, lapse or cancellation. startComboReview
 * supplies the handles; tests steer the venue with steerMoney, steerHabits and faults, act through
 * press or getQuote, and use look and waitFor to let later states come in. The outcome is read
 * from the cash spent, the shares held and writes(), which counts quote requests, signatures and
 * cancellations in that order. Steering is done before the press or read it is meant to affect, so
 * its place within a test matters.
 */
import { steerHabits } from '@sandbox/world/money/habits.ts';
import { steerMoney } from '@sandbox/world/money/steering.ts';
import { acceptComboSignature, forgetCombos, needCombo } from '@sandbox/world/venue/comboExecutions.ts';
import { venueCashOf } from '@sandbox/world/venue/venueAccount.ts';
import { renderAppHook } from '@test/renderAppHook';
import { act, waitFor } from '@testing-library/react';
import { useLinkedPredictionAccountStore } from '@/core/trading/linked/linkedAccountStore';
import { ComboDraftSessionBridge } from '../draft/ComboDraftSessionBridge';
import { getComboNotices } from '../review/reviewRules';
import { usePlacedComboText } from '../review/usePlacedComboText';
import { settlePrices, startComboReview, whileSigning } from './combo.fixture';

jest.mock('expo-router', () => ({ usePathname: () => '/prediction', router: {} }));

/**
 * Given as preparationMs, this makes a quote that still reaches quote_ready but is replaced on the
 * next press instead of being signed. The tests of replaced quotes depend on it being that short.
 */
const TOO_SHORT_TO_SIGN_MS = 1900;

afterEach(() => jest.restoreAllMocks());

describe.each(['managed', 'linked'] as const)('the %s account', (kind) => {
  test('one press asks for a quote, the next signs it, and it pays as much as was shown', async () => {
    const { review, draft, press, getQuote, look, cash, held, toasts, onConfirmed, writes, linked } =
      await startComboReview(kind);
    const before = cash();
    await getQuote('10');
    // The stake and the paying account are kept in the draft beside the execution, so that a
    // reopened review, or one with another account selected, still signs for what was quoted.
    expect(draft()).toMatchObject({
      pendingStake: '10',
      pendingLinkedAccountId: linked?.accountId ?? null,
      navigationLockActive: true,
    });
    expect(review()).toMatchObject({ stake: '10', isStakeLocked: true, phase: 'idle', lastError: null });
    const payout = review().payout ?? '';
    expect(Number(payout)).toBeGreaterThan(10);
    expect(writes()).toEqual([1, 0, 0]);

    await press();
    await look();
    await waitFor(() => expect(toasts.success.mock.calls).toEqual([['Combo confirmed']]));
    // Cash is a bigint in millionths of a dollar, so a stake of 10 takes exactly 10_000_000n.
    expect(before - cash()).toBe(10_000_000n);
    expect(held()).toMatchObject([{ entries: [{ dollars: 10_000_000n }] }]);
    // The payout on show is 99% of the shares bought. If it reads 40, about 40.404 shares have to
    // be held, as 40 / 0.99 = 40.404.
    expect(Number(held()[0]?.entries[0]?.shares) / 1e6).toBeCloseTo(Number(payout) / 0.99, 4);
    expect(draft()).toMatchObject({ picks: [], pendingExecutionId: null, navigationLockActive: false });
    expect(review()).toMatchObject({ stake: '', lastError: null });
    expect(onConfirmed).toHaveBeenCalledTimes(1);
    expect(writes()).toEqual([1, 1, 0]);
    const { result: told } = await renderAppHook(usePlacedComboText);
    expect(told.current).toMatch(
      linked ? /^Your combo is among the positions of \S/ : /among your positions/,
    );
  });

  test('a lost quote has bought nothing, and the next press asks anew', async () => {
    const { sandbox, paths, type, canPlace, press, review, draft, sentTo, getQuote, look, cash, held } =
      await startComboReview(kind);
    const before = cash();
    // The press ends in an error without an execution id, so there is nothing to follow or cancel.
    // The draft has to be unlocked again, or no further press could ask.
    sandbox.faults.add({ kind: 'lose-answer', path: paths.quote, method: 'POST' });
    await type('10');
    await canPlace();
    await press();
    expect(review().lastError).toBe('Combo placement failed.');
    expect(draft()).toMatchObject({ pendingExecutionId: null, navigationLockActive: false });
    await getQuote();
    await press();
    await look();
    await waitFor(() => expect(held()).toHaveLength(1));
    expect(before - cash()).toBe(10_000_000n);
    const keys = await Promise.all(
      sentTo(paths.quote).map(async (request) => [request.headers.get('x-idempotency-key')]),
    );
    // Each press makes its own key, so the second request counts as a new one and not as a repeat
    // of the lost one.
    expect(new Set(keys.flat()).size).toBe(2);
  });

  test('an execution that is not found in its first seconds is followed all the same', async () => {
    const { sandbox, getQuote, press, look, toasts, held } = await startComboReview(kind);
    // Reads that do not find the execution at first must not be taken for its end; no info toast
    // may appear, and success is told once.
    steerHabits(sandbox, ['new-combo-found-later']);
    await getQuote();
    await press();
    await look();
    await waitFor(() => expect(held()).toHaveLength(1));
    await waitFor(() => expect(toasts.success).toHaveBeenCalledTimes(1));
    expect(toasts.info).not.toHaveBeenCalled();
  });

  test('after a lost signature the execution itself says what became of it', async () => {
    const { sandbox, paths, getQuote, press, review, writes, toasts, cash, held, look } =
      await startComboReview(kind);
    const before = cash();
    await getQuote();
    steerMoney(sandbox, { stuckIn: 'accepting_quote' });
    sandbox.faults.add({ kind: 'lose-answer', path: paths.signature });
    // Reads fail as well until found() lifts this fault. With the answer to the signature lost
    // too, the app cannot tell whether it was accepted, which is what acceptance_unknown stands
    // for.
    const found = sandbox.faults.add({
      kind: 'unreachable',
      path: paths.read,
      times: Number.POSITIVE_INFINITY,
    });
    await press();
    expect(review()).toMatchObject({
      executionStatus: 'acceptance_unknown',
      canPlace: false,
      lastError: null,
      stake: '10',
    });
    // A press in this state must send nothing: a second signature could buy twice. The count of
    // one signature at the end of the test proves it.
    await press();
    found();
    await look();
    await waitFor(() => expect(review().executionStatus).toBe('accepting_quote'));
    expect(review().canPlace).toBe(false);

    steerMoney(sandbox, { stuckIn: null });
    await look();
    await waitFor(() => expect(toasts.success).toHaveBeenCalledTimes(1));
    expect([writes(), held().length]).toEqual([[1, 1, 0], 1]);
    expect(before - cash()).toBe(10_000_000n);
  });

  test('a second signature that is refused because the first has arrived is no failure', async () => {
    const { app, sandbox, linked, paths, draft, getQuote, press, review, held, look, toasts } =
      await startComboReview(kind);
    await getQuote();
    steerMoney(sandbox, { stuckIn: 'accepting_quote' });
    const holder = linked?.holder ?? app.person.id;
    // The venue takes a signature behind the app's back, so the app's own comes second and gets
    // the 409. That conflict has to lead to following the execution, not to an error.
    acceptComboSignature(sandbox, needCombo(sandbox, holder, draft().pendingExecutionId ?? ''));
    const body = { error: { code: 'CONFLICT', message: 'This quote is signed already.' } };
    sandbox.faults.add({ kind: 'error', path: paths.signature, status: 409, body });
    await press();
    expect(review()).toMatchObject({
      executionStatus: 'acceptance_unknown',
      lastError: null,
      canPlace: false,
    });
    steerMoney(sandbox, { stuckIn: null });
    await look();
    await waitFor(() => expect(held()).toHaveLength(1));
    expect(toasts.error).not.toHaveBeenCalled();
  });

  test('a signature that never arrived can be given again', async () => {
    const { sandbox, paths, getQuote, press, canPlace, look, held, cash } = await startComboReview(kind);
    const before = cash();
    await getQuote();
    // A fault without times strikes one request only, so the first signature fails and the one
    // from the next press gets through. The cash shows that just one of them bought anything.
    sandbox.faults.add({ kind: 'unreachable', path: paths.signature });
    await press();
    await canPlace();
    await press();
    await look();
    await waitFor(() => expect(held()).toHaveLength(1));
    expect(before - cash()).toBe(10_000_000n);
  });

  test('what was agreed to holds, also when its quote runs out and the answer to its cancellation is lost', async () => {
    const { sandbox, paths, draft, getQuote, press, review, writes, look, held, cash } =
      await startComboReview(kind);
    const before = cash();
    // Prices are held at 0.5 so that the replacement quote stays within what was agreed to. If
    // they moved, the press could stop to show the new quote instead of signing it.
    settlePrices(sandbox, draft().picks, 0.5);
    steerMoney(sandbox, { preparationMs: TOO_SHORT_TO_SIGN_MS });
    await getQuote();
    expect(review()).toMatchObject({ executionStatus: 'quote_ready', canPlace: true });
    const payout = Number(review().payout);
    expect(review().isLeastPayout).toBe(true);
    // Set after the first quote and before the press, so only the replacement lives long enough to
    // be signed.
    steerMoney(sandbox, { preparationMs: 60_000 });
    sandbox.faults.add({ kind: 'lose-answer', path: paths.cancel });
    await press();
    await look();
    await waitFor(() => expect(held()).toHaveLength(1));
    // One press did it all: it cancelled the old quote, asked for a second and signed that. The
    // lost answer to the cancellation did not stop it.
    expect(writes()).toEqual([2, 1, 1]);
    expect(before - cash()).toBe(10_000_000n);
    // The shares must come to more than the payout that was shown, since that was promised as the
    // least. They must also differ from payout / 0.99, which is what the first quote would have
    // given.
    const shares = Number(held()[0]?.entries[0]?.shares) / 1e6;
    expect(shares).toBeGreaterThan(payout);
    // The next quote is another one.
    expect(shares).not.toBeCloseTo(payout / 0.99, 2);
  });

  test('who reads a quote for a minute presses once', async () => {
    const { sandbox, clock, draft, getQuote, press, review, writes, look, held } =
      await startComboReview(kind);
    settlePrices(sandbox, draft().picks, 0.5);
    await getQuote();
    const { payout } = review();
    // After 61 seconds the quote has lapsed and its id leaves the draft, but the review goes on
    // showing the same payout as ready. The agreed terms thus outlive the execution they came
    // from.
    act(() => clock.skip(61_000));
    await look();
    await waitFor(() => expect(draft().pendingExecutionId).toBeNull());
    const ready = { executionStatus: 'quote_ready', canPlace: true, isStakeLocked: true, payout };
    expect(review()).toMatchObject(ready);
    await press();
    await look();
    await waitFor(() => expect(held()).toHaveLength(1));
    // The single press asked for a second quote and signed it. Nothing was cancelled, because the
    // first had already ended by itself.
    expect(writes()).toEqual([2, 1, 0]);
  });
});

test.each([
  ['less', 0.51],
  ['far more', 0.4],
])('a fresh quote that pays %s is shown before it is signed', async (_, chance) => {
  const { sandbox, draft, getQuote, press, review, writes, look, held } = await startComboReview();
  const { picks } = draft();
  settlePrices(sandbox, picks, 0.5);
  steerMoney(sandbox, { preparationMs: TOO_SHORT_TO_SIGN_MS });
  await getQuote();
  const { payout } = review();
  steerMoney(sandbox, { preparationMs: 60_000 });
  settlePrices(sandbox, picks, chance);
  await press();
  await waitFor(() => expect(review().executionStatus).toBe('quote_ready'));
  // The old quote was cancelled and a new one fetched, but no signature went out. It takes the
  // second press, with the new payout on show, to buy.
  expect(writes()).toEqual([2, 0, 1]);
  expect(review().payout).not.toBe(payout);
  expect(review().lastError).toBe('The price has moved. Look at the new quote before you sign it.');
  await press();
  await look();
  await waitFor(() => expect(held()).toHaveLength(1));
});

test('a quote that has run out can be given up, and another stake has to be quoted first', async () => {
  const { clock, draft, getQuote, press, review, writes, look, type } = await startComboReview();
  await getQuote();
  act(() => clock.skip(61_000));
  await look();
  await waitFor(() => expect(draft().pendingExecutionId).toBeNull());
  expect(review().canDropQuote).toBe(true);
  // The execution is already gone from the draft, so this only gives up the agreed terms and frees
  // the stake. No cancellation is sent, which is why the last count below stays 0.
  await act(() => review().dropQuote());
  const free = { executionStatus: undefined, payout: undefined, isStakeLocked: false };
  expect(review()).toMatchObject(free);
  await type('11');
  await press();
  await waitFor(() => expect(review().executionStatus).toBe('quote_ready'));
  // Giving up the old terms means that the press for 11 stops at a quote. Had they still held, the
  // same press might have gone on to sign.
  expect([review().stake, writes()]).toEqual(['11', [2, 0, 0]]);
});

test('after a failure nothing is agreed to: the next press asks first', async () => {
  const { sandbox, getQuote, press, review, writes, look } = await startComboReview();
  await getQuote();
  // The failure comes after the signature, so the agreement is used up: status and payout are
  // cleared, and the next press stops at quote_ready. The one signature counted below is that of
  // the first press.
  steerMoney(sandbox, { endsIn: 'failed' });
  await press();
  await look();
  await waitFor(() => expect(review().lastError).not.toBeNull());
  expect(review()).toMatchObject({ executionStatus: undefined, payout: undefined });
  steerMoney(sandbox, { endsIn: null });
  await press();
  await waitFor(() => expect(review().executionStatus).toBe('quote_ready'));
  expect(writes()).toEqual([2, 1, 0]);
});

test('more quotes than the venue gives in a minute are refused in its words', async () => {
  const { getQuote, review, press, clock, canPlace } = await startComboReview();
  // Each quote is dropped so that the next can be asked for. Fifteen fill the minute's allowance,
  // the sixteenth is refused, and after 60 seconds quotes are given again.
  for (let asked = 0; asked < 15; asked += 1) {
    await getQuote();
    await act(() => review().dropQuote());
  }
  await press();
  expect(review().lastError).toBe('Too many quote requests.');
  act(() => clock.skip(60_000));
  await canPlace();
  await getQuote();
});

test.each(['5', '10', '25', '33.33'])('what $%s buys may be rounded', async (stake) => {
  const { sandbox, getQuote, press, look, held, cash } = await startComboReview();
  // With shares rounded to the nearest, the cost may differ slightly from the stake. Four decimals
  // allow a gap of less than 0.00005 dollars, or 50 millionths.
  steerHabits(sandbox, ['combo-shares-to-the-nearest']);
  const before = cash();
  await getQuote(stake);
  await press();
  await look();
  await waitFor(() => expect(held()).toHaveLength(1));
  expect(Number(before - cash()) / 1e6).toBeCloseTo(Number(stake), 4);
});

test('the reopened review shows the stake of the pending quote, and pays no other', async () => {
  const { getQuote, reopenReview, type, review, press, look, cash, held } = await startComboReview();
  const before = cash();
  await getQuote('40.5');
  const { payout } = review();
  await reopenReview();
  // Typing must not get through to a locked stake. The review keeps 40.5 and its payout, and
  // exactly 40_500_000n is paid.
  await type('1');
  expect(review()).toMatchObject({ stake: '40.5', isStakeLocked: true, payout });
  await press();
  await look();
  await waitFor(() => expect(held()).toHaveLength(1));
  expect(before - cash()).toBe(40_500_000n);
});

test('a quote for an unknown stake is cancelled, and what is typed is quoted', async () => {
  const { getQuote, reopenReview, type, review, press, look, cash, held, draft, writes } =
    await startComboReview();
  const before = cash();
  await getQuote('40');
  const { pendingExecutionId, actions } = draft();
  // Setting the id again without a stake leaves an execution whose stake is not known. The
  // reopened review then shows an empty, unlocked field and no payout, since it cannot say what
  // that quote would cost.
  act(() => actions.setPendingExecutionId(pendingExecutionId));
  await reopenReview();
  expect(review()).toMatchObject({ stake: '', isStakeLocked: false, payout: undefined, canPlace: false });
  await type('1');
  await press();
  await waitFor(() => expect(review().executionStatus).toBe('quote_ready'));
  // The press cancelled the quote for 40 and fetched one for 1, but signed neither. Only the next
  // press spends money, and it spends 1 dollar.
  expect([writes(), review().stake]).toEqual([[2, 0, 1], '1']);
  await press();
  await look();
  await waitFor(() => expect(held()).toHaveLength(1));
  expect(before - cash()).toBe(1_000_000n);
});

test('a second press during either step does nothing', async () => {
  const { type, canPlace, review, writes, look, held } = await startComboReview();
  // Both calls start before either has finished, so the second meets a press still under way. Two
  // such pairs must come to one quote and one signature.
  const pressTwice = () => act(() => Promise.all([review().placeCombo(), review().placeCombo()]));
  await type('10');
  await canPlace();
  await pressTwice();
  await canPlace();
  await pressTwice();
  await look();
  await waitFor(() => expect(held()).toHaveLength(1));
  expect(writes()).toEqual([1, 1, 0]);
});

test('a quote is paid by the account that asked for it, whichever is selected by now', async () => {
  const { app, sandbox, getQuote, press, look, cash, held } = await startComboReview('linked');
  const before = [cash(), venueCashOf(sandbox, app.person.id).total];
  await getQuote();
  // Trading is switched away from the linked account between quote and signature. The linked
  // account still has to pay the 10 dollars, and the person's own venue account must lose nothing.
  act(() => useLinkedPredictionAccountStore.getState().useMpcForTrading());
  await press();
  await look();
  await waitFor(() => expect(held()).toHaveLength(1));
  const after = [cash(), venueCashOf(sandbox, app.person.id).total];
  expect(before.map((amount, index) => amount - (after[index] ?? 0n))).toEqual([10_000_000n, 0n]);
});

describe('a quote that does not come', () => {
  // Leaves the venue stuck before any quote is ready. At that point the press is barred but giving
  // up is allowed, and both tests below start from there.
  async function startWaiting() {
    const started = await startComboReview();
    const { sandbox, type, canPlace, press, review } = started;
    steerMoney(sandbox, { stuckIn: 'requesting_quote' });
    await type('10');
    await canPlace();
    await press();
    await started.look();
    await waitFor(() => expect(review().executionStatus).toBe('requesting_quote'));
    expect(review()).toMatchObject({ canPlace: false, canDropQuote: true });
    return started;
  }

  test('can be given up, also when the first attempt does not get through', async () => {
    const { sandbox, paths, type, review, draft, writes, toasts } = await startWaiting();
    const drop = () => act(() => review().dropQuote());
    sandbox.faults.add({ kind: 'unreachable', path: paths.cancel });
    await drop();
    expect(review().lastError).toBe('The pending Combo could not be canceled. Try again.');
    // A failed cancellation must keep the id: the execution may still be alive at the venue, and
    // without its id it could be neither followed nor cancelled.
    expect(draft().pendingExecutionId).not.toBeNull();
    await drop();
    expect(draft()).toMatchObject({ pendingExecutionId: null, navigationLockActive: false, picks: [{}, {}] });
    expect(review()).toMatchObject({ stake: '10', lastError: null, phase: 'idle', canDropQuote: false });
    await type('20');
    // Both attempts to cancel are counted, the unreachable one included. The stake takes new input
    // again, and no error toast was shown along the way.
    expect([review().stake, writes(), toasts.error.mock.calls]).toEqual(['20', [1, 0, 2], []]);
  });

  test('can be asked for anew after a while', async () => {
    const { clock, sandbox, canPlace, press, review, writes } = await startWaiting();
    // After 31 seconds of waiting the press is allowed again. It cancels the stuck request before
    // asking anew, which gives two quotes and one cancellation.
    clock.skip(31_000);
    await canPlace();
    steerMoney(sandbox, { stuckIn: null });
    await press();
    await waitFor(() => expect(review().executionStatus).toBe('quote_ready'));
    expect([writes(), review().lastError]).toEqual([[2, 0, 1], null]);
  });
});

test('trying again drops an old quote, or says that it could not', async () => {
  const { sandbox, paths, getQuote, review, draft, writes } = await startComboReview();
  steerMoney(sandbox, { preparationMs: TOO_SHORT_TO_SIGN_MS });
  await getQuote();
  const everyTime = { path: paths.cancel, times: Number.POSITIVE_INFINITY };
  const refusesToCancel = sandbox.faults.add({ kind: 'error', status: 503, body: {}, ...everyTime });
  // Holds the venue's clock still, so that the short-lived quote cannot run out between the two
  // attempts. A lapsed quote might need no cancelling, and the count of 2 would no longer hold.
  const stopsTime = jest.spyOn(sandbox, 'now').mockReturnValue(sandbox.now());
  await act(() => review().refreshComboReview());
  expect(review().lastError).toBe('The pending Combo could not be canceled. Try again.');
  expect(draft().pendingExecutionId).not.toBeNull();
  refusesToCancel();
  await act(() => review().refreshComboReview());
  stopsTime.mockRestore();
  expect(review()).toMatchObject({ lastError: null, stake: '10', canPlace: true });
  expect(writes()).toEqual([1, 0, 2]);
});

test.each(['amount', 'wallet'] as const)('a quote with another %s is not signed', async (misprepares) => {
  const { sandbox, getQuote, press, review, draft, writes } = await startComboReview();
  // The empty callback changes nothing; the returned mock serves to show that the wallet was not
  // even asked. The mismatch has to be caught before signing, and the quote is then cancelled.
  const sign = whileSigning(() => undefined);
  steerMoney(sandbox, { misprepares });
  await getQuote();
  await press();
  expect(review().lastError).toMatch(/what you reviewed/);
  expect(sign).not.toHaveBeenCalled();
  expect(writes()).toEqual([1, 0, 1]);
  expect(draft()).toMatchObject({ pendingExecutionId: null, picks: [{}, {}] });
  expect(review().stake).toBe('10');
});

describe('another person', () => {
  test('who signs in during a request for quote finds a free, empty draft', async () => {
    const { app, sandbox, paths, type, canPlace, review, draft, toasts } = await startComboReview();
    await type('10');
    await canPlace();
    // The delay keeps the request in flight long enough for the sign-out and the next sign-in to
    // happen around it.
    sandbox.faults.add({ kind: 'late', path: paths.quote, delayMs: 3900 });
    let pressed: Promise<void> | undefined;
    // The press is started but not awaited, as it ends only after the other person has signed in.
    // Its late result must then leave their draft, their review and the toasts untouched.
    act(() => {
      pressed = review().placeCombo();
    });
    await waitFor(() => expect(review().phase).toBe('requesting'));
    await app.signOut();
    expect(draft()).toMatchObject({ scope: null, navigationLockActive: false, hasHydrated: true });
    await app.signIn('ben@example.com');
    await act(() => pressed);
    expect(draft()).toMatchObject({ picks: [], pendingExecutionId: null, navigationLockActive: false });
    expect(review()).toMatchObject({ phase: 'idle', lastError: null });
    expect([toasts.success, toasts.error, toasts.info].flatMap(({ mock }) => mock.calls)).toEqual([]);
  });

  test('leaves nothing signed when they go while the wallet signs', async () => {
    const { app, getQuote, press, writes, draft } = await startComboReview();
    await getQuote();
    // The owner changes while the wallet is busy, so the finished signature must not be sent. No
    // cancellation goes out either.
    whileSigning(() => app.signOut());
    await press();
    expect(writes()).toEqual([1, 0, 0]);
    expect(draft()).toMatchObject({ picks: [], pendingExecutionId: null });
  });

  test('and another account’s draft gets nothing of it either', async () => {
    const { getQuote, press, writes, draft, review } = await startComboReview();
    await getQuote();
    // The same person stays signed in and only the draft's scope changes. That alone has to stop
    // the signature and keep the pending execution out of the newly active draft.
    whileSigning(() => draft().actions.activateScope('user:1:polymarket:0xother'));
    await press();
    expect(writes()).toEqual([1, 0, 0]);
    expect(draft()).toMatchObject({ pendingExecutionId: null, navigationLockActive: false });
    expect(review()).toMatchObject({ phase: 'idle', lastError: null });
  });
});

test.each([
  ['managed', /Look at your positions/],
  ['linked', /Look at the positions of \S/],
] as const)(
  'an execution of the %s account that nobody knows any more claims no end',
  async (kind, where) => {
    const { app, sandbox, getQuote, press, look, draft, review, toasts } = await startComboReview(kind);
    await getQuote();
    steerMoney(sandbox, { stuckIn: 'accepting_quote' });
    await press();
    // The venue loses the execution after it was signed, so whether it bought anything cannot be
    // known. The draft is freed with its picks kept, and the message says where to look without
    // claiming success or failure.
    forgetCombos(sandbox, app.person.id);
    await look();
    await waitFor(() => expect(draft()).toMatchObject({ pendingExecutionId: null, picks: [{}, {}] }));
    expect(review().lastError).toMatch(where);
    expect([toasts.success.mock.calls, toasts.error.mock.calls]).toEqual([[], []]);
  },
);

test.each([
  ['failed', 'Nobody took the other side of this combo.'],
  ['canceled', 'Combo placement did not complete.'],
])('a combo that ends as "%s" says so and keeps picks and stake', async (endsIn, message) => {
  const { sandbox, getQuote, press, look, draft, review, cash } = await startComboReview();
  const before = cash();
  await getQuote();
  steerMoney(sandbox, { endsIn });
  await press();
  await look();
  await waitFor(() => expect(review().lastError).toBe(message));
  expect(draft()).toMatchObject({ pendingExecutionId: null, picks: [{}, {}] });
  expect([review().stake, cash()]).toEqual(['10', before]);
});

test('a quote that lapses while nobody presses ends quietly', async () => {
  const { clock, getQuote, look, draft, review } = await startComboReview();
  await getQuote();
  // Nobody had tried to sign, so the lapse is no failure and sets no error. Compare the late
  // signatures below, where the same lapse has to be told.
  clock.skip(61_000);
  await look();
  await waitFor(() => expect(draft().pendingExecutionId).toBeNull());
  expect(review()).toMatchObject({ lastError: null, stake: '10' });
});

describe.each(['managed', 'linked'] as const)('who signs a quote too late from the %s account', (kind) => {
  const expired = 'Quote expired. Request a fresh Combo quote.';

  test.each(['refused', 'answered as it stands'])('is told so when the signature is %s', async (answer) => {
    const { app, linked, sandbox, paths, getQuote, press, look, draft, review, cash, writes } =
      await startComboReview(kind);
    const before = cash();
    await getQuote();
    const holder = linked?.holder ?? app.person.id;
    // The quote is made to expire at the venue only, so the app still believes it can be signed
    // and sends the signature.
    needCombo(sandbox, holder, draft().pendingExecutionId ?? '').status = 'quote_expired';
    // In one case the venue answers with a conflict, in the other it simply returns the expired
    // execution. Both have to end in the same message, with nothing paid and the stake kept.
    if (answer === 'refused') {
      const body = { error: { code: 'CONFLICT', message: 'This quote has expired.' } };
      sandbox.faults.add({ kind: 'error', path: paths.signature, status: 409, body });
    }
    await press();
    await look();
    await waitFor(() => expect(draft()).toMatchObject({ pendingExecutionId: null, picks: [{}, {}] }));
    expect(review()).toMatchObject({ lastError: expired, stake: '10', canPlace: true });
    expect([cash(), writes()]).toEqual([before, [1, 1, 0]]);
  });

  test('is told so once it can be read, also with the review closed', async () => {
    const { clock, sandbox, paths, getQuote, press, look, closeReview, draft, toasts } =
      await startComboReview(kind);
    await getQuote();
    sandbox.faults.add({ kind: 'unreachable', path: paths.signature });
    const everyTime = { path: paths.read, times: Number.POSITIVE_INFINITY };
    const found = sandbox.faults.add({ kind: 'unreachable', ...everyTime });
    await press();
    // With the review closed, the session bridge is what still follows the execution. There is no
    // review left to show lastError, so the expiry is told once as an error toast.
    closeReview();
    await renderAppHook(ComboDraftSessionBridge);
    clock.skip(61_000);
    found();
    await look();
    await waitFor(() => expect(draft()).toMatchObject({ pendingExecutionId: null, picks: [{}, {}] }));
    expect(toasts.error.mock.calls).toEqual([[expired]]);
  });
});

test.each([
  ['until the picks are changed', 'CORRELATED', 'These picks depend on each other.', 'invalid'],
  ['beside "try again"', 'NO_OFFERS', 'Nobody offers this combo right now.', 'unknown'],
])('what no pick is to blame for is said once, %s', async (_, code, message, validationStatus) => {
  const { sandbox, paths, type, canPlace, press, draft, review } = await startComboReview();
  await type('10');
  await canPlace();
  // No condition ids means that no pick can carry the message, so it has to appear for the combo
  // as a whole.
  const issue = { code, message, conditionIds: [] };
  const body = { error: { code: 'COMBO_REFUSED', message, details: { issues: [issue] } } };
  sandbox.faults.add({ kind: 'error', path: paths.quote, status: 422, body });
  await press();
  expect(draft()).toMatchObject({ validationStatus, validationIssues: [issue] });
  const notices = getComboNotices(draft().validationIssues, draft().picks, review().lastError);
  // The message must show in one place only. CORRELATED makes the picks invalid and appears as a
  // notice with lastError null; NO_OFFERS leaves them unknown and appears as lastError, with no
  // notice beside it.
  expect([notices, review().lastError]).toEqual(
    validationStatus === 'invalid' ? [[message], null] : [[], message],
  );
});
