/*
 * Runs the draft store's actions against the real store and checks what they return and what they
 * leave in the state. The tests share that one store, so it is emptied and given a scope before
 * each of them. Times are passed in as offsets from a fixed start wherever expiry or a timestamp
 * is checked. Picks are built from a short market letter, and a check's answer from a valid
 * default that a test changes in part.
 */
import {
  COMBO_DRAFT_TTL_MS,
  type ComboPickInput,
  getComboDraftScope,
  useComboBuilderStore,
} from './comboDraftStore';

const SCOPE = 'user:7:polymarket:0xada';
const START = 1_800_000_000_000;

const pickOf = (
  market: string,
  side: 'YES' | 'NO' = 'YES',
  changes: Partial<ComboPickInput> = {},
): ComboPickInput => ({
  conditionId: `0x${market}`,
  normalOrderTokenId: `token-${market}-${side}`,
  comboPositionId: `Leg-${market}-${side}`,
  side,
  catalogRevision: 'r1',
  display: { marketTitle: `Will ${market} win?`, outcomeLabel: side },
  sourceSurface: 'predict',
  ...changes,
});
const draft = () => useComboBuilderStore.getState();
const { actions } = draft();
const markets = () => draft().picks.map(({ conditionId, side }) => `${conditionId} ${side}`);
const validation = (changes: object = {}) => ({
  legs: [],
  issues: [],
  revision: 'r2',
  catalogStatus: 'fresh',
  status: 'valid',
  maxLegCount: 3,
  ...changes,
});

beforeEach(() => {
  // Activating the scope that is already set only drops an expired draft, so without this reset
  // the picks of the previous test would stay.
  actions.clearForLogout();
  actions.activateScope(SCOPE, START);
});

test('a scope names a person and their wallet, whatever its case', () => {
  expect(getComboDraftScope(42, ' 0xABC ')).toBe('user:42:polymarket:0xabc');
  expect([getComboDraftScope('', '0xabc'), getComboDraftScope(42, null)]).toEqual([null, null]);
});

test('a draft holds one side of each market, at the place of its first pick', () => {
  expect(actions.addPick(pickOf('a'), START)).toMatchObject({
    state: 'added',
    pick: { availability: 'eligible' },
  });
  actions.addPick(pickOf('b'), START + 1);
  // The same pick with other case and spaces. It counts as held already, and the draft is not
  // written, so updatedAt stays at the second pick's time.
  const again = pickOf('a', 'YES', { conditionId: ' 0XA ', comboPositionId: 'LEG-A-YES' });
  expect(actions.addPick(again, START + 2).state).toBe('already-added');
  expect(draft().updatedAt).toBe(START + 1);
  // With a limit of 2 and two picks held, the other side of market a still fits, because the
  // number of picks does not grow. A third market would make 3 and is refused.
  actions.applyValidation(validation({ maxLegCount: 2 }), START + 3);
  expect(actions.addPick(pickOf('a', 'NO'), START + 4)).toMatchObject({
    state: 'replaced',
    pick: { addedAt: START, updatedAt: START + 4 },
    replaced: { side: 'YES' },
  });
  expect(actions.addPick(pickOf('c'), START + 5)).toEqual({ state: 'full', maxLegCount: 2 });
  expect(markets()).toEqual(['0xa NO', '0xb YES']);
});

test('several picks are taken together or not at all', () => {
  actions.addPick(pickOf('a'), START);
  actions.applyValidation(validation(), START);
  const { picks } = draft();
  // An empty list, two sides of one market, and a blank revision beside a good pick: each spoils
  // the whole call.
  for (const inputs of [
    [],
    [pickOf('b'), pickOf('b', 'NO')],
    [pickOf('b'), pickOf('c', 'YES', { catalogRevision: ' ' })],
  ]) {
    expect(actions.addPicks(inputs)).toEqual({ state: 'invalid' });
    expect(actions.replacePicks(inputs)).toEqual({ state: 'invalid' });
  }
  const many = ['a', 'b', 'c', 'd'].map((market) => pickOf(market));
  expect(actions.addPicks(many)).toEqual({ state: 'full', maxLegCount: 3 });
  // The very same array, not merely an equal one: the refused calls have written nothing.
  expect(draft().picks).toBe(picks);

  const counts = { state: 'applied', addedCount: 1, replacedCount: 1 };
  expect(actions.addPicks([pickOf('b'), pickOf('a', 'NO')], START + 1)).toMatchObject(counts);
  expect(markets()).toEqual(['0xa NO', '0xb YES']);
  // The draft held a NO and b YES. Market b changes its side and c is new, which gives one of
  // each; a is dropped and appears in neither count. The day starts anew at START + 2.
  expect(actions.replacePicks([pickOf('b', 'NO'), pickOf('c')], START + 2)).toMatchObject(counts);
  expect([markets(), draft().expiresAt]).toEqual([['0xb NO', '0xc YES'], START + 2 + COMBO_DRAFT_TTL_MS]);
});

test('a pick that lacks an id is an error of whoever adds it', () => {
  // Adding a single pick lets the error through, whereas the calls that take a list turn it into
  // "invalid".
  const broken = pickOf('a', 'YES', { normalOrderTokenId: undefined as unknown as string });
  expect(() => actions.addPick(broken)).toThrow('A Combo pick is missing an eligibility identifier.');
});

