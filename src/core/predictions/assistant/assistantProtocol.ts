import * as v from 'valibot';
import { anyRecord, FilledText } from '@/core/schemas';
import { AssistantArtifactSchema, AssistantCitationSchema } from './assistantRecords';

/** What the app and the assistant say to each other, version 1. Lengths count UTF-16 units. */

export const PREDICTION_ASSISTANT_PROTOCOL_VERSION = 1;
const Version = v.literal(PREDICTION_ASSISTANT_PROTOCOL_VERSION);

export type AssistantConnectionStatus =
  'idle' | 'connecting' | 'connected' | 'reconnecting' | 'disconnected' | 'failed';

/** Opens one conversation's socket. The ticket is a secret: it travels only as a subprotocol. */
export const AssistantSessionSchema = v.object({
  protocolVersion: Version,
  ticket: FilledText,
  websocketUrl: FilledText,
  limits: v.object({
    maxPromptCharacters: v.number(),
    maxContextItems: v.number(),
    maxHistoryMessages: v.number(),
  }),
  capabilities: anyRecord(),
});
export type AssistantSession = v.InferOutput<typeof AssistantSessionSchema>;
export type AssistantSessionLimits = AssistantSession['limits'];

const Text = v.string();
const MaybeText = v.optional(v.string());
/** Stands on the person's own holdings only. */
const Private = v.literal(true);

/** A thing that a question is about. */
export const AssistantContextItemSchema = v.variant('kind', [
  v.object({
    kind: v.literal('market'),
    platform: Text,
    unifiedMarketId: Text,
    label: Text,
    slug: MaybeText,
    conditionId: MaybeText,
    outcomeTokenId: MaybeText,
    outcomeIndex: v.optional(v.pipe(v.number(), v.safeInteger(), v.minValue(0))),
  }),
  v.object({
    kind: v.literal('event'),
    platform: Text,
    unifiedEventId: Text,
    label: Text,
    eventId: MaybeText,
    slug: MaybeText,
  }),
  v.object({ kind: v.literal('sports_game'), gameId: Text, label: Text, slug: MaybeText }),
  v.object({ kind: v.literal('up_down_round'), slug: Text, asset: Text, timeframe: Text, label: Text }),
  v.object({
    kind: v.literal('position'),
    platform: Text,
    positionId: Text,
    label: Text,
    private: Private,
    conditionId: MaybeText,
    outcomeTokenId: MaybeText,
  }),
  v.object({
    kind: v.literal('combo_position'),
    platform: v.literal('polymarket'),
    comboPositionId: Text,
    comboConditionId: Text,
    label: Text,
    private: Private,
  }),
  v.object({
    kind: v.literal('order'),
    platform: Text,
    orderId: Text,
    label: Text,
    private: Private,
    conditionId: MaybeText,
    outcomeTokenId: MaybeText,
  }),
  v.object({ kind: v.literal('portfolio'), label: Text, private: Private }),
]);
export type AssistantContextItem = v.InferOutput<typeof AssistantContextItemSchema>;

/** An earlier message, sent along with a question. */
export interface AssistantHistoryItem {
  role: 'user' | 'assistant';
  text: string;
  private: boolean;
}

export interface AssistantTurn {
  /** Chosen by the caller; the answer is recognised by it. */
  clientTurnId: string;
  text: string;
  context?: readonly AssistantContextItem[];
  history?: readonly AssistantHistoryItem[];
  /** The last one that the assistant gave, as it came. */
  checkpoint?: unknown;
}

export type AssistantClientFrame = { protocolVersion: 1; conversationId: string } & (
  | ({ type: 'turn.create' } & AssistantTurn)
  | { type: 'turn.cancel'; turnId?: string }
  | { type: 'context.sync'; checkpoint: unknown }
  | { type: 'stream.resume'; afterSequence: number }
  | { type: 'ping'; sentAt: string }
);

export const AssistantEnvelopeSchema = v.object({
  protocolVersion: Version,
  type: v.string(),
  conversationId: v.string(),
  eventId: v.string(),
  createdAt: v.string(),
  /** Grows within a conversation; gaps are allowed. */
  sequence: v.pipe(v.number(), v.safeInteger()),
});
export type AssistantEnvelope = v.InferOutput<typeof AssistantEnvelopeSchema>;

const Nothing = anyRecord<object>();
const Failure = v.object({ code: v.string(), message: v.string() });

/** The events there are, and what each must bring. */
const eventFields = {
  'session.ready': Nothing,
  'turn.accepted': v.object({ clientTurnId: v.string(), turnId: v.string() }),
  'tool.started': Nothing,
  'tool.completed': Nothing,
  'response.delta': v.object({ delta: v.string() }),
  'artifact.upserted': v.object({ artifact: AssistantArtifactSchema }),
  'citation.added': v.object({ citation: AssistantCitationSchema }),
  'context.checkpoint': anyRecord<{ checkpoint?: unknown }>(),
  'turn.completed': anyRecord<{ privateContextUsed?: unknown }>(),
  'turn.cancelled': Nothing,
  'turn.failed': Failure,
  'session.error': Failure,
};
type EventFields = typeof eventFields;

export type AssistantServerEvent = {
  [Type in keyof EventFields]: Omit<AssistantEnvelope, 'type'> & {
    type: Type;
    /** The turn that the event belongs to. */
    turnId?: string;
  } & v.InferOutput<EventFields[Type]>;
}[keyof EventFields];

const isKnownType = (type: string): type is keyof EventFields => Object.hasOwn(eventFields, type);

/** Whether the rest of the app can rely on the event. An unknown type is never delivered. */
export function hasRequiredServerEventFields<Event extends { type: string }>(
  event: Event,
): event is Event & AssistantServerEvent {
  return isKnownType(event.type) && v.is(eventFields[event.type], event);
}
