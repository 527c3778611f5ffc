import { assistantSteering } from '@sandbox/services/assistant/steering.ts';
import { findMarket } from '@sandbox/world/markets/world.ts';
import { placeOrder } from '@sandbox/world/venue/venueAccount.ts';
import { alterAnswers } from '@test/alterAnswers';
import { renderAppHook } from '@test/renderAppHook';
import { act, waitFor } from '@testing-library/react';
import * as store from './conversationStore';
import { forgetMark } from './savedConversations';
import { useAskNuvraConversation } from './useAskNuvraConversation';

jest.mock('./conversationStore', () => {
  const actual = jest.requireActual('./conversationStore');
  return {
    ...actual,
    listAssistantConversations: jest.fn(actual.listAssistantConversations),
    saveAssistantConversation: jest.fn(actual.saveAssistantConversation),
  };
});

/** A link that has died takes what is sent, and nothing of it arrives. */
const mockDeadLink = { takesTurns: 0 };

// Only the waits are shorter.
jest.mock('@/core/predictions/assistant/PredictionAssistantClient', () => {
  const { PredictionAssistantClient } = jest.requireActual(
    '@/core/predictions/assistant/PredictionAssistantClient',
  );
  return {
    PredictionAssistantClient: class extends PredictionAssistantClient {
      constructor(options: object) {
        super({ ...options, reconnectDelayMs: 5, maxReconnectAttempts: 2 });
      }
      sendTurn(turn: object) {
        if (mockDeadLink.takesTurns === 0) super.sendTurn(turn);
        else mockDeadLink.takesTurns -= 1;
      }
    },
  };
});

const QUESTION = 'What are the odds of a government shutdown?';

async function openScreen({ pauseMs = 0 } = {}) {
  const app = await renderAppHook(() => useAskNuvraConversation({ enabled: true, context: [] }), {
    sockets: true,
  });
  const steering = assistantSteering(app.sandbox);
  steering.pauseMs = pauseMs;
  const chat = () => app.result.current;
  const answer = () => chat().state.conversation.messages.at(-1);
  const send = (text: string) => act(async () => chat().send(text));
  return {
    ...app,
    person: app.person,
    steering,
    chat,
    answer,
    send,
    streamed: () => chat().streamTextStore.getText(answer()?.id ?? ''),
    async ask(text = QUESTION) {
      expect(await send(text)).toBe(true);
      await waitFor(() => expect(chat().isSending).toBe(false));
      return answer();
    },
  };
}
type Screen = Awaited<ReturnType<typeof openScreen>>;

/** Marks the card of the last answer as an order's source. */
const markOrder = ({ chat, answer }: Screen, orderId: string) => {
  const { id = '', artifacts = [] } = answer() ?? {};
  const order = { orderId, idempotencyKey: 'key', accountId: 'mpc', strategy: 'LIMIT' } as const;
  return act(async () =>
    chat()
      .markPendingOrder(id, `${artifacts[0]?.id}:outcome:YES`, order)
      .then(
        () => 'secured',
        (failure: Error) => failure.message,
      ),
  );
};

