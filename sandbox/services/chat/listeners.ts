import type { Json } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import type { Person } from '../../world/people/people.ts';
import { reactionsOf, shownMessage } from './messageViews.ts';
import { mayRead, type Room } from './rooms.ts';
import { knownTalks, type Message, PAGE_SIZE, statusOf, type Talk } from './talk.ts';
import { viewersOf } from './viewers.ts';

type Frame = Json & { type: string };

/** One open chat socket. */
export interface Listener {
  person: Person;
  origin: string;
  /** The rooms that it follows by their own ids, each with the names by which it asked for them. */
  rooms: Map<string, Set<string>>;
  send(frame: Frame): void;
  close(code: number, reason: string): void;
}

export const listeners = defineState(() => new Set<Listener>());

export const isFollowed = (sandbox: Sandbox, room: Room): boolean =>
  [...listeners(sandbox)].some(({ rooms }) => rooms.has(room.id));

/** Says something to all who follow a room and may still read it, under every name by which they know it. */
function tell(
  sandbox: Sandbox,
  room: Room,
  frame: (roomId: string, listener: Listener) => Frame,
  except?: Listener,
): void {
  for (const listener of listeners(sandbox)) {
    if (listener === except || !mayRead(sandbox, room, listener.person)) continue;
    for (const name of listener.rooms.get(room.id) ?? []) listener.send(frame(name, listener));
  }
}

export function tellMessage(sandbox: Sandbox, message: Message, except?: Listener): void {
  const frame = (roomId: string, listener: Listener) => ({
    type: 'message',
    roomId,
    message: shownMessage(sandbox, message, listener, roomId),
  });
  tell(sandbox, message.room, frame, except);
}

export function tellUpdate(sandbox: Sandbox, message: Message): void {
  tell(sandbox, message.room, (roomId, listener) => ({
    type: 'message-updated',
    roomId,
    message: shownMessage(sandbox, message, listener, roomId),
  }));
}

export function tellReactions(sandbox: Sandbox, message: Message): void {
  const reactions = reactionsOf(message);
  tell(sandbox, message.room, (roomId) => ({ type: 'reaction', roomId, messageId: message.id, reactions }));
}

/** The room as it stands: its newest page, how many look at it, and whether anybody can write. */
export function roomFrame(sandbox: Sandbox, talk: Talk, roomId: string, listener: Listener): Frame {
  return {
    type: 'subscribed',
    roomId,
    recent: talk.messages.slice(-PAGE_SIZE).map((one) => shownMessage(sandbox, one, listener, roomId)),
    viewerCount: viewersOf(sandbox, talk),
    status: statusOf(sandbox, talk),
  };
}

/** For a new status, which no other frame carries. */
export const tellRoom = (sandbox: Sandbox, talk: Talk): void =>
  tell(sandbox, talk.room, (roomId, listener) => roomFrame(sandbox, talk, roomId, listener));

/** Ends a room for somebody who lost it, on every device. */
export function revokeRoom(sandbox: Sandbox, roomId: string, userId: string): void {
  for (const listener of listeners(sandbox)) {
    if (listener.person.id !== userId) continue;
    const names = listener.rooms.get(roomId) ?? [];
    listener.rooms.delete(roomId);
    for (const name of names) listener.send({ type: 'access-revoked', roomId: name });
  }
}

/** Tells those who follow a room when more or fewer look at it. */
export function viewerCounts(sandbox: Sandbox): void {
  const told = new Map<string, number>();
  sandbox.onTick(1000, () => {
    for (const talk of knownTalks(sandbox)) {
      const { room } = talk;
      const count = isFollowed(sandbox, room) ? viewersOf(sandbox, talk) : undefined;
      if (count === undefined || told.get(room.id) === count) continue;
      told.set(room.id, count);
      tell(sandbox, room, (roomId) => ({ type: 'viewer-count', roomId, count }));
    }
  });
}
