import { testConversationStore } from '@/features/assistant/conversation/conversationStore.fixture';

testConversationStore();