test('an answer streams, is kept on the device, and is there for nobody else', async () => {
  const screen = await openScreen({ pauseMs: 10 });
  const { chat, ask, send, streamed, answer } = screen;
  await send(QUESTION);
  expect(await send('And this?')).toBe(false);
  const seen: (string | undefined)[] = [];
  chat().streamTextStore.subscribe(answer()?.id ?? '', () => seen.push(streamed()));
  await waitFor(() => expect(answer()?.status).toBe('complete'));
  expect(seen.length).toBeGreaterThan(1);
  expect(answer()?.text).toBe(streamed());
  expect(answer()?.artifacts[0]?.kind).toBe('market');
  expect(chat().state.conversation).toMatchObject({ title: QUESTION, messages: [{ text: QUESTION }, {}] });

  await ask('Is that likely?');
  expect(chat().state.conversation.title).toBe(QUESTION);
  const { id, messages } = chat().state.conversation;
  await waitFor(() => expect(chat().history).toEqual([expect.objectContaining({ id, title: QUESTION })]));
  await act(async () => chat().startNewConversation());
  expect(chat().state.conversation.messages).toEqual([]);
  expect(await act(() => chat().loadConversation(id))).toBe(true);
  expect(chat().state.conversation.messages).toEqual(JSON.parse(JSON.stringify(messages)));
  // Opening it once more costs neither the running answer nor the question.
  await send('And that?');
  expect(await act(() => chat().loadConversation(id))).toBe(true);
  await waitFor(() => expect(answer()?.status).toBe('complete'));
  expect(chat().state.conversation.messages).toHaveLength(6);

  const late = chat();
  await screen.signOut();
  expect(chat()).toMatchObject({ history: [], state: { conversation: { messages: [] } } });
  expect(late.send(QUESTION)).toBe(false);
  await screen.signIn('bob@example.com');
  await waitFor(() => expect(chat().state.connectionStatus).toBe('connected'));
  expect(chat().history).toEqual([]);
  expect(await act(() => chat().loadConversation(id))).toBe(false);
  expect(chat().state.persistenceError).toBe('That conversation is no longer available on this device.');
  expect(late.send(QUESTION)).toBe(false);

  await screen.signOut();
  await screen.signIn();
  await waitFor(() => expect(chat().history).toHaveLength(1));
  await act(() => chat().loadConversation(id));
  await act(() => chat().deleteConversation(id));
  expect(chat()).toMatchObject({ history: [], state: { conversation: { messages: [] } } });
});

test('a history that can’t be read is not an empty one, and is read when asked for', async () => {
  jest.mocked(store.listAssistantConversations).mockRejectedValueOnce(new Error('The disk is busy'));
  const { chat } = await openScreen();
  await waitFor(() => expect(chat()).toMatchObject({ history: [], historyReading: 'failed' }));
  act(() => chat().readHistory());
  await waitFor(() => expect(chat().historyReading).toBe('complete'));
});

test('a stopped answer stays stopped, whether or not it had begun, and the next question is taken', async () => {
  const { chat, ask, send, streamed, answer, steering } = await openScreen({ pauseMs: 100 });
  for (const hasBegun of [false, true]) {
    await send(QUESTION);
    if (hasBegun) await waitFor(() => expect(streamed()).toMatch(/\S/));
    await act(async () => chat().cancel());
    const stopped = answer();
    expect(stopped).toMatchObject({ status: 'cancelled', text: hasBegun ? expect.stringMatching(/\S/) : '' });
    steering.pauseMs = 1;
    expect((await ask('What is popular?'))?.status).toBe('complete');
    expect(chat().state.conversation.messages).toContainEqual(stopped);
    expect(chat().streamTextStore.getText(stopped?.id ?? '')).toBe(stopped?.text);
    steering.pauseMs = 100;
  }
});

test('without a connection an answer ends, says why, and the conversation goes on after a retry', async () => {
  const { chat, send, ask, answer, steering, sandbox, streamed } = await openScreen({ pauseMs: 100 });
  await waitFor(() => expect(chat().state.connectionStatus).toBe('connected'));
  await send(QUESTION);
  await waitFor(() => expect(streamed()).toMatch(/\S/));
  steering.isOff = true;
  sandbox.cutSockets();
  await waitFor(() => expect(chat().isSending).toBe(false));
  const unreachable = 'Ask Nuvra could not connect. Check your connection and try again.';
  expect(chat().state.error).toBe(unreachable);
  expect(answer()).toMatchObject({ status: 'failed', failure: unreachable, text: streamed() });

  await act(async () => chat().retryConnection());
  const refused = 'Ask Nuvra is not available for this account yet.';
  await waitFor(() => expect(chat().state.error).toBe(refused));
  expect(await ask()).toMatchObject({ status: 'failed', failure: refused });

  steering.isOff = false;
  steering.pauseMs = 1;
  expect((await ask())?.status).toBe('complete');
  expect(chat().state.error).toBeNull();
});

test('what goes along with a question is no more than the session takes', async () => {
  const { ask, chat } = await openScreen();
  alterAnswers(/assistant\/session$/, (session) => {
    const limits = { maxPromptCharacters: '60', maxContextItems: 0, maxHistoryMessages: 1 };
    return { ...session, limits };
  });
  await act(async () => chat().retryConnection());
  for (const text of [QUESTION, QUESTION]) expect(await ask(text)).toMatchObject({ status: 'complete' });
  expect(await ask('a'.repeat(61))).toMatchObject({
    status: 'failed',
    failure: 'Your question is too long. It can have 60 characters.',
  });
});

