import { stableId } from '../../api.ts';
import type { Chance } from '../../random.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import type { WorldMarket } from '../../world/markets/catalogue/worldModel.ts';
import { pastTalk, type Scene, type Utterance } from './crowd/history.ts';
import { supportThread } from './crowd/supportThreads.ts';
import type { SharedPosition } from './positions.ts';
import type { Room } from './rooms.ts';
import { chatSteering } from './steering.ts';

/** Messages in a page of history. */
export const PAGE_SIZE = 50;

export type Stance = 'helpful' | 'challenge';

export interface Attachment {
  id: string;
  ownerId: string;
  roomId: string;
  width: number;
  height: number;
  jpeg: Uint8Array<ArrayBuffer>;
  /** It stands in a message. */
  isSent?: boolean;
}

export interface Message {
  id: string;
  room: Room;
  authorId: string;
  body: string;
  at: number;
  clientMsgId: string;
  mentions: readonly string[];
  repliesTo?: Message;
  attachments: readonly Attachment[];
  position?: SharedPosition;
  market?: WorldMarket;
  /** The outcome that the author came out for, without showing a position. */
  call?: 0 | 1;
  /** What the crowd thinks of it. */
  crowdStances: Readonly<Record<Stance, number>>;
  /** One for each person. */
  stances: Map<string, Stance>;
  isDeleted?: boolean;
  /** The author has taken their name off it. */
  isAnonymous?: boolean;
}

/** What is said in one room. */
export interface Talk {
  room: Room;
  /** Oldest first. No two are of the same moment. */
  messages: Message[];
  scene: Scene;
  /** When the crowd says something next; only where somebody listens. */
  speaksAt?: number;
  /** Support has settled the matter. */
  resolvedAt?: number;
  /** Who is looking at the room, and until when that is believed. */
  present: Map<string, number>;
}

const state = defineState(() => ({ talks: new Map<string, Talk>(), messages: new Map<string, Message>() }));

export const knownTalks = (sandbox: Sandbox): Talk[] => [...state(sandbox).talks.values()];
export const findMessage = (sandbox: Sandbox, id: string): Message | undefined =>
  state(sandbox).messages.get(id);

/** What is said in a room, with what the crowd has said there before anybody looked. */
export function talkIn(sandbox: Sandbox, room: Room): Talk {
  const known = state(sandbox).talks.get(room.id);
  if (known) return known;
  const chance = sandbox.chance(`chat/${room.id}`);
  const scene: Scene = { sandbox, room, chance, said: [], shown: new Set() };
  const talk: Talk = { room, messages: [], scene, present: new Map() };
  state(sandbox).talks.set(room.id, talk);
  for (const { at, ...utterance } of pastTalk(scene)) addUtterance(sandbox, talk, utterance, at);
  const thread = supportThread(sandbox, room);
  for (const { authorId, body, at } of thread?.messages ?? []) add(sandbox, talk, { authorId, body }, at);
  talk.resolvedAt = thread?.resolvedAt;
  return talk;
}

const NO_STANCES = { helpful: 0, challenge: 0 };

type Said = Pick<Message, 'authorId' | 'body'> & Partial<Message>;

export function add(sandbox: Sandbox, talk: Talk, said: Said, at = sandbox.now()): Message {
  const id = stableId('chat message', talk.room.id, talk.messages.length);
  const message: Message = {
    id,
    room: talk.room,
    at: Math.max(at, (talk.messages.at(-1)?.at ?? 0) + 1),
    clientMsgId: `crowd-${id}`,
    mentions: [],
    attachments: [],
    crowdStances: NO_STANCES,
    stances: new Map(),
    ...said,
  };
  talk.messages.push(message);
  state(sandbox).messages.set(id, message);
  return message;
}

const upTo = (chance: Chance, most: number) => Math.floor(most * chance.next() ** 3);

export function addUtterance(
  sandbox: Sandbox,
  talk: Talk,
  { isAnswer, ...said }: Utterance,
  at?: number,
): Message {
  const { room, scene, messages } = talk;
  const hasStances = at !== undefined && (room.kind === 'market' || room.kind === 'post');
  return add(
    sandbox,
    talk,
    {
      ...said,
      repliesTo: isAnswer ? messages.at(-1) : undefined,
      crowdStances: hasStances
        ? { helpful: upTo(scene.chance, 12), challenge: upTo(scene.chance, 5) }
        : NO_STANCES,
    },
    at,
  );
}

/** "open", "read_only" where nobody can write, or "resolved" for a settled matter of support. */
export function statusOf(sandbox: Sandbox, { room, resolvedAt }: Talk): string {
  if (chatSteering(sandbox).readOnly.has(room.id)) return 'read_only';
  return resolvedAt === undefined ? 'open' : 'resolved';
}