test('a draft lives a day from its first pick, and longer while an execution is pending', () => {
  actions.addPick(pickOf('a'), START);
  // One millisecond before the end the draft still takes a pick, but its day goes on counting from
  // the first one. It therefore ends at START + COMBO_DRAFT_TTL_MS, and that very moment already
  // counts as expired.
  actions.addPick(pickOf('b'), START + COMBO_DRAFT_TTL_MS - 1);
  actions.setPendingExecutionId('e1', 'linked', '10');
  // The scope is unchanged, so this only looks for expiry, and the pending execution holds that
  // off.
  actions.activateScope(SCOPE, START + COMBO_DRAFT_TTL_MS);
  expect(markets()).toHaveLength(2);
  actions.setPendingExecutionId(null, 'linked', '10');
  expect(draft()).toMatchObject({
    pendingLinkedAccountId: null,
    pendingStake: null,
    navigationLockActive: false,
  });
  actions.reconcile(START + COMBO_DRAFT_TTL_MS);
  expect(draft()).toMatchObject({ picks: [], scope: SCOPE, expiresAt: null });
});

test('a pending execution freezes the draft for everybody but a confirmation and another account', () => {
  actions.addPicks([pickOf('a'), pickOf('b')], START);
  actions.setPendingExecutionId('e1');
  const pending = { state: 'pending', executionId: 'e1' };
  // The pending execution is looked at before the input, so even empty lists answer "pending" and
  // not "invalid".
  expect([actions.addPick(pickOf('c')), actions.addPicks([]), actions.replacePicks([])]).toEqual([
    pending,
    pending,
    pending,
  ]);
  actions.removePick('leg-a-yes');
  actions.clearDraft();
  expect(markets()).toHaveLength(2);
  actions.clearDraft(true);
  expect(draft()).toMatchObject({ picks: [], pendingExecutionId: null, scope: SCOPE });

  actions.addPick(pickOf('a'));
  actions.setPendingExecutionId('e2');
  // Another scope resets the draft without asking about the pending execution, unlike the unforced
  // clear above.
  actions.activateScope('user:8:polymarket:0xben');
  expect(draft()).toMatchObject({ picks: [], pendingExecutionId: null, navigationLockActive: false });
  actions.activateScope(null);
  expect(actions.addPick(pickOf('a'))).toEqual({ state: 'scope-required' });
});

test('removing the last pick empties the draft; another one only asks for a new check', () => {
  actions.addPicks([pickOf('a'), pickOf('b')], START);
  actions.applyValidation(validation(), START);
  // Removing one pick keeps the limit of 3 and the original expiry. Removing the last one below
  // puts the empty draft in place, which forgets the limit as well but not the scope.
  actions.removePick(' LEG-A-YES ', START + 1);
  expect(draft()).toMatchObject({
    validationStatus: 'idle',
    maxLegCount: 3,
    expiresAt: START + COMBO_DRAFT_TTL_MS,
  });
  actions.removePick('leg-b-yes');
  expect(draft()).toMatchObject({ picks: [], maxLegCount: null, scope: SCOPE });
});

test('a check says of each pick whether it can be combined, and why not', () => {
  actions.addPicks(['a', 'b', 'c', 'd'].map((market) => pickOf(market)));
  const leg = (market: string, state: string) => ({
    conditionId: `0X${market}`,
    positionId: `LEG-${market}-YES`,
    state,
  });
  // Only c has a message of its own, matched by market whatever the case. Market b falls back to
  // the general text for a removed pick, and d, which the answer leaves out, becomes unknown.
  const issue = { code: 'LEG', conditionIds: ['0xC'], message: 'The game is over.' };
  actions.applyValidation(
    validation({ legs: [leg('a', 'eligible'), leg('b', 'removed'), leg('c', 'removed')], issues: [issue] }),
  );
  expect(
    draft().picks.map(({ availability, availabilityMessage }) => [availability, availabilityMessage]),
  ).toEqual([
    ['eligible', null],
    ['removed', 'This pick is no longer available for Combos.'],
    ['removed', 'The game is over.'],
    ['unknown', 'Combo eligibility could not be confirmed.'],
  ]);
});

// The code decides about the draft and the resolution about the pick. The first code contains
// MAX_LEG in mixed case, so the draft is invalid while the pick is merely unknown. PRICE_MOVED
// matches nothing, yet with a resolution it makes the draft invalid and the pick removed. The
// second pick is not named and stays eligible.
test.each([
  [{ code: 'too_MAX_LEGs' }, 'invalid', 'unknown'],
  [{ code: 'PRICE_MOVED' }, 'unknown', 'unknown'],
  [{ code: 'PRICE_MOVED', resolution: 'replace' as const }, 'invalid', 'removed'],
])('the refusal %j makes the draft "%s" and its pick "%s"', (facts, status, availability) => {
  actions.addPicks([pickOf('a'), pickOf('b')]);
  actions.applyExecutionIssues([{ conditionIds: ['0xA'], message: 'Why', ...facts }]);
  expect(draft()).toMatchObject({
    validationStatus: status,
    picks: [{ availability, availabilityMessage: 'Why' }, { availability: 'eligible' }],
  });
});
