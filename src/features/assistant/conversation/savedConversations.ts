import { withCrossTabLock } from '@/platform/browserTabs';
import { createListeners } from '@/platform/listeners';
import { SerialQueue } from '@/platform/SerialQueue';
import { t } from '@/ui/language';
import type { AssistantConversation, AssistantMessage } from './conversationState';
import {
  deleteAssistantConversation,
  loadAssistantConversation,
  saveAssistantConversation,
} from './conversationStore';

/**
 * Two screens or tabs may have the same conversation open, and an order may settle long after its own was closed. So a
 * conversation is saved onto what is there already: no answer and no mark of a pending order is lost.
 */

/** Orders whose fate became known in this run of the app. No copy of a conversation brings their marks back. */
const settledOrders = new Set<string>();
/** Hears their ids: the order may have been sent from a screen that was left, and its mark be open on this one. */
export const orderSettlements = createListeners<[orderId: string]>();

const queue = new SerialQueue();
const alone = <Result>(work: () => Promise<Result>): Promise<Result> =>
  queue.run(() => withCrossTabLock('assistant-conversations', work));

export const keepConversation = (userHash: string, conversation: AssistantConversation): Promise<void> =>
  alone(async () => {
    const saved = await loadAssistantConversation(userHash, conversation.id);
    await saveAssistantConversation(userHash, saved ? mergeConversations(saved, conversation) : conversation);
  });

/** Null when it is not there. An answer that was running when it was saved has ended since. */
export async function openConversation(
  userHash: string,
  conversationId: string,
): Promise<AssistantConversation | null> {
  const saved = await alone(() => loadAssistantConversation(userHash, conversationId));
  return saved && { ...saved, messages: saved.messages.map(asEnded).map(withoutSettled) };
}

export const removeConversation = (userHash: string, conversationId: string): Promise<void> =>
  alone(() => deleteAssistantConversation(userHash, conversationId));

/** The order has been settled, or never left. */
export function forgetMark(userHash: string, conversationId: string, orderId: string): Promise<void> {
  settledOrders.add(orderId);
  orderSettlements.emit(orderId);
  return alone(async () => {
    const saved = await loadAssistantConversation(userHash, conversationId);
    const isMarked = saved?.messages.some(({ pendingOrders }) =>
      pendingOrders?.some((mark) => mark.orderId === orderId),
    );
    if (!saved || !isMarked) return;
    await saveAssistantConversation(userHash, { ...saved, messages: saved.messages.map(withoutSettled) });
  });
}

function mergeConversations(saved: AssistantConversation, own: AssistantConversation): AssistantConversation {
  const messages = own.messages.map((message) => {
    const before = saved.messages.find(({ id }) => id === message.id);
    return withoutSettled({ ...message, pendingOrders: uniteMarks(message, before) });
  });
  const others = saved.messages.filter(({ id }) => !own.messages.some((message) => message.id === id));
  if (others.length === 0) return { ...own, messages };
  const all = [...messages, ...others.map(withoutSettled)];
  return {
    ...own,
    messages: all.sort((one, other) => Date.parse(one.createdAt) - Date.parse(other.createdAt)),
  };
}

function uniteMarks(own: AssistantMessage, saved: AssistantMessage | undefined) {
  const marks = own.pendingOrders ?? [];
  const others = saved?.pendingOrders?.filter(
    ({ orderId }) => !marks.some((mark) => mark.orderId === orderId),
  );
  return [...marks, ...(others ?? [])];
}

function withoutSettled(message: AssistantMessage): AssistantMessage {
  const { pendingOrders, ...rest } = message;
  const open = pendingOrders?.filter(({ orderId }) => !settledOrders.has(orderId));
  return open?.length ? { ...rest, pendingOrders: open } : rest;
}

const asEnded = (message: AssistantMessage): AssistantMessage =>
  message.status === 'sending'
    ? {
        ...message,
        status: 'failed',
        phase: undefined,
        failure: t('assistant.answer.interrupted', 'This answer was interrupted.'),
      }
    : message;
