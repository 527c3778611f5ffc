import * as v from 'valibot';
import { AnyText, anyRecord, FilledText, Flag, KnownFigure, maybe } from '@/core/schemas';
import { AssistantArtifactSchema, AssistantCitationSchema } from './assistantRecords';

/** What the app and the assistant say to each other, version 1. Lengths count UTF-16 units. */

export const PREDICTION_ASSISTANT_PROTOCOL_VERSION = 1;
const Version = v.literal(PREDICTION_ASSISTANT_PROTOCOL_VERSION);

export type AssistantConnectionStatus =
  'idle' | 'connecting' | 'connected' | 'reconnecting' | 'disconnected' | 'failed';

const Limit = v.fallback(KnownFigure, Infinity);

/** Opens one conversation's socket. The ticket is a secret: it travels only as a subprotocol. */
export const AssistantSessionSchema = v.object({
  protocolVersion: Version,
  ticket: FilledText,
  websocketUrl: FilledText,
  /** The assistant itself refuses what is too much for it. */
  limits: v.fallback(
    v.object({ maxPromptCharacters: Limit, maxContextItems: Limit, maxHistoryMessages: Limit }),
    { maxPromptCharacters: Infinity, maxContextItems: Infinity, maxHistoryMessages: Infinity },
  ),
  capabilities: v.fallback(anyRecord(), {}),
});
export type AssistantSession = v.InferOutput<typeof AssistantSessionSchema>;
export type AssistantSessionLimits = AssistantSession['limits'];

const PlainText = v.string();
const MaybeText = v.optional(v.string());
/** Stands on the person's own holdings only. */
const Private = v.literal(true);

/** A thing that a question is about. */
export const AssistantContextItemSchema = v.variant('kind', [
  v.object({
    kind: v.literal('market'),
    platform: PlainText,
    unifiedMarketId: PlainText,
    label: PlainText,
    slug: MaybeText,
    conditionId: MaybeText,
    outcomeTokenId: MaybeText,
    outcomeIndex: v.optional(v.pipe(v.number(), v.safeInteger(), v.minValue(0))),
  }),
  v.object({
    kind: v.literal('event'),
    platform: PlainText,
    unifiedEventId: PlainText,
    label: PlainText,
    eventId: MaybeText,
    slug: MaybeText,
  }),
  v.object({ kind: v.literal('sports_game'), gameId: PlainText, label: PlainText, slug: MaybeText }),
  v.object({
    kind: v.literal('up_down_round'),
    slug: PlainText,
    asset: PlainText,
    timeframe: PlainText,
    label: PlainText,
  }),
  v.object({
    kind: v.literal('position'),
    platform: PlainText,
    positionId: PlainText,
    label: PlainText,
    private: Private,
    conditionId: MaybeText,
    outcomeTokenId: MaybeText,
  }),
  v.object({
    kind: v.literal('combo_position'),
    platform: v.literal('polymarket'),
    comboPositionId: PlainText,
    comboConditionId: PlainText,
    label: PlainText,
    private: Private,
  }),
  v.object({
    kind: v.literal('order'),
    platform: PlainText,
    orderId: PlainText,
    label: PlainText,
    private: Private,
    conditionId: MaybeText,
    outcomeTokenId: MaybeText,
  }),
  v.object({ kind: v.literal('portfolio'), label: PlainText, private: Private }),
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

const envelope = {
  protocolVersion: Version,
  conversationId: v.string(),
  eventId: v.string(),
  createdAt: AnyText,
  /** Grows within a conversation; gaps are allowed. */
  sequence: v.pipe(KnownFigure, v.safeInteger()),
};
export const AssistantEnvelopeSchema = v.object({ ...envelope, type: v.string() });
export type AssistantEnvelope = v.InferOutput<typeof AssistantEnvelopeSchema>;

const event = <const Type extends string, const Fields extends v.ObjectEntries>(type: Type, fields: Fields) =>
  v.object({ ...envelope, type: v.literal(type), ...fields });

/** The turn that the event belongs to. */
const turn = { turnId: maybe(v.string()) };
/** An answer that has failed has ended, whatever is said of it. */
const failure = { ...turn, code: AnyText, message: AnyText };

/** The events there are, and what each must bring. An unknown type is never delivered. */
export const AssistantServerEvent = v.variant('type', [
  event('session.ready', turn),
  event('turn.accepted', { turnId: v.string(), clientTurnId: v.string() }),
  event('tool.started', turn),
  event('tool.completed', turn),
  event('response.delta', { ...turn, delta: v.string() }),
  event('artifact.upserted', { ...turn, artifact: AssistantArtifactSchema }),
  event('citation.added', { ...turn, citation: AssistantCitationSchema }),
  // It goes back as it came.
  event('context.checkpoint', { ...turn, checkpoint: v.optional(v.unknown()) }),
  event('turn.completed', { ...turn, privateContextUsed: Flag }),
  event('turn.cancelled', turn),
  event('turn.failed', failure),
  event('session.error', failure),
]);
export type AssistantServerEvent = v.InferOutput<typeof AssistantServerEvent>;
