/*
 * Checks the pure helpers that judge a stake, decide whether a press may place a combo, and dig
 * codes, issues and readable text out of errors of many shapes. Each test passes plain values and
 * compares the answer, so there is no shared state and no order to keep.
 */
import {
  type ComboReviewState,
  canSubmitComboReview,
  getComboDisplayError,
  getComboValidationIssues,
  isComboPlatformCredsMissing,
  validateComboStake,
} from './comboErrors';

// Numbers and text are both accepted. Whatever is not a positive number gets the same reason as an
// empty field, and exactly 1 already meets the minimum.
test.each([
  ['', 'Enter a stake.'],
  [0, 'Enter a stake.'],
  ['-5', 'Enter a stake.'],
  ['ten', 'Enter a stake.'],
  ['0.99', 'Minimum Combo stake is $1.'],
  ['1', null],
  [1_000_000, null],
])('the stake %j: %s', (stake, reason) => {
  expect(validateComboStake(stake)).toEqual({ valid: reason === null, reason });
});

test('a press places with a checked draft, or with a quote to sign; never past a pending execution', () => {
  // A state in which a press may place; each case below changes only the flags that it is about.
  const ready: ComboReviewState = {
    isOpen: true,
    accountReady: true,
    draftValid: true,
    stakeValid: true,
    executionLocked: false,
    executionBusy: false,
    hasPersistedExecution: false,
    actionableQuoteSafe: false,
    phaseIdle: true,
  };
  const can = (changes: Partial<ComboReviewState>) => canSubmitComboReview({ ...ready, ...changes });
  expect(can({})).toBe(true);
  expect(can({ draftValid: false })).toBe(false);
  expect(can({ hasPersistedExecution: true })).toBe(false);
  // A quote that can be acted on lifts the block of the pending execution, and the draft need not
  // be valid any more.
  expect(can({ hasPersistedExecution: true, actionableQuoteSafe: true, draftValid: false })).toBe(true);
  for (const flag of ['isOpen', 'accountReady', 'stakeValid', 'phaseIdle'] as const)
    expect(can({ [flag]: false })).toBe(false);
  for (const flag of ['executionLocked', 'executionBusy'] as const) expect(can({ [flag]: true })).toBe(false);
});

/**
 * Wraps the object in that many layers of data: a depth of 0 gives the object itself, and 1 gives
 * it under a single data key.
 */
const nested = (depth: number, inner: object): object =>
  depth === 0 ? inner : { data: nested(depth - 1, inner) };
const issue = { code: 'LEG_REMOVED', conditionIds: ['0xa'], message: 'This pick is gone.' };

test('codes are found however deep a client has put them, the outermost first', () => {
  const disabled = { code: 'COMBOS_DISABLED' };
  const text = 'Combos are temporarily unavailable.';
  expect(getComboDisplayError({ response: { data: { error: disabled } } }, 'x')).toBe(text);
  // Four layers are still searched and the fifth is not, so the second call gets its fallback.
  expect([
    getComboDisplayError(nested(4, disabled), 'x'),
    getComboDisplayError(nested(5, disabled), 'x'),
  ]).toEqual([text, 'x']);
  // The outer code wins, so the one in the cause goes unnoticed. A wrapper without a code of its
  // own, as below, is looked through.
  expect(isComboPlatformCredsMissing({ code: 'FAILED', cause: { code: 'PLATFORM_CREDS_MISSING' } })).toBe(
    false,
  );
  expect(isComboPlatformCredsMissing({ error: { code: 'PLATFORM_CREDS_MISSING' } })).toBe(true);
});

test('issues are read once each, and without what does not fit', () => {
  // Once the id is trimmed, the number and the blank are dropped and the unfamiliar resolution is
  // left out, this equals the plain issue next to it, so the two are read as one.
  const messy = { ...issue, conditionIds: [' 0xa ', 7, ''], resolution: 'ignore' };
  const error: Record<string, unknown> = { details: [messy, issue, { code: 'NO_MESSAGE' }, 'text'] };
  // An error that contains itself must not keep the search going forever.
  error.cause = error;
  // The same code and message with a resolution is a separate issue, and ids that are not a list
  // become an empty one.
  error.body = { issues: [{ ...issue, conditionIds: 'all', resolution: 'remove' }] };
  expect(getComboValidationIssues(error)).toEqual([
    issue,
    { ...issue, conditionIds: [], resolution: 'remove' },
  ]);
});

// Each row holds what is shown, the error and the expected text. A message is passed on only when
// it is meant for people; a failed upstream service or a lost connection yields the caller's
// fallback.
test.each<[string, unknown, string]>([
  ['an issue, also under a code of ours', { code: 'UPSTREAM_ERROR', issues: [issue] }, 'This pick is gone.'],
  [
    'nothing of what a service behind the backend said',
    { code: 'UPSTREAM_ERROR', message: 'rfq 502' },
    'Fallback',
  ],
  ['nothing of what the platform says of a lost answer', new TypeError('Failed to fetch'), 'Fallback'],
  [
    'a plain message',
    new Error('Set up Polymarket trading before placing Combos.'),
    'Set up Polymarket trading before placing Combos.',
  ],
  [
    'words, not codes',
    { error: { code: 'INSUFFICIENT_BALANCE', message: 'Too little cash.' } },
    'Too little cash.',
  ],
  ['the fallback for nothing', undefined, 'Fallback'],
])('the person reads %s', (_, error, text) => {
  expect(getComboDisplayError(error, 'Fallback')).toBe(text);
});
