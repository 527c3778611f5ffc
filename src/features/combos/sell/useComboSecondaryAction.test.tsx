/*
 * Checks which action a pick is offered beside the combo draft, and what a press then does. The
 * table feeds the pure model directly, while the press tests mount the hook on the real builder
 * store. That store outlives each render, which lets several hooks in one test work on the same
 * draft, and is why the null scope is activated before each test.
 */
import { act, renderHook } from '@testing-library/react';
import * as tracking from '@/core/analytics/track';
import { type ComboPickInput, createComboDraftPick, useComboBuilderStore } from '../draft/comboDraftStore';
import {
  type ComboSecondaryActionOptions,
  type ComboSecondaryInput,
  getComboSecondaryActionModel,
  useComboSecondaryAction,
} from './useComboSecondaryAction';

/**
 * Both sides of a market share `conditionId` but differ in `comboPositionId`: `input('a', 'NO')`
 * has "combo-a-NO". That makes it a replacement of the drafted YES pick.
 */
const input = (market: string, side: 'YES' | 'NO' = 'YES'): ComboPickInput => ({
  conditionId: market,
  normalOrderTokenId: `${market}-${side}`,
  comboPositionId: `combo-${market}-${side}`,
  side,
  catalogRevision: '7',
  display: { marketTitle: market, outcomeLabel: side },
  sourceSurface: 'detail',
});
const drafted = ['a', 'b', 'c'].map((market) => createComboDraftPick(input(market)));

// The first two rows also carry a pending execution, which shows that sign-in and setup go before
// it. "added" and "replace" win although the draft is full at three. The "added" row matches in
// spite of spaces and letter case, and a null maximum sets no limit.
test.each([
  ['sign-in', { isAuthenticated: false, pendingExecutionId: 'x' }],
  ['setup', { accountReady: false, pendingExecutionId: 'x' }],
  ['pending', { pendingExecutionId: 'x' }],
  ['added', { pick: { conditionId: ' A ', comboPositionId: 'COMBO-a-yes' } }],
  ['replace', { pick: input('a', 'NO') }],
  ['add', { maxLegCount: 4 }],
  ['add', { maxLegCount: null }],
  ['full', {}],
] satisfies [string, Partial<ComboSecondaryInput>][])('the action is "%s" for %j', (state, given) => {
  // Three picks of at most three, and a fourth from another market: with nothing overridden this
  // is "full".
  const usual = { pick: input('d'), picks: drafted, isAuthenticated: true, maxLegCount: 3 };
  expect(getComboSecondaryActionModel({ ...usual, pendingExecutionId: null, ...given }).state).toBe(state);
});

describe('a press', () => {
  const SCOPE = 'user:1:polymarket:0xa';
  const draft = () => useComboBuilderStore.getState();

  function open(given: Partial<ComboSecondaryActionOptions> = {}) {
    const callbacks = {
      onRequireSignIn: jest.fn(),
      onRequireSetup: jest.fn(),
      onViewTicket: jest.fn(),
      onAdded: jest.fn(),
    };
    const usual = { pick: input('a'), isAuthenticated: true, scope: SCOPE, ...callbacks };
    const { result } = renderHook(() => useComboSecondaryAction({ ...usual, ...given }));
    return {
      ...callbacks,
      // Read at each call, since a press renders the hook again and an earlier result would be
      // stale.
      action: () => result.current,
      // The promise is not awaited, so the checks right after a press rely on the work being done
      // synchronously.
      press: () => act(() => void result.current.onPress()),
    };
  }

  beforeEach(() => act(() => draft().actions.activateScope(null)));
  afterEach(() => jest.restoreAllMocks());

  test('adds the pick, then shows the ticket, and counts what it did', () => {
    const started = jest.spyOn(tracking, 'track');
    const steps = jest.spyOn(tracking, 'trackFlowStep');
    const { action, press, onAdded, onViewTicket } = open();
    press();
    expect(onAdded).toHaveBeenCalledWith(expect.objectContaining({ state: 'added' }));
    expect(action()).toMatchObject({ state: 'added', label: 'In Combo · View ticket' });
    press();
    expect(onViewTicket).toHaveBeenCalledTimes(1);
    open({ pick: input('b') }).press();
    open({ pick: input('b', 'NO') }).press();
    // Three of the four presses change the draft, yet the flow starts once, with its first pick.
    expect(started.mock.calls.filter(([event]) => event === 'flow_started')).toHaveLength(1);
    // The minimum is reached at two picks. Swapping YES for NO on market b keeps the count at 2,
    // and opening the ticket reports no minimum.
    expect(
      steps.mock.calls.map(([, step, facts]) => [step, facts?.pick_count, facts?.reached_minimum]),
    ).toEqual([
      ['pick_added', 1, false],
      ['ticket_opened_from_order', 1, undefined],
      ['pick_added', 2, true],
      ['pick_replaced', 2, true],
    ]);
  });

  test('of another account leaves nothing of the draft that was there', () => {
    open().press();
    // Another market on purpose: a pick left over from the first account would show up as "a"
    // beside "b".
    const other = open({ pick: input('b'), scope: 'user:2:polymarket:0xb' });
    expect(other.action().state).toBe('add');
    other.press();
    expect(draft().picks.map(({ conditionId }) => conditionId)).toEqual(['b']);
  });

  test('on an outcome that lacks an id adds nothing and breaks nothing', () => {
    const { press, onAdded } = open({ pick: { ...input('a'), catalogRevision: '' } });
    press();
    // The callback is checked along with the draft, so telling of a pick that was never stored
    // would fail as well.
    expect([draft().picks, onAdded.mock.calls]).toEqual([[], []]);
  });

  test('asks a guest to sign in, and others for an account', () => {
    // Both have no scope; only `isAuthenticated` tells the guest from the newcomer, and sign-in is
    // asked for first.
    const guest = open({ isAuthenticated: false, scope: null });
    const newcomer = open({ scope: null });
    guest.press();
    newcomer.press();
    expect(guest.onRequireSignIn).toHaveBeenCalledTimes(1);
    expect(newcomer.onRequireSetup).toHaveBeenCalledTimes(1);
  });
});