test('a question that a dead link has swallowed is asked again, unless it was stopped', async () => {
  const { chat, send, answer, sandbox } = await openScreen();
  await waitFor(() => expect(chat().state.connectionStatus).toBe('connected'));
  mockDeadLink.takesTurns = 2;
  await send('What is popular?');
  await act(async () => chat().cancel());
  await send(QUESTION);
  expect(mockDeadLink.takesTurns).toBe(0);
  sandbox.cutSockets();
  await waitFor(() =>
    expect(answer()).toMatchObject({ status: 'complete', artifacts: [{ kind: 'market' }] }),
  );
  expect(chat().state.conversation.messages[1]).toMatchObject({ status: 'cancelled', text: '' });
});

test('an order is marked on the device before it leaves; what can’t be marked must not leave', async () => {
  const screen = await openScreen();
  const { chat, ask, answer } = screen;
  await ask();
  const marks = () => answer()?.pendingOrders?.map(({ orderId }) => orderId);
  const { id } = chat().state.conversation;
  const reload = async () => {
    await act(async () => chat().startNewConversation());
    await act(() => chat().loadConversation(id));
  };
  expect(await markOrder(screen, '0x1')).toBe('secured');
  await reload();
  expect(marks()).toEqual(['0x1']);
  expect(answer()?.pendingOrders).toMatchObject([{ accountId: 'mpc', strategy: 'LIMIT' }]);

  // It settles while another conversation is on screen.
  await act(async () => chat().startNewConversation());
  await act(async () => chat().clearPendingOrder('0x1'));
  expect(await markOrder(screen, '0x2')).toBe('The source transaction is no longer available');
  await act(() => chat().loadConversation(id));
  expect(marks()).toBeUndefined();

  jest.mocked(store.saveAssistantConversation).mockRejectedValueOnce(new Error('The disk is full'));
  const notSecured = 'This pending order could not be secured on this device, so it was not submitted.';
  expect(await markOrder(screen, '0x3')).toBe(notSecured);
  expect(marks()).toBeUndefined();
  expect(chat().state.persistenceError).toBe(notSecured);
  await act(() => chat().retryPersistence());
  expect(chat().state.persistenceError).toBeNull();
  await reload();
  expect(marks()).toBeUndefined();

  // It was sent from a screen that has been left since, and refused.
  expect(await markOrder(screen, '0x5')).toBe('secured');
  await act(() => forgetMark('another screen', id, '0x5'));
  expect(marks()).toBeUndefined();

  // Whoever signs out meanwhile places nothing, and finds no mark of it later.
  const { id: messageId = '', artifacts = [] } = answer() ?? {};
  const order = { orderId: '0x4', idempotencyKey: 'key', accountId: 'mpc' };
  const marking = chat().markPendingOrder(messageId, artifacts[0]?.id ?? '', order);
  const refusal = expect(marking).rejects.toThrow('Ask Nuvra owner changed');
  await screen.signOut();
  await refusal;
  await screen.signIn();
  await waitFor(() => expect(chat().history).not.toEqual([]));
  await act(() => chat().loadConversation(id));
  expect(marks()).toBeUndefined();
});

test('a mark from an earlier visit goes once its order is found', async () => {
  const screen = await openScreen();
  const { chat, ask, answer, sandbox, person } = screen;
  const [card] = (await ask())?.artifacts ?? [];
  const market = card?.kind === 'market' ? findMarket(sandbox, card.unifiedMarketId) : undefined;
  const tokenId = market?.tokenIds[0] ?? '';
  const { id } = placeOrder(sandbox, person.id, { tokenId, side: 'BUY', price: 0.01, shares: 10 }, true);
  expect(await markOrder(screen, id)).toBe('secured');
  await waitFor(() => expect(answer()?.pendingOrders).toBeUndefined(), { timeout: 10_000 });
  expect(chat().state.conversation.messages).toHaveLength(2);
});
