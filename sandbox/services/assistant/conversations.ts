import { randomUUID } from 'node:crypto';
import type { AssistantServerEvent } from '../../../src/core/predictions/assistant/assistantProtocol.ts';
import { Refusal } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import type { Person } from '../../world/people/people.ts';

/** What is said in each conversation, in numbered events, and who may listen. */

type Envelope = 'protocolVersion' | 'conversationId' | 'eventId' | 'createdAt' | 'sequence';
type WithoutEnvelope<Event> = Event extends unknown ? Omit<Event, Envelope> : never;
/** An event as the assistant thinks of it; its number and names are added when it is said. */
export type Saying = WithoutEnvelope<AssistantServerEvent>;

export interface Listener {
  hear(text: string): void;
  /** Ends the socket as a lost network does. */
  cut(): void;
}

/** One question, and what is still to be said about it. */
export interface Turn {
  id: string;
  steps: { at: number; run(): void }[];
}

export interface Conversation {
  id: string;
  owner: Person;
  /** Kept for those who come back after a cut. */
  said: AssistantServerEvent[];
  lastSequence: number;
  listeners: Set<Listener>;
  turn?: Turn;
  /** The callers' names of all turns so far. Each is answered once. */
  turnNames: Set<string>;
  /** What was talked about last; the app brings it along with the next question. */
  checkpoint: unknown;
}

const TICKET_LIFETIME = 60_000;

const state = defineState(() => ({
  conversations: new Map<string, Conversation>(),
  tickets: new Map<string, { conversation: Conversation; expiresAt: number }>(),
}));

export const allConversations = (sandbox: Sandbox) => state(sandbox).conversations.values();

/** The app names its conversations itself. The first to name one owns it. */
export function conversationOf(sandbox: Sandbox, owner: Person, id: string): Conversation {
  const { conversations } = state(sandbox);
  const conversation: Conversation = conversations.get(id) ?? {
    id,
    owner,
    said: [],
    lastSequence: 0,
    listeners: new Set(),
    turnNames: new Set(),
    checkpoint: undefined,
  };
  if (conversation.owner.id !== owner.id) {
    throw new Refusal(403, 'FORBIDDEN', 'This conversation belongs to somebody else.');
  }
  conversations.set(id, conversation);
  return conversation;
}

/** Opens one socket, once. */
export function issueTicket(sandbox: Sandbox, conversation: Conversation): string {
  const ticket = randomUUID();
  state(sandbox).tickets.set(ticket, { conversation, expiresAt: sandbox.now() + TICKET_LIFETIME });
  return ticket;
}

export function takeTicket(sandbox: Sandbox, ticket: string): Conversation | undefined {
  const { tickets } = state(sandbox);
  const issued = tickets.get(ticket);
  tickets.delete(ticket);
  return issued && sandbox.now() < issued.expiresAt ? issued.conversation : undefined;
}

/** Gives a saying its number. Nobody hears it yet. */
export function numbered(
  sandbox: Sandbox,
  conversation: Conversation,
  saying: Saying,
  eventId: string = randomUUID(),
): AssistantServerEvent {
  conversation.lastSequence += 1;
  return {
    protocolVersion: 1,
    conversationId: conversation.id,
    eventId,
    createdAt: new Date(sandbox.now()).toISOString(),
    sequence: conversation.lastSequence,
    ...saying,
  };
}

export function say(sandbox: Sandbox, conversation: Conversation, saying: Saying): void {
  const event = numbered(sandbox, conversation, saying);
  conversation.said.push(event);
  tellListeners(conversation, event);
}

export function tellListeners({ listeners }: Conversation, event: unknown): void {
  const text = typeof event === 'string' ? event : JSON.stringify(event);
  for (const { hear } of listeners) hear(text);
}
