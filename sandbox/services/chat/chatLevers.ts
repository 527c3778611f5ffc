/*
 * Lets an operator disturb chat while it runs. Each lever changes the steering object of the
 * sandbox, which the socket and the crowd read again whenever they act, so a change counts from
 * the next frame or tick. Bans and read-only rooms also reach the people connected now: a ban
 * closes their sockets, and a change of writing rights is told to the room. Mishaps just wait in a
 * list until some step of the socket takes them.
 */
import { Refusal } from '../../api.ts';
import { addLever, field } from '../../levers.ts';
import type { Sandbox } from '../../sandbox.ts';
import { personByEmail } from '../../world/people/people.ts';
import { BANNED } from './chatSocket.ts';
import { listeners, tellRoom } from './listeners.ts';
import { findRoom, type Room } from './rooms.ts';
import { CHAT_MISHAPS, chatSteering } from './steering.ts';
import { talkIn } from './talk.ts';

/** Keeps somebody out of the chat, or lets them in again. */
export function banFromChat(sandbox: Sandbox, personId: string, isBanned = true): void {
  const { banned } = chatSteering(sandbox);
  if (!isBanned) {
    banned.delete(personId);
    return;
  }
  // The ban is stored before the sockets close, so an app that connects again at once is already
  // turned away by chatSocket.
  banned.add(personId);
  // One person may have several sockets open, so the loop goes on after the first match.
  for (const { person, close } of listeners(sandbox)) if (person.id === personId) close(BANNED, 'Banned');
}

/** Lets nobody write in a room, or everybody again. */
function makeReadOnly(sandbox: Sandbox, room: Room, isReadOnly = true): void {
  const { readOnly } = chatSteering(sandbox);
  // The set holds the id of the room and not the text that was typed, because one room can be
  // followed under several names.
  if (isReadOnly) readOnly.add(room.id);
  else readOnly.delete(room.id);
  // Runs after the set has changed, in both directions, so whatever is told about the room can
  // draw on the new state.
  tellRoom(sandbox, talkIn(sandbox, room));
}

/** Levers that disturb the chat. */
export function chatLevers(sandbox: Sandbox): void {
  const steering = chatSteering(sandbox);

  addLever(sandbox, {
    path: '/chat/mishaps',
    name: 'Disturb the chat',
    about:
      'Loses the next message or its acknowledgement, refuses it, or cuts short what a returning app has missed.',
    fields: { mishap: field.oneOf('What happens', CHAT_MISHAPS) },
    run({ mishap }) {
      // Mishaps add up and may repeat: pulling the lever twice with the same one leaves two
      // entries waiting.
      steering.mishaps.push(mishap);
      return { message: `Waiting: ${steering.mishaps.join(', ')}.` };
    },
  });
  addLever(sandbox, {
    path: '/chat/mishaps',
    method: 'DELETE',
    name: 'Leave the chat alone',
    about: 'Takes back every mishap that is still waiting.',
    fields: {},
    run() {
      // Puts a new array on the shared steering. Code that kept a reference to the old array would
      // still see the old mishaps, so the list has to be read through the steering each time.
      steering.mishaps = [];
      return { message: 'No mishap is waiting.' };
    },
  });

  // POST and DELETE share one path and one run body. The flag at the end of each row decides: true
  // adds the person to the banned, false removes them without opening any socket again.
  for (const [method, name, about, isBanned] of [
    [
      'POST',
      'Ban somebody from chat',
      'Closes their chat socket and refuses their messages. Support still takes them.',
      true,
    ],
    ['DELETE', 'Let somebody chat again', 'Ends the ban.', false],
  ] as const) {
    addLever(sandbox, {
      path: '/chat/bans',
      method,
      name,
      about,
      fields: { email: field.email('Person') },
      run({ email }) {
        banFromChat(sandbox, personByEmail(sandbox, email).person.id, isBanned);
        return { message: `${email} ${isBanned ? 'is banned' : 'can chat'}.` };
      },
    });
  }

  for (const [method, name, about, isReadOnly] of [
    ['POST', 'Make a chat room read-only', 'Nobody can write there any more.', true],
    ['DELETE', 'Open a chat room for writing', 'Ends what made it read-only.', false],
  ] as const) {
    addLever(sandbox, {
      path: '/chat/read-only',
      method,
      name,
      about,
      fields: { room: field.text('Room', { example: 'global, or market:polymarket:<slug>' }) },
      run({ room: roomId }) {
        const room = findRoom(sandbox, roomId);
        if (!room) throw new Refusal(404, 'NOT_FOUND', 'There is no such room.');
        makeReadOnly(sandbox, room, isReadOnly);
        return { message: isReadOnly ? `${roomId} can only be read.` : `${roomId} is open.` };
      },
    });
  }
}
