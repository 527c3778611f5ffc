/*
 * Runs ComboDraftSessionBridge and the validation of picks against a sandbox, with
 * startComboReview as the common start. The first tests let an execution end while the review is
 * closed, still running or on the current path, and check who handles the result. The others count
 * requests to the legs endpoint and read the draft's status, to show when a check runs, is shared,
 * or has its answer dropped.
 */
import { steerMoney } from '@sandbox/world/money/steering.ts';
import { removeComboLeg } from '@sandbox/world/venue/comboLegs.ts';
import { renderAppHook } from '@test/renderAppHook';
import { act, waitFor } from '@testing-library/react';
import { usePathname } from 'expo-router';
import * as tracking from '@/core/analytics/track';
import * as appState from '@/platform/appState';
import { comboPicks, startComboReview } from '../execution/combo.fixture';
import { ComboDraftSessionBridge } from './ComboDraftSessionBridge';
import { validateActiveComboDraft } from './validateActiveComboDraft';

jest.mock('expo-router', () => ({ usePathname: jest.fn(), router: {} }));

const LEGS = /combos\/legs\/validate$/;

// One test moves to the review's path, so each starts again from another screen.
beforeEach(() => void jest.mocked(usePathname).mockReturnValue('/prediction'));
afterEach(() => jest.restoreAllMocks());

describe.each(['managed', 'linked'] as const)('a combo of the %s account', (kind) => {
  test('finishes with the review closed', async () => {
    const { getQuote, press, closeReview, look, draft, toasts, cash, sandbox } = await startComboReview(kind);
    const before = cash();
    await getQuote();
    // Holds the execution at 'matched', so that it is still pending when the review closes and the
    // bridge takes over.
    steerMoney(sandbox, { stuckIn: 'matched' });
    await press();
    closeReview();
    // Set only after the press, so it records just the events from here on.
    const track = jest.spyOn(tracking, 'track');
    await renderAppHook(ComboDraftSessionBridge);
    await look();
    expect(draft().pendingExecutionId).not.toBeNull();
    steerMoney(sandbox, { stuckIn: null });
    await look();
    await waitFor(() => expect(toasts.success.mock.calls).toEqual([['Combo confirmed']]));
    expect(draft()).toMatchObject({ picks: [], pendingExecutionId: null });
    expect(before - cash()).toBe(10_000_000n);
    const facts = { flow: 'prediction_combo', feature: 'predict', pick_count: 2, outcome: 'confirmed' };
    expect(track.mock.calls.filter(([event]) => event === 'flow_completed')).toEqual([
      ['flow_completed', expect.objectContaining({ ...facts, recovered_outside_review: true })],
    ]);
  });
});

test('a review that runs elsewhere and the bridge greet one confirmation once', async () => {
  const { getQuote, press, look, onConfirmed, review, toasts } = await startComboReview();
  // The review has not been closed, so two watchers can see this confirmation.
  await renderAppHook(ComboDraftSessionBridge);
  await getQuote();
  await press();
  await look();
  await waitFor(() => expect(onConfirmed).toHaveBeenCalledTimes(1));
  expect(toasts.success).toHaveBeenCalledTimes(1);
  expect(review().stake).toBe('');
});

test('the end of a combo is the review’s while that is open, and the bridge’s afterwards', async () => {
  const { clock, getQuote, closeReview, look, draft } = await startComboReview();
  await getQuote();
  closeReview();
  jest.mocked(usePathname).mockReturnValue('/input-action/combo-review');
  const bridge = await renderAppHook(ComboDraftSessionBridge);
  clock.skip(61_000);
  await look();
  // The review's path holds the bridge back: the execution stays pending until the path changes
  // and the bridge renders again.
  expect(draft().pendingExecutionId).not.toBeNull();
  jest.mocked(usePathname).mockReturnValue('/prediction');
  bridge.rerender();
  // Both picks outlive an execution that ended without a press, whereas a confirmation empties the
  // draft.
  await waitFor(() => expect(draft()).toMatchObject({ pendingExecutionId: null, picks: [{}, {}] }));
});

describe('the picks are checked', () => {
  test('once for each selection, also when only a side has changed', async () => {
    const { draft, sentTo, sandbox, canPlace, type } = await startComboReview();
    await type('5');
    await canPlace();
    const before = sentTo(LEGS).length;
    const [other] = comboPicks(sandbox, 1, 1);
    if (!other) throw new Error('No picks');
    // The leg is withdrawn before it is picked, so the new check must find it removed.
    removeComboLeg(sandbox, other.conditionId);
    act(() => void draft().actions.addPick(other));
    await waitFor(() => expect(draft().validationStatus).toBe('invalid'));
    expect(draft().picks[0]).toMatchObject({ side: 'NO', availability: 'removed' });
    expect(sentTo(LEGS)).toHaveLength(before + 1);
  });

  test('again when the same ones are set anew', async () => {
    const { draft, sandbox } = await startComboReview();
    await waitFor(() => expect(draft().validationStatus).toBe('valid'));
    // The selection key is unchanged, so the lifecycle hook asks again only if the status is back
    // at 'idle'.
    act(() => void draft().actions.replacePicks(comboPicks(sandbox)));
    await waitFor(() => expect(draft().validationStatus).toBe('valid'));
  });

  test('when the app comes back', async () => {
    const listeners = new Set<(state: appState.AppStateName) => void>();
    jest.spyOn(appState, 'subscribeToAppState').mockImplementation((listener) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    });
    const { draft, sentTo } = await startComboReview();
    await waitFor(() => expect(draft().validationStatus).toBe('valid'));
    const before = sentTo(LEGS).length;
    await act(async () => {
      // On return the check ignores the remembered key, so unchanged picks are asked about again.
      for (const listener of listeners) listener('active');
    });
    await waitFor(() => expect(sentTo(LEGS).length).toBeGreaterThan(before));
  });

  test('with one request at a time, whose answer is dropped when the picks have changed', async () => {
    const { draft, sandbox } = await startComboReview();
    await waitFor(() => expect(draft().validationStatus).toBe('valid'));
    const { scope, actions, picks } = draft();
    sandbox.faults.add({ kind: 'error', path: LEGS, status: 400 });
    await act(async () => {
      const first = validateActiveComboDraft(scope);
      expect(first).toBeDefined();
      // Same scope and picks give the same key in the map of running checks, hence the very same
      // promise.
      expect(validateActiveComboDraft()).toBe(first);
      expect(validateActiveComboDraft('user:8:polymarket:0xben')).toBeUndefined();
      // Changes the key while the first request is open, so its failure must not mark the new
      // selection 'unknown'.
      actions.removePick(picks[0]?.comboPositionId ?? '');
      await first;
    });
    await waitFor(() => expect(draft().validationStatus).toBe('valid'));

    // This time the picks stay the same, so the failure is written to the draft.
    sandbox.faults.add({ kind: 'error', path: LEGS, status: 400 });
    await act(async () => validateActiveComboDraft());
    expect(draft()).toMatchObject({
      validationStatus: 'unknown',
      catalogStatus: 'unavailable',
      picks: [{ availabilityMessage: 'Combo eligibility could not be checked. Try again.' }],
    });
    act(() => actions.setPendingExecutionId('e1'));
    // A pending execution rules out a check even though a pick is left.
    expect(validateActiveComboDraft()).toBeUndefined();
  });
});
