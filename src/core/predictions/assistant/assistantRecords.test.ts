import { hasRequiredServerEventFields } from './assistantProtocol';
import { validAssistantArtifact, validMarketArtifact, validOutcome } from './assistantRecords';
import { actionDraft, comboLeg, eventArtifact, marketArtifact } from './assistantRecords.fixture';

const citation = { id: 'c', kind: 'nuvra_live_data', title: 'Live odds', observedAt: '2026-01-01T00:00:00Z' };
const outcomes = (count: number) => Array.from({ length: count }, (_, index) => ({ label: `${index}` }));
const observedAt = '2026-01-01T00:00:00Z';
const comboPosition = (leg: object) => ({
  id: 'p',
  kind: 'combo_position',
  observedAt,
  comboPositionId: '1',
  comboConditionId: '2',
  title: 'Two picks',
  legs: [{ legPositionId: '1', conditionId: '2', outcome: 'Yes', marketTitle: 'Rain', ...leg }],
});
const comparison = (values: unknown) => ({
  id: 'c',
  kind: 'comparison',
  observedAt,
  title: 'Rain or snow',
  marketIds: ['1'],
  rows: [{ label: 'Price', values }],
});
const portfolio = (positions: unknown) => ({ id: 'p', kind: 'portfolio', observedAt, positions });

test.each<[string, boolean, unknown]>([
  ['a market', true, marketArtifact()],
  ['32 outcomes', true, marketArtifact({ outcomes: outcomes(32) })],
  ['33 outcomes', false, marketArtifact({ outcomes: outcomes(33) })],
  ['a fee status of null', false, { ...marketArtifact(), feeStatus: null }],
  ['a bid above 1', false, marketArtifact({ bestBid: 1.01 })],
  ['an endless volume', false, marketArtifact({ volume: Number.POSITIVE_INFINITY })],
  ['a number as text', false, { ...marketArtifact(), volume: '5' }],
  ['an unreadable time', false, marketArtifact({ observedAt: 'yesterday' })],
  ['a long title', false, marketArtifact({ title: 'a'.repeat(501) })],
  ['an unknown kind', false, { ...marketArtifact(), kind: 'advice' }],
  ['a list', false, [marketArtifact()]],
  ['an event', true, eventArtifact()],
  ['an odd market count, which its reader ignores', true, eventArtifact({ snapshotMarketCount: 2.5 })],
  ['an event with a broken market', false, eventArtifact({ markets: [marketArtifact({ title: '' })] })],
  ['an event without markets', false, { ...eventArtifact(), markets: undefined }],
  ['a draft', true, actionDraft({ comboLegs: [comboLeg()] })],
  [
    'a draft with a broken leg',
    false,
    actionDraft({ comboLegs: [comboLeg(), comboLeg({ conditionId: '' })] }),
  ],
  ['a draft without payload', false, { ...actionDraft({}), payload: null }],
  ['a Combo position', true, comboPosition({ outcomeIndex: null })],
  ['a Combo position with a broken leg', false, comboPosition({ marketTitle: undefined })],
  ['a comparison', true, comparison([0.5, null, 'high', true])],
  ['a comparison without values', false, comparison(undefined)],
  ['a portfolio', true, portfolio([{ id: '1', kind: 'position', title: 'Rain' }])],
  ['a portfolio with a broken position', false, portfolio([null])],
])('%s: %s', (_, isValid, artifact) => expect(validAssistantArtifact(artifact)).toBe(isValid));

test('a market and its outcomes can be checked alone', () => {
  expect(validMarketArtifact(marketArtifact())).toBe(true);
  expect(validMarketArtifact(eventArtifact())).toBe(false);
  expect([1, null, undefined, 1.1, -0.1].map((price) => validOutcome({ label: 'Yes', price }))).toEqual([
    true,
    true,
    true,
    false,
    false,
  ]);
  expect(validOutcome({ label: 'Yes', outcomeIndex: null })).toBe(false);
});

test.each<[boolean, { type: string; [field: string]: unknown }]>([
  [true, { type: 'session.ready' }],
  [true, { type: 'turn.completed', turnId: 5 }],
  [true, { type: 'response.delta', delta: '' }],
  [false, { type: 'response.delta' }],
  [true, { type: 'citation.added', citation }],
  [false, { type: 'citation.added', citation: { ...citation, kind: 'rumour' } }],
  [false, { type: 'artifact.upserted', artifact: {} }],
  [false, { type: 'turn.accepted', clientTurnId: '1' }],
  [false, { type: 'turn.failed', code: 'BUSY' }],
  [true, { type: 'session.error', code: 'BUSY', message: 'Try again' }],
  [false, { type: 'toString' }],
])('%s for the event %j', (isValid, event) => expect(hasRequiredServerEventFields(event)).toBe(isValid));
