import { loadAssistantConversation } from './conversationStore';
import { conversationMessage, conversationOf } from './conversationStore.fixture';
import { forgetMark, keepConversation, openConversation } from './savedConversations';

const mark = (orderId: string) => ({
  sourceArtifactId: 'card',
  orderId,
  idempotencyKey: 'key',
  submittedAt: '2026-01-05T10:00:00.000Z',
  accountId: 'mpc',
});

test('two screens with one conversation lose neither each other’s messages nor a mark', async () => {
  const first = conversationMessage({ id: 'first' });
  const start = conversationOf([first]);
  await keepConversation('ada', start);
  const marked = { ...first, pendingOrders: [mark('0x1')] };
  const later = conversationMessage({ id: 'later', createdAt: '2026-01-05T12:00:00.000Z' });
  const between = conversationMessage({ id: 'between', createdAt: '2026-01-05T11:00:00.000Z' });
  await Promise.all([
    keepConversation('ada', { ...start, messages: [marked, between] }),
    keepConversation('ada', { ...start, messages: [first, later] }),
  ]);
  const saved = await loadAssistantConversation('ada', start.id);
  expect(saved?.messages).toEqual([marked, between, later]);

  // A mark that is settled stays away, though the other screen still has it.
  await forgetMark('ada', start.id, '0x1');
  expect((await loadAssistantConversation('ada', start.id))?.messages[0]).toEqual(first);
  await keepConversation('ada', { ...start, messages: [marked, between] });
  expect((await openConversation('ada', start.id))?.messages).toEqual([first, between, later]);
});

test('an answer that was running when it was saved has ended when it is opened again', async () => {
  const talk = conversationOf([
    conversationMessage({ role: 'assistant', status: 'sending', text: 'So far' }),
  ]);
  await keepConversation('ada', talk);
  expect((await openConversation('ada', talk.id))?.messages[0]).toMatchObject({
    status: 'failed',
    text: 'So far',
    failure: 'This answer was interrupted.',
  });
  expect(await openConversation('ada', 'unknown')).toBeNull();
});
