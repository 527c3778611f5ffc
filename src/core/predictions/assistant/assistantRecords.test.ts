/*
 * Checks what the artifact and event schemas accept, refuse and repair. Small builders make raw
 * records whose damaged part is passed in as an untyped value, since the typed fixtures would not
 * let some of it through. One table asks only whether an artifact passes. The test after it parses
 * and compares the output, because a repaired record also counts as valid. The last table joins
 * different event bodies to one shared envelope.
 */
import * as v from 'valibot';
import { AssistantServerEvent } from './assistantProtocol';
import { AssistantArtifactSchema } from './assistantRecords';
import { actionDraft, comboLeg, eventArtifact, marketArtifact } from './assistantRecords.fixture';

const citation = { id: 'c', kind: 'nuvra_live_data', title: 'Live odds', observedAt: '2026-01-01T00:00:00Z' };
/**
 * A label is the one field an outcome must have, so these are the smallest valid outcomes: a count
 * of 2 gives the labels "0" and "1".
 */
const outcomes = (count: number) => Array.from({ length: count }, (_, index) => ({ label: `${index}` }));
const observedAt = '2026-01-01T00:00:00Z';
/**
 * The leg's changes come last and can override the sound defaults.
 */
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

// A field that identifies something makes the whole artifact fail, while one that only describes
// does not. An outcome index of 0.5 is refused because it must be a whole number, yet a market
// count of 2.5 passes. Lists differ too: one broken leg refuses the whole draft, as an order must
// not go on with fewer legs than were drafted.
test.each<[string, boolean, unknown]>([
  ['a market', true, marketArtifact()],
  ['32 outcomes', true, marketArtifact({ outcomes: outcomes(32) })],
  ['33 outcomes', false, marketArtifact({ outcomes: outcomes(33) })],
  ['an unreadable time', false, marketArtifact({ observedAt: 'yesterday' })],
  ['a long title', false, marketArtifact({ title: 'a'.repeat(501) })],
  ['an unknown kind', false, { ...marketArtifact(), kind: 'advice' }],
  ['a list', false, [marketArtifact()]],
  ['an event', true, eventArtifact()],
  ['an odd market count, which its reader ignores', true, eventArtifact({ snapshotMarketCount: 2.5 })],
  ['an outcome that names none', false, marketArtifact({ outcomes: [{ label: 'Yes', outcomeIndex: 0.5 }] })],
  ['an event without markets', false, { ...eventArtifact(), markets: undefined }],
  ['a draft', true, actionDraft({ comboLegs: [comboLeg()] })],
  [
    'a draft with a broken leg',
    false,
    actionDraft({ comboLegs: [comboLeg(), comboLeg({ conditionId: '' })] }),
  ],
  ['a draft without payload', false, { ...actionDraft({}), payload: null }],
  ['a Combo position', true, comboPosition({ outcomeIndex: null })],
  ['a comparison', true, comparison([0.5, null, 'high', true])],
  ['a portfolio', true, portfolio([{ id: '1', kind: 'position', title: 'Rain' }])],
])('%s: %s', (_, isValid, artifact) => expect(v.is(AssistantArtifactSchema, artifact)).toBe(isValid));

test('what only describes is unknown when it can’t be read, and a list goes on without what it can’t hold', () => {
  const read = (artifact: object) => v.parse(AssistantArtifactSchema, artifact);
  // None of these can be read: 1.01 is above the highest price of 1, for instance, and "free" is
  // not the one fee status the schema knows.
  const odd = {
    bestBid: 1.01,
    volume: Number.POSITIVE_INFINITY,
    liquidity: 'plenty',
    imageUrl: 7,
    feeStatus: 'free',
  };
  const sound = marketArtifact();
  // The unreadable fields come out as undefined, which toEqual treats like missing ones, so the
  // card equals the one without them.
  expect(read({ ...sound, ...odd })).toEqual(sound);
  expect(read({ ...sound, volume: '5.0' })).toMatchObject({ volume: 5 });
  expect(read({ ...comboPosition({}), legs: undefined })).toMatchObject({ title: 'Two picks', legs: [] });
  expect(read(comparison(undefined))).toMatchObject({ rows: [] });
  // The market with the empty title is dropped and its neighbour stays. The event itself remains
  // valid.
  expect(read(eventArtifact({ markets: [marketArtifact({ title: '' }), sound] }))).toMatchObject({
    markets: [{ title: sound.title }],
  });
  expect(read(portfolio([null, { id: '1', kind: 'position', title: 'Rain' }]))).toMatchObject({
    positions: [{ id: '1' }],
  });
});

const envelope = {
  protocolVersion: 1,
  conversationId: 'c',
  eventId: 'e',
  createdAt: observedAt,
  sequence: 1,
};

// An empty delta is still a text, but a missing one is refused. "toString" is a name that plain
// objects inherit, so looking the type up in one must not mistake it for a known event.
test.each<[boolean, { type: string; [field: string]: unknown }]>([
  [true, { type: 'session.ready' }],
  [true, { type: 'turn.completed', turnId: 5 }],
  [true, { type: 'response.delta', delta: '' }],
  [false, { type: 'response.delta' }],
  [true, { type: 'citation.added', citation }],
  [false, { type: 'citation.added', citation: { ...citation, kind: 'rumour' } }],
  [false, { type: 'artifact.upserted', artifact: {} }],
  [false, { type: 'turn.accepted', clientTurnId: '1' }],
  [true, { type: 'turn.failed', code: null }],
  [true, { type: 'session.error', code: 'BUSY', message: 'Try again' }],
  [false, { type: 'toString' }],
])('%s for the event %j', (isValid, event) =>
  expect(v.is(AssistantServerEvent, { ...envelope, ...event })).toBe(isValid),
);
