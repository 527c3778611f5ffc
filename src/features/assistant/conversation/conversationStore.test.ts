import { webcrypto } from 'node:crypto';
import { saveAssistantConversation } from './conversationStore';
import { conversationMessage, conversationOf, testConversationStore } from './conversationStore.fixture';

jest.unmock('@/platform/browserVault');
Object.defineProperty(globalThis.crypto, 'subtle', { configurable: true, value: webcrypto.subtle });

testConversationStore();

/** All bytes and texts in a store of the browser's database. */
const readRaw = (store: string): Promise<string> =>
  new Promise((resolve) => {
    const opening = indexedDB.open('ask-nuvra', 1);
    opening.onsuccess = () => {
      const transaction = opening.result.transaction(store);
      const request = transaction.objectStore(store).getAll();
      transaction.commit();
      const toText = (_: string, value: unknown) =>
        value instanceof Uint8Array ? Buffer.from(value).toString('latin1') : value;
      transaction.oncomplete = () => resolve(JSON.stringify(request.result, toText));
    };
  });

test('nothing that was said can be read in the browser’s storage', async () => {
  const message = conversationMessage({ text: 'My secret plan' });
  await saveAssistantConversation('ada', conversationOf([message], { title: 'My secret title' }));
  const stored = [await readRaw('conversations'), await readRaw('messages')];
  expect(stored[0]).toContain('"userHash":"ada"');
  expect(stored[1]).toContain('"sealed":"');
  expect(stored.join()).not.toContain('secret');
});
