/*
 * Checks how an answer leads to the next question: which context a short follow-up carries, which
 * options or suggestions are offered, and how drafted trades and combos are worded and validated.
 * Most cases are tables of input and expected result. The fixtures supply well-formed cards,
 * drafts and legs, and each test overrides just the fields it is about. The combo tests share one
 * pair of legs and a helper that wraps legs in a ready draft.
 */
import type { AssistantArtifact } from '@/core/predictions/assistant/assistantRecords';
import { actionDraft, comboLeg, marketArtifact } from '@/core/predictions/assistant/assistantRecords.fixture';
import type { AssistantMessage } from '../conversation/conversationState';
import {
  comboPickInputsFromAssistantDraft,
  contextsForAssistantComboDraft,
  getAskNuvraComboDraft,
  getAskNuvraComboSelections,
  getAssistantComboOutcomeDisplayLabel,
  getReadyAskNuvraComboDraft,
  parseComboComposerStake,
} from './comboDrafts';
import {
  assistantPositionOutcomeLabel,
  contextForAssistantArtifact,
  contextsForAssistantReferentialFollowUp,
  deriveAskNuvraFollowUps,
  describeAssistantTradeDraftIntent,
  extractChoiceList,
  isReferentialAssistantFollowUp,
} from './followUps';

/**
 * A comparison yields no context of its own, which makes it useful for testing the fallbacks.
 */
const COMPARISON: AssistantArtifact = {
  id: 'c',
  kind: 'comparison',
  observedAt: new Date().toISOString(),
  title: 'Two markets',
  marketIds: [],
  rows: [],
};
/**
 * The exact context expected from the market card that the fixture makes by default, so it must
 * change along with that fixture.
 */
const RAIN = {
  kind: 'market',
  platform: 'polymarket',
  unifiedMarketId: 'polymarket:1',
  label: 'Will it rain tomorrow?',
  slug: 'rain-tomorrow',
  conditionId: '0xc1',
} as const;

/**
 * Complete and from the assistant by default, since follow-ups are derived from no other kind of
 * message.
 */
const message = (changes: Partial<AssistantMessage>): AssistantMessage => ({
  id: 'm',
  role: 'assistant',
  text: '',
  createdAt: '',
  status: 'complete',
  private: false,
  artifacts: [],
  citations: [],
  ...changes,
});

describe('what a question is about', () => {
  // "How so" has no referring word and passes as a bare request. "white items" contains "it" twice
  // inside other words, which must not count.
  test.each([
    ['why?', true],
    ['Explain that.', true],
    ['buy it', true],
    ['How so', true],
    ['show me the best market', false],
    ['white items', false],
  ])('"%s" refers to the last answer: %s', (prompt, refers) => {
    expect(isReferentialAssistantFollowUp(prompt)).toBe(refers);
  });

  test('the cards of the last answer, or else what was asked about before it', () => {
    // The label "Asked" differs from the card's own, so a result shows whether it came from the
    // question or from the answer.
    const question = message({ role: 'user', turnContext: [{ ...RAIN, label: 'Asked' }] });
    const about = (answer: Partial<AssistantMessage>, prompt = 'why?') =>
      contextsForAssistantReferentialFollowUp(prompt, [question, message(answer)]);
    expect(about({ artifacts: [marketArtifact()] })).toEqual([RAIN]);
    // Nine cards give eight contexts, the most that go with one question.
    expect(about({ artifacts: Array.from({ length: 9 }, () => marketArtifact()) })).toHaveLength(8);
    // The only card gives no context, so the context of the earlier question is used in its place.
    expect(about({ artifacts: [COMPARISON] })).toMatchObject([{ label: 'Asked' }]);
    // A failed answer yields nothing at all: neither its cards nor the earlier question are used.
    expect(about({ artifacts: [marketArtifact()], status: 'failed' })).toEqual([]);
    expect(about({ artifacts: [marketArtifact()] }, 'show me sports')).toEqual([]);
  });

  test('a draft stands for its market, first outcome included', () => {
    // The two falsy values must fare differently: the empty slug is left out of the result, while
    // outcome index 0 stays in it.
    const payload = { ...RAIN, slug: '', eventTitle: 'Rain', outcomeIndex: 0, outcomeTokenId: '11' };
    expect(contextForAssistantArtifact(actionDraft(payload))).toEqual({
      kind: 'market',
      platform: 'polymarket',
      unifiedMarketId: 'polymarket:1',
      label: 'Rain',
      conditionId: '0xc1',
      outcomeTokenId: '11',
      outcomeIndex: 0,
    });
    // Without an event title there is no label, so the draft gives no context.
    expect(contextForAssistantArtifact(actionDraft({ ...payload, eventTitle: null }))).toBeNull();
  });
});

