import {
  conversationOf,
  start,
  testConversationStore,
} from '@/features/assistant/conversation/conversationStore.fixture';

testConversationStore();

test.each([
  ['at its opening', { key: 'another' }],
  ['only when it is read', { sql: { exec: () => undefined, prepare: failAsDamaged } }],
])('a damaged file makes room for a new one, if the damage shows %s', async (_, damage) => {
  await start().saveAssistantConversation('ada', conversationOf([]));
  const { sqliteFiles } = globalThis as unknown as { sqliteFiles: Map<string, object> };
  Object.assign(sqliteFiles.get('ask-nuvra.db') ?? {}, damage);
  const store = start();
  const next = conversationOf([]);
  await store.saveAssistantConversation('ada', next);
  expect(await store.listAssistantConversations('ada')).toMatchObject([{ id: next.id }]);
});

function failAsDamaged() {
  throw new Error('Error code 11: database disk image is malformed');
}
