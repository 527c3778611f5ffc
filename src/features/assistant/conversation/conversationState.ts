import * as v from 'valibot';
import {
  type AssistantConnectionStatus,
  AssistantContextItemSchema,
  type AssistantServerEvent,
} from '@/core/predictions/assistant/assistantProtocol';
import {
  type AssistantArtifact,
  AssistantArtifactSchema,
  AssistantCitationSchema,
} from '@/core/predictions/assistant/assistantRecords';
import { AnyText, anyItems, FilledText, maybe, validItems } from '@/core/schemas';
import { randomUUID } from '@/platform/crypto';

/** The conversation on screen, and everything that can happen to it. */

const PendingOrderMarkSchema = v.object({
  /** The button or draft that the order came from. */
  sourceArtifactId: FilledText,
  orderId: FilledText,
  idempotencyKey: FilledText,
  /** ISO text. */
  submittedAt: v.string(),
  /** The trading account that placed it, which alone can tell what became of it. */
  accountId: FilledText,
  strategy: maybe(v.picklist(['MARKET', 'LIMIT'])),
});
/** An order that was about to leave, and whose outcome is not known yet. */
type PendingOrderMark = v.InferOutput<typeof PendingOrderMarkSchema>;

/** Also reads stored messages. A damaged card or source does not cost the message. */
export const AssistantMessageSchema = v.object({
  id: FilledText,
  role: v.picklist(['user', 'assistant']),
  /** What is shown. While an answer streams, its text stands in the stream text store. */
  text: v.string(),
  /** What was sent, when that is not what is shown. */
  requestText: maybe(v.string()),
  createdAt: AnyText,
  status: v.picklist(['sending', 'complete', 'cancelled', 'failed']),
  /** What a running answer is doing; none before the assistant took the question. */
  phase: maybe(v.picklist(['thinking', 'looking_up'])),
  /** Why the answer failed, for the person to read. */
  failure: maybe(v.string()),
  private: v.boolean(),
  artifacts: anyItems(AssistantArtifactSchema),
  citations: anyItems(AssistantCitationSchema),
  turnContext: maybe(v.array(AssistantContextItemSchema)),
  pendingOrders: maybe(validItems(PendingOrderMarkSchema)),
});
export type AssistantMessage = v.InferOutput<typeof AssistantMessageSchema>;

export interface AssistantConversation {
  /** Made on the device; the assistant knows the conversation by it, too. */
  id: string;
  title: string;
  /** ISO text, as is `updatedAt`. */
  createdAt: string;
  updatedAt: string;
  messages: AssistantMessage[];
}

export interface AskNuvraState {
  conversation: AssistantConversation;
  connectionStatus: AssistantConnectionStatus;
  /** The answer that is running. Until it ends, no other question is accepted. */
  activeAssistantMessageId: string | null;
  error: string | null;
  persistenceError: string | null;
  /** What the assistant remembers of the conversation; goes back with the next question. */
  checkpoint?: unknown;
}

/** `at` is the device's time as ISO text: an answer that ends moves its conversation up in the history. */
export type AskNuvraAction =
  | { type: 'replace'; state: AskNuvraState }
  | { type: 'appendMessages'; messages: AssistantMessage[]; assistantMessageId: string; title: string }
  | { type: 'serverEvent'; messageId: string; event: AssistantServerEvent; streamedText?: string; at: string }
  | { type: 'cancelMessage'; messageId: string; streamedText?: string; at: string }
  | { type: 'fail'; message: string; messageId?: undefined }
  | { type: 'fail'; message: string; messageId: string; streamedText?: string; at: string }
  | { type: 'connection'; status: AssistantConnectionStatus }
  | { type: 'clearError' }
  | { type: 'persistenceError'; message: string | null }
  | ({ type: 'markPendingOrder'; sourceMessageId: string } & PendingOrderMark)
  | { type: 'clearPendingOrder'; orderId: string };

export function createInitialState(): AskNuvraState {
  const now = new Date().toISOString();
  return {
    conversation: {
      id: randomUUID(),
      title: 'New conversation',
      createdAt: now,
      updatedAt: now,
      messages: [],
    },
    connectionStatus: 'idle',
    activeAssistantMessageId: null,
    error: null,
    persistenceError: null,
  };
}

