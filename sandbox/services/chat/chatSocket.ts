/*
 * Runs the live side of chat, with one listener for each open socket. A connection passes the
 * token and ban checks, joins the shared set of listeners and is welcomed; after that each frame
 * is handed to the answer that its type names. Following a room stores it in the listener, and
 * that record is what presence and unsubscribing go by. Published messages take the way through
 * post and tellMessage, and refusals come back as frames instead of closing the socket.
 */
import { type Json, Refusal } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { inOtherForms, isSaidOtherwise } from '../../world/forms.ts';
import { readAccessToken } from '../../world/people/people.ts';
import { onClanLeft } from '../../world/social/clans.ts';
import { memberOf } from '../../world/social/members.ts';
import { refusalOf } from './chatRoutes.ts';
import { type Listener, listeners, revokeRoom, roomFrame, tellMessage } from './listeners.ts';
import { shownMessage } from './messageViews.ts';
import { reputationOf } from './positions.ts';
import { post } from './posting.ts';
import { findRoom, isStaff, mayRead, type Room } from './rooms.ts';
import { chatSteering, takeMishap } from './steering.ts';
import { type Message, PAGE_SIZE, talkIn } from './talk.ts';
import { notePresence } from './viewers.ts';

/**
 * WebSocket leaves close codes 4000 to 4999 to applications. The code lets an app tell a failed
 * sign-in from a ban.
 */
const UNAUTHENTICATED = 4001;
export const BANNED = 4002;

/** The version of the rules for clan rooms. An app that does not know them is not let in. */
const GUILD_PROTOCOL = 1;

/** Anything but one JSON object is ignored. */
function readFrame(text: string): Json {
  try {
    // Object() makes {} of null and a wrapper of a number such as 5. Neither has a type, so no
    // answer is found for them and nothing throws.
    return Object(JSON.parse(text));
  } catch {
    return {};
  }
}

/** What somebody has missed since the message that they saw last. */
function missedSince(sandbox: Sandbox, messages: readonly Message[], sinceId: unknown) {
  // If the last message seen is at index 6 of 10, slice(7) gives the 3 after it. An unknown id
  // gives -1, so slice(0) takes them all, and truncated is true because the gap cannot be
  // measured.
  const seen = messages.findIndex(({ id }) => id === sinceId);
  const missed = messages.slice(seen + 1);
  if (takeMishap(sandbox, 'truncated-resume')) return { latest: missed.slice(-1), truncated: true };
  // Keeps the newest page when more was missed, and says so, since the app then has a hole before
  // the first message it gets.
  return { latest: missed.slice(-PAGE_SIZE), truncated: seen < 0 || missed.length > PAGE_SIZE };
}