// The old list in the third row loses to the one nearest the question. Four options are too many,
// and the blank line between "1. Alpha" and "2. Beta" leaves one item in the last list, which is
// too few. Text after the closing question, or no question at all, also gives none.
test.each([
  ['1. Alpha\n2. Beta\n3. Gamma\n\nWhich one would you like?', ['Alpha', 'Beta', 'Gamma']],
  ['a) **Al_pha**\r\n   and more\r\nb) [Beta](https://x.y)\r\nChoose one:', ['Alpha and more', 'Beta']],
  ['- Old\n- List\n\n- New\n- Items\nHow would you like to proceed?  ', ['New', 'Items']],
  ['1. A1\n2. A2\n3. A3\n4. A4\nWhich do you want?', []],
  ['1. Alpha\n\n2. Beta\n\nChoose an option.', []],
  ['1. Alpha\n2. Beta\nChoose one. Or ask again.', []],
  ['1. Alpha\n2. Beta', []],
])('the choices at the end of %j', (answer, choices) => {
  expect(extractChoiceList(answer)).toEqual(choices);
});

test('an answer leads on: by its own choices, or else by questions about its cards', () => {
  // Two cards of the same kind and a comparison, so that picking the first of a kind can be told
  // from using all the cards.
  const artifacts = [marketArtifact(), marketArtifact({ id: 'market-2' }), COMPARISON];
  const choices = deriveAskNuvraFollowUps(message({ text: '- A\n- B\nChoose one', artifacts }));
  // Choices carry the context of both markets; the comparison adds nothing to it.
  expect(choices).toMatchObject([
    { label: 'A', presentation: 'choice', context: [RAIN, RAIN] },
    { label: 'B' },
  ]);
  const steps = deriveAskNuvraFollowUps(message({ text: 'It may rain.', artifacts }));
  // The market kind gives two suggestions and the comparison one, which just reaches the limit of
  // three. The second market card adds none, or ids would repeat.
  expect(steps.map(({ presentation }) => presentation)).toEqual(['suggestion', 'suggestion', 'suggestion']);
  expect(new Set(steps.map(({ id }) => id)).size).toBe(3);
  // A market suggestion is about the first market alone, not both.
  expect(steps[0]?.context).toEqual([RAIN]);
  expect(deriveAskNuvraFollowUps(message({ artifacts, status: 'sending' }))).toEqual([]);
});

test.each([
  [{ amount: '5', sizeUnit: 'VALUE', orderStrategy: 'MARKET' }, ' for $5, using Buy now'],
  [
    { amount: '5', sizeUnit: 'SHARES', orderStrategy: 'LIMIT', limitPrice: 0.285 },
    ' for 5 shares, using Set a price at 28.5¢',
  ],
  [{ orderStrategy: 'LIMIT' }, ' using Set a price (limit price still unspecified)'],
  [
    { amount: '5' },
    ' for 5 (Value or Shares still unspecified), with execution type still unspecified (Buy now or Set a price)',
  ],
] as const)('the intent of %j', (payload, words) => {
  expect(describeAssistantTradeDraftIntent(payload)).toBe(words);
});

test('an outcome that is not named is unknown', () => {
  expect([' Yes ', '  ', 7].map(assistantPositionOutcomeLabel)).toEqual(['Yes', 'Unknown', 'Unknown']);
});