/** The next state; the very same one when there was nothing to change. */
export function reduceAskNuvraState(state: AskNuvraState, action: AskNuvraAction): AskNuvraState {
  switch (action.type) {
    case 'replace':
      return action.state;
    case 'appendMessages': {
      const messages = [...state.conversation.messages, ...action.messages];
      return {
        ...state,
        activeAssistantMessageId: action.assistantMessageId,
        conversation: { ...state.conversation, title: action.title, messages },
      };
    }
    case 'serverEvent':
      return applyServerEvent(state, action);
    case 'cancelMessage':
      return endAnswer(state, action, { status: 'cancelled' });
    case 'fail':
      return action.messageId === undefined
        ? { ...state, error: action.message }
        : endAnswer(state, action, { status: 'failed', failure: action.message });
    case 'connection':
      return { ...state, connectionStatus: action.status };
    case 'clearError':
      return { ...state, error: null };
    case 'persistenceError':
      return { ...state, persistenceError: action.message };
    case 'markPendingOrder': {
      const { type, sourceMessageId, ...mark } = action;
      return changeMessage(state, sourceMessageId, (message) => markPending(message, mark));
    }
    case 'clearPendingOrder': {
      const isMarked = ({ pendingOrders }: AssistantMessage) =>
        pendingOrders?.some(({ orderId }) => orderId === action.orderId);
      const marked = state.conversation.messages.find(isMarked);
      return marked ? changeMessage(state, marked.id, (one) => withoutMark(one, action.orderId)) : state;
    }
  }
}

type ServerEventAction = Extract<AskNuvraAction, { type: 'serverEvent' }>;

function applyServerEvent(state: AskNuvraState, action: ServerEventAction): AskNuvraState {
  const { event, messageId } = action;
  const change = (changes: (message: AssistantMessage) => Partial<AssistantMessage>) =>
    changeMessage(state, messageId, (message) =>
      message.status === 'sending' ? { ...message, ...changes(message) } : message,
    );
  switch (event.type) {
    case 'session.ready':
    case 'response.delta':
      return state;
    case 'turn.accepted':
    case 'tool.completed':
      return change(() => ({ phase: 'thinking' }));
    case 'tool.started':
      return change(() => ({ phase: 'looking_up' }));
    case 'artifact.upserted':
      return change(({ artifacts }) => ({ artifacts: upsert(artifacts, event.artifact) }));
    case 'citation.added':
      return change(({ citations }) => ({ citations: upsert(citations, event.citation) }));
    case 'context.checkpoint':
      return state.conversation.messages.some(({ id }) => id === messageId)
        ? { ...state, checkpoint: event.checkpoint }
        : state;
    case 'turn.completed':
      return endAnswer(state, action, { status: 'complete', private: event.privateContextUsed === true });
    case 'turn.cancelled':
      return endAnswer(state, action, { status: 'cancelled' });
    case 'turn.failed':
    case 'session.error':
      return endAnswer(state, action, { status: 'failed', failure: event.message });
  }
}

/** Ends a running answer with the text received so far. One that has ended stays as it is. */
function endAnswer(
  state: AskNuvraState,
  { messageId, streamedText, at }: { messageId: string; streamedText?: string; at: string },
  ending: Partial<AssistantMessage>,
): AskNuvraState {
  const ended = changeMessage(state, messageId, (message) =>
    message.status === 'sending'
      ? { ...message, text: streamedText ?? message.text, phase: undefined, ...ending }
      : message,
  );
  if (ended === state) return state;
  const isActive = state.activeAssistantMessageId === messageId;
  return {
    ...ended,
    activeAssistantMessageId: isActive ? null : state.activeAssistantMessageId,
    conversation: { ...ended.conversation, updatedAt: at },
  };
}

function changeMessage(
  state: AskNuvraState,
  messageId: string,
  change: (message: AssistantMessage) => AssistantMessage,
): AskNuvraState {
  const before = state.conversation.messages.find(({ id }) => id === messageId);
  const after = before && change(before);
  if (!after || after === before) return state;
  const messages = upsert(state.conversation.messages, after);
  return { ...state, conversation: { ...state.conversation, messages } };
}

/** Replaces the item with the same id, or adds it at the end. */
function upsert<Item extends { id: string }>(items: readonly Item[], item: Item): Item[] {
  const isKnown = items.some(({ id }) => id === item.id);
  return isKnown ? items.map((one) => (one.id === item.id ? item : one)) : [...items, item];
}

/** Buttons within a card are named after it: "<card>:<market>:outcome:YES". */
const comesFrom = (sourceId: string, { id }: AssistantArtifact) =>
  sourceId === id || sourceId.startsWith(`${id}:`);

function markPending(message: AssistantMessage, mark: PendingOrderMark): AssistantMessage {
  if (!message.artifacts.some((artifact) => comesFrom(mark.sourceArtifactId, artifact))) return message;
  const others = (message.pendingOrders ?? []).filter(({ orderId }) => orderId !== mark.orderId);
  return { ...message, pendingOrders: [...others, mark] };
}

function withoutMark(message: AssistantMessage, settledId: string): AssistantMessage {
  const open = message.pendingOrders?.filter(({ orderId }) => orderId !== settledId);
  return { ...message, pendingOrders: open?.length ? open : undefined };
}