/** What one socket says, by type. */
function answersTo(sandbox: Sandbox, listener: Listener): Record<string, (frame: Json) => void> {
  const { person, rooms, send } = listener;

  /** Lets them follow a room by this name; tells them when it is closed to them. An unknown room gets no answer. */
  function follow(name: string, { guildProtocol }: Json): Room | undefined {
    const room = findRoom(sandbox, name);
    if (!room) return undefined;
    // The protocol must be the number 1; the text "1" does not pass the strict comparison. Other
    // kinds of room ignore it.
    const isKnown = room.kind !== 'clan' || guildProtocol === GUILD_PROTOCOL;
    if (!isKnown || !mayRead(sandbox, room, person)) {
      send({ type: 'access-revoked', roomId: name });
      return undefined;
    }
    // Rooms are keyed by their own id, with the set of names that this socket used for them.
    // Following twice by one name changes nothing.
    rooms.set(room.id, (rooms.get(room.id) ?? new Set()).add(name));
    return room;
  }
  const shown = (message: Message, roomId: string) => shownMessage(sandbox, message, listener, roomId);

  return {
    subscribe(frame) {
      const roomId = String(frame.roomId);
      const room = follow(roomId, frame);
      if (!room) return;
      send(roomFrame(sandbox, talkIn(sandbox, room), roomId, listener));
    },

    resume(frame) {
      // Anything but a list counts as an empty one. The whole frame goes to follow, because
      // guildProtocol is given once for all subs, and a room that is refused does not stop the
      // others.
      for (const sub of Array.isArray(frame.subs) ? frame.subs : []) {
        const roomId = String(Object(sub).roomId);
        const room = follow(roomId, frame);
        if (!room) continue;
        const { latest, truncated } = missedSince(sandbox, talkIn(sandbox, room).messages, sub.sinceId);
        send({
          type: 'resumed',
          roomId,
          messages: latest.map((message) => shown(message, roomId)),
          truncated,
        });
      }
    },

    unsubscribe({ roomId }) {
      for (const [id, names] of rooms) {
        // Followed under two names, a room stays followed when one is dropped; it leaves the map
        // with its last name. Deleting from a Map during its own loop is allowed.
        if (names.delete(String(roomId)) && names.size === 0) rooms.delete(id);
      }
    },

    publish({ type: _, roomId, ...sent }) {
      // Returns before anything is stored, so the app gets neither an acknowledgement nor a
      // rejection.
      if (takeMishap(sandbox, 'dropped-publish')) return;
      const name = String(roomId);
      try {
        const room = findRoom(sandbox, name);
        if (!room) throw new Refusal(404, 'not_found', 'There is no such room.');
        // Pictures are only sent by request.
        const message = post(sandbox, person, room, { ...sent, attachmentIds: undefined });
        // Taken only after post has succeeded, so a refused message does not use up the mishap.
        // The message exists by now; what the sender misses is the word of it.
        const isUnheard = takeMishap(sandbox, 'dropped-acknowledgement');
        tellMessage(sandbox, message, isUnheard ? listener : undefined);
        if (isUnheard) return;
        send({ type: 'publish-ack', clientMsgId: sent.clientMsgId, message: shown(message, name) });
      } catch (refusal) {
        if (!(refusal instanceof Refusal)) throw refusal;
        const { error: reason, code } = refusalOf(refusal);
        // The clientMsgId goes back as it came, so that the app can match the answer to the
        // message it sent.
        send({ type: 'publish-reject', clientMsgId: sent.clientMsgId, code, reason });
      }
    },

    presence({ roomId }) {
      const room = findRoom(sandbox, String(roomId));
      // Being in the map means that follow has already checked the right to read, so presence
      // counts only in followed rooms.
      if (room && rooms.has(room.id)) notePresence(sandbox, talkIn(sandbox, room), person.id);
    },

    // Some servers leave that to the network.
    ping: () => isSaidOtherwise(person.email, 'pong of chat') || send({ type: 'pong' }),
  };
}

/** The socket of all rooms. An access token as `token` in its query says who is there. */
export function chatSocket(sandbox: Sandbox): void {
  sandbox.onSocket('/api/v1/chat/ws', ({ socket, url, headers }) => {
    const person = readAccessToken(sandbox, url.searchParams.get('token') ?? '')?.person;
    if (!person) {
      socket.close(UNAUTHENTICATED, 'Sign in to chat');
      return;
    }
    if (chatSteering(sandbox).banned.has(person.id)) {
      socket.close(BANNED, 'Banned');
      return;
    }
    const listener: Listener = {
      person,
      origin: `http://${headers.host}`,
      rooms: new Map(),
      send(frame) {
        // A socket that is closing may still be in the set of listeners; frames for it are dropped
        // here.
        if (socket.readyState === socket.OPEN) socket.send(JSON.stringify(inOtherForms(url.pathname, frame)));
      },
      close: (code, reason) => socket.close(code, reason),
    };
    listeners(sandbox).add(listener);
    socket.on('close', () => listeners(sandbox).delete(listener));
    // A Map finds own entries only. Looking a type such as "constructor" up in the plain object
    // would find an inherited function and call it.
    const answers = new Map(Object.entries(answersTo(sandbox, listener)));
    socket.on('message', (data) => {
      const frame = readFrame(String(data));
      answers.get(String(frame.type))?.(frame);
    });
    // Goes out in the same turn as the setup, before the handler above can run, so the welcome
    // precedes every answer.
    listener.send({
      type: 'welcome',
      userId: person.id,
      repTier: reputationOf(sandbox, memberOf(sandbox, person)),
      isSupport: isStaff(person),
    });
  });

  // Registered once for the sandbox, not for each socket. The right to read is checked when a room
  // is followed, so without this somebody who left the clan would go on receiving it.
  onClanLeft(sandbox, (clanId, userId) => revokeRoom(sandbox, `guild:${clanId}`, userId));
}
