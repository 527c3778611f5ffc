import { webcrypto } from 'node:crypto';
import { testConversationStore } from './conversationStore.fixture';

jest.unmock('@/platform/browserVault');
Object.defineProperty(globalThis.crypto, 'subtle', { configurable: true, value: webcrypto.subtle });

testConversationStore();