describe('a drafted Combo', () => {
  // Both legs keep the fixture's market title and differ in their ids, because distinctness is
  // judged by condition id.
  const legs = [
    comboLeg(),
    comboLeg({ conditionId: '0xC2', unifiedMarketId: 'polymarket:2', outcomeLabel: 'Over 2.5' }),
  ];
  const combo = (comboLegs: typeof legs, payload = {}) =>
    actionDraft({ readiness: 'ready', comboLegs, ...payload }, { action: 'review_combo' });

  test('opens only with two picks or more, each of another market, all well formed', () => {
    expect(getReadyAskNuvraComboDraft(combo(legs))).not.toBeNull();
    expect(getReadyAskNuvraComboDraft(combo(legs, { readiness: 'needs_input' }))).toBeNull();
    const [first] = legs;
    // The check on first is for the type checker, to which an array element may be undefined.
    const single = combo(first ? [first] : []);
    // One leg makes a draft that can be read but not yet opened.
    expect([getAskNuvraComboDraft(single), getReadyAskNuvraComboDraft(single)]).toEqual([single, null]);
    // Each of these breaks a single rule beside a good leg: the same market in other letters and
    // spacing, an outcome index beyond 1, a price above 1, and a blank revision.
    for (const other of [
      comboLeg({ conditionId: ' 0XC1 ' }),
      comboLeg({ conditionId: '0xc2', outcomeIndex: 2 }),
      comboLeg({ conditionId: '0xc2', indicativePrice: 1.2 }),
      comboLeg({ conditionId: '0xc2', catalogRevision: ' ' }),
    ]) {
      expect(getAskNuvraComboDraft(combo([comboLeg(), other]))).toBeNull();
    }
  });

  test('names its picks, for the builder and for questions', () => {
    const draft = getAskNuvraComboDraft(combo(legs));
    // A null draft would be passed on by && and fail the match, so this also asserts that the
    // draft was accepted.
    expect(draft && comboPickInputsFromAssistantDraft(draft)).toMatchObject([
      { side: 'YES', comboPositionId: '21', display: { outcomeLabel: 'Will it rain tomorrow? — Yes' } },
      { conditionId: '0xC2', sourceSurface: 'ask_nuvra', display: { outcomeLabel: 'Over 2.5' } },
    ]);
    // The title is appended to the second label only, as the first already contains it.
    expect(contextsForAssistantComboDraft(combo(legs))).toMatchObject([
      { label: 'Will it rain tomorrow? — Yes', outcomeTokenId: '11', outcomeIndex: 0 },
      { label: 'Over 2.5 — Will it rain tomorrow?' },
    ]);
    // The legs are still there, yet an empty list of selections must not fall back to them.
    const none = combo(legs, { comboSelections: [] });
    expect([getAskNuvraComboSelections(none), contextsForAssistantComboDraft(none)]).toEqual([[], []]);
  });

  // In the first row the side contradicts the label, and the side wins. Blank labels count as
  // absent, and titles are trimmed.
  test.each([
    [{ outcomeLabel: 'yes', marketTitle: 'Lakers win', comboSide: 'NO' }, 'Lakers win — No'],
    [{ outcomeLabel: 'no', marketTitle: 'Lakers win' }, 'Lakers win — No'],
    [{ outcomeLabel: ' ', marketTitle: ' Lakers win ' }, 'Lakers win'],
    [{ comboSide: 'NO' }, 'No'],
    [{}, 'Selected outcome'],
  ] as const)('%j reads "%s"', (outcome, label) => {
    expect(getAssistantComboOutcomeDisplayLabel(outcome)).toBe(label);
  });

  // "12,5 US$" takes the comma as a decimal point, whereas "$1,000" is refused and not read as 1.
  // Zero is no stake, and words after the amount are accepted only where a form allows them.
  test.each([
    ['5', '5'],
    ['.5', '0.5'],
    ['$ 12.50', '12.50'],
    ['12,5 US$', '12.5'],
    ['007.50', '7.50'],
    ['Bet  $10', '10'],
    ['use 5 USDC here', '5'],
    ['set the stake to $10', '10'],
    ['make the amount to 5 dollars', '5'],
    ['make it 25', '25'],
    ['bet 0', null],
    ['$1,000', null],
    ['10 usd stake', null],
    ['what does $5 win?', null],
    ['', null],
  ])('the stake in "%s" is %s', (text, stake) => {
    expect(parseComboComposerStake(text)).toBe(stake);
  });
});
