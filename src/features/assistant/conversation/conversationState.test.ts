import * as v from 'valibot';
import type { AssistantServerEvent } from '@/core/predictions/assistant/assistantProtocol';
import { marketArtifact } from '@/core/predictions/assistant/assistantRecords.fixture';
import {
  type AskNuvraAction,
  type AskNuvraState,
  type AssistantMessage,
  AssistantMessageSchema,
  createInitialState,
  reduceAskNuvraState,
} from './conversationState';

const at = '2030-01-01T00:00:00.000Z';

const message = (changes: Partial<AssistantMessage>): AssistantMessage => ({
  id: 'question',
  role: 'user',
  text: 'Will it rain?',
  createdAt: at,
  status: 'complete',
  private: false,
  artifacts: [],
  citations: [],
  ...changes,
});

const apply = (state: AskNuvraState, ...actions: AskNuvraAction[]) =>
  actions.reduce(reduceAskNuvraState, state);

const asked = () =>
  apply(createInitialState(), {
    type: 'appendMessages',
    messages: [message({}), message({ id: 'answer', role: 'assistant', text: '', status: 'sending' })],
    assistantMessageId: 'answer',
    title: 'Will it rain?',
  });

const event = (fields: { type: string; [field: string]: unknown }, streamedText?: string): AskNuvraAction => {
  const common = { protocolVersion: 1, conversationId: 'c', eventId: 'e', createdAt: at, sequence: 1 };
  const serverEvent = { ...common, ...fields } as AssistantServerEvent;
  return { type: 'serverEvent', messageId: 'answer', event: serverEvent, streamedText, at };
};
const answerOf = ({ conversation }: AskNuvraState) => conversation.messages[1];

test('a question opens a turn, and its answer gathers cards until it is complete', () => {
  const state = asked();
  expect(state).toMatchObject({
    activeAssistantMessageId: 'answer',
    conversation: { title: 'Will it rain?', messages: [{ id: 'question' }, { id: 'answer' }] },
  });
  const running = apply(
    state,
    event({ type: 'turn.accepted', clientTurnId: 't', turnId: 'T' }),
    event({ type: 'tool.started' }),
    event({ type: 'artifact.upserted', artifact: marketArtifact({ title: 'Old' }) }),
    event({ type: 'artifact.upserted', artifact: marketArtifact({ title: 'New' }) }),
    event({ type: 'context.checkpoint', checkpoint: { a: 1 } }),
  );
  expect(answerOf(running)).toMatchObject({ phase: 'looking_up', artifacts: [{ title: 'New' }] });
  const done = apply(running, event({ type: 'turn.completed', privateContextUsed: true }, 'Yes.'));
  expect(answerOf(done)).toMatchObject({ text: 'Yes.', status: 'complete', private: true });
  expect(done).toMatchObject({
    activeAssistantMessageId: null,
    checkpoint: { a: 1 },
    conversation: { updatedAt: at },
  });
  expect(apply(done, { type: 'replace', state: createInitialState() }).checkpoint).toBeUndefined();
});

test.each<[string, AskNuvraAction, Partial<AssistantMessage>]>([
  ['the assistant cancels', event({ type: 'turn.cancelled' }, 'It'), { status: 'cancelled' }],
  [
    'the turn fails',
    event({ type: 'turn.failed', code: 'BUSY', message: 'Busy' }, 'It'),
    { status: 'failed', failure: 'Busy' },
  ],
  [
    'the session fails',
    event({ type: 'session.error', code: 'BUSY', message: 'Busy' }, 'It'),
    { status: 'failed', failure: 'Busy' },
  ],
  [
    'the person stops it',
    { type: 'cancelMessage', messageId: 'answer', streamedText: 'It', at },
    { status: 'cancelled' },
  ],
  [
    'it cannot be sent',
    { type: 'fail', message: 'Offline', messageId: 'answer', streamedText: 'It', at },
    { status: 'failed', failure: 'Offline' },
  ],
])('when %s, the text so far stays and the next question is free', (_, action, ending) => {
  const state = apply(asked(), action);
  expect(answerOf(state)).toMatchObject({ ...ending, text: 'It' });
  expect(state).toMatchObject({
    activeAssistantMessageId: null,
    error: null,
    conversation: { updatedAt: at },
  });
  // Late events of a turn that has ended must not bring it back as a whole answer.
  expect(apply(state, event({ type: 'turn.completed' }, 'will rain.'))).toBe(state);
});

test('failures of the conversation and of the storage stand beside the messages', () => {
  const state = apply(
    asked(),
    { type: 'fail', message: 'Offline' },
    { type: 'persistenceError', message: 'Full' },
    { type: 'connection', status: 'failed' },
  );
  expect(state).toMatchObject({ error: 'Offline', persistenceError: 'Full', connectionStatus: 'failed' });
  expect(state.activeAssistantMessageId).toBe('answer');
  const clear = apply(state, { type: 'clearError' }, { type: 'persistenceError', message: null });
  expect(clear).toMatchObject({ error: null, persistenceError: null });
});

const mark = { orderId: '0x1', idempotencyKey: 'k', submittedAt: at, accountId: 'mpc' };
const marking = (sourceMessageId: string, sourceArtifactId: string): AskNuvraAction => ({
  type: 'markPendingOrder',
  sourceMessageId,
  sourceArtifactId,
  ...mark,
});

test('an order is marked on the card that it came from until it settles', () => {
  const state = apply(asked(), event({ type: 'artifact.upserted', artifact: marketArtifact() }));
  expect(apply(state, marking('gone', 'market-1'))).toBe(state);
  expect(apply(state, marking('answer', 'market-10:outcome:YES'))).toBe(state);
  for (const sourceArtifactId of ['market-1', 'market-1:outcome:YES']) {
    const marked = apply(state, marking('answer', sourceArtifactId));
    expect(answerOf(marked)?.pendingOrders).toEqual([{ sourceArtifactId, ...mark }]);
    // Marking it again is no failure, and does not count it twice.
    const again = apply(marked, marking('answer', sourceArtifactId));
    expect(again).not.toBe(marked);
    expect(answerOf(again)?.pendingOrders).toHaveLength(1);
    expect(apply(marked, { type: 'clearPendingOrder', orderId: '0x2' })).toBe(marked);
    const settled = apply(marked, { type: 'clearPendingOrder', orderId: '0x1' });
    expect(answerOf(settled)?.pendingOrders).toBeUndefined();
  }
});

test('a stored message comes back as it was, without what is damaged in it', () => {
  const stored = message({
    artifacts: [marketArtifact()],
    pendingOrders: [{ sourceArtifactId: 'market-1', ...mark }],
  });
  const read = v.parse(AssistantMessageSchema, JSON.parse(JSON.stringify(stored)));
  expect(read).toEqual(stored);
  expect(
    v.parse(AssistantMessageSchema, { ...stored, artifacts: [{}, marketArtifact()] }).artifacts,
  ).toHaveLength(1);
});
