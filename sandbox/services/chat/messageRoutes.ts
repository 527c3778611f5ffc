/*
 * Serves what can be done with messages already sent: reacting, reporting, deleting and making
 * them anonymous, along with the search for people to mention and each person's chat settings. The
 * routes for a single message pass through one lookup that also checks reading rights. Changes are
 * made on the shared message object first and then told to the room's listeners, whose frames are
 * built from that object.
 */
import type { Context } from 'hono';
import { bodyOf, type Json, needText, Refusal } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { type Person, requireCaller } from '../../world/people/people.ts';
import { allMembers, avatarAt, type Member, memberOf } from '../../world/social/members.ts';
import { chatRoutes, viewerOf } from './chatRoutes.ts';
import { tellReactions, tellUpdate } from './listeners.ts';
import { shownMessage } from './messageViews.ts';
import { reputationOf } from './positions.ts';
import { findRoom, isStaff, mayRead, type Room } from './rooms.ts';
import { findMessage, knownTalks, type Message } from './talk.ts';

const notThere = () => new Refusal(404, 'not_found', 'This message is gone.');

/** What was reported, for tests. */
const chatReports = defineState(() => [] as { messageId: string; by: string; reason: string }[]);

/** What each person has set for their chats. */
const settings = defineState(() => new Map<string, Json>());

/** A handle as it can stand in a message. */
const HANDLE = /^[A-Za-z0-9_.-]{2,32}$/;
const MOST_MATCHES = 8;

/** Those who can be mentioned in a room: whoever reads it, but not oneself. */
function matchesIn(sandbox: Sandbox, room: Room, person: Person, query: string): Member[] {
  // Both sides are compared in lower case, and an empty query matches every handle, since each
  // string starts with the empty one.
  const wanted = query.toLowerCase();
  const isThere = (member: Member) => {
    // A member with a person behind it is judged by the room's own reading rule. The others have
    // no person to ask about, so clan membership or ownership of the support room decides, and
    // other kinds of room admit them.
    if (member.person) return mayRead(sandbox, room, member.person);
    if (room.kind === 'clan')
      return room.clan.memberships.some((one) => one.userId === member.userId && !one.left);
    return room.kind === 'support' ? room.ownerId === member.userId : true;
  };
  // The cut comes after both filters, so people who are left out don't use up any of the eight
  // places.
  return allMembers(sandbox)
    .filter(({ username }) => HANDLE.test(username) && username.toLowerCase().startsWith(wanted))
    .filter((member) => member.userId !== person.id && isThere(member))
    .slice(0, MOST_MATCHES);
}

/** What people do with messages that are there, and what the chat keeps of them. */
export function messageRoutes(sandbox: Sandbox): void {
  const needMessage = (c: Context, person: Person): Message => {
    const message = findMessage(sandbox, c.req.param('messageId') ?? '');
    // Missing, deleted and unreadable messages get the same 404, so the answer doesn't reveal that
    // a message exists in a closed room.
    if (!message || message.isDeleted || !mayRead(sandbox, message.room, person)) throw notThere();
    return message;
  };

  chatRoutes(sandbox, (routes) => {
    routes.post('/v1/chat/messages/:messageId/reactions', async (c) => {
      const person = requireCaller(sandbox, c);
      const message = needMessage(c, person);
      const { reaction, op } = await bodyOf(c);
      if ((reaction !== 'helpful' && reaction !== 'challenge') || (op !== 'add' && op !== 'remove')) {
        throw new Refusal(400, 'invalid_reaction', 'There is no such reaction.');
      }
      // Each person has one stance per message: adding "challenge" replaces an earlier "helpful".
      // Removing takes effect only if the named reaction is the one held, so removing "helpful"
      // leaves a "challenge" in place.
      if (op === 'add') message.stances.set(person.id, reaction);
      else if (message.stances.get(person.id) === reaction) message.stances.delete(person.id);
      tellReactions(sandbox, message);
      return c.json({ success: true, data: shownMessage(sandbox, message, viewerOf(sandbox, c)) });
    });

    routes.post('/v1/chat/messages/:messageId/report', async (c) => {
      const person = requireCaller(sandbox, c);
      const { id: messageId } = needMessage(c, person);
      // The reason is read before the push happens, so a body that is refused leaves no report
      // behind.
      chatReports(sandbox).push({ messageId, by: person.id, reason: needText(await bodyOf(c), 'reason') });
      return c.json({ success: true });
    });

    routes.delete('/v1/chat/messages/:messageId', (c) => {
      const person = requireCaller(sandbox, c);
      const message = needMessage(c, person);
      if (message.authorId !== person.id) {
        throw new Refusal(403, 'not_author', 'Only its author can delete a message.');
      }
      // The message is only marked and stays in its talk, where replies still point to it and its
      // id still works as a mark for paging. The mark must be set before the update goes out,
      // because the frame's content depends on it.
      message.isDeleted = true;
      tellUpdate(sandbox, message);
      return c.json({ success: true });
    });

    routes.get('/v1/chat/users/search', (c) => {
      const person = requireCaller(sandbox, c);
      const { roomId = '', q = '' } = c.req.query();
      const room = findRoom(sandbox, roomId);
      if (!room || !mayRead(sandbox, room, person)) {
        throw new Refusal(403, 'no_access', 'This room is not open to you.');
      }
      const { origin } = viewerOf(sandbox, c);
      const users = matchesIn(sandbox, room, person, q.trim()).map((member) => ({
        userId: member.userId,
        username: member.username,
        avatarUrl: avatarAt(origin, member) || undefined,
      }));
      return c.json({ success: true, data: { users } });
    });

    // Stored settings are spread first so that the derived fields win: somebody who patches
    // isSupport to true still gets the answer of isStaff.
    const stateOf = (person: Person) => ({
      ...settings(sandbox).get(person.id),
      userId: person.id,
      repTier: reputationOf(sandbox, memberOf(sandbox, person)),
      isSupport: isStaff(person),
    });
    routes.get('/v1/chat/me/state', (c) =>
      c.json({ success: true, data: stateOf(requireCaller(sandbox, c)) }),
    );
    routes.patch('/v1/chat/me/state', async (c) => {
      const person = requireCaller(sandbox, c);
      // The merge is shallow: keys that aren't sent stay as they were, while a nested object is
      // replaced whole.
      settings(sandbox).set(person.id, { ...settings(sandbox).get(person.id), ...(await bodyOf(c)) });
      return c.json({ success: true, data: stateOf(person) });
    });

    routes.delete('/v1/chat/me/messages', (c) => {
      const { id } = requireCaller(sandbox, c);
      // Messages that are anonymous already are left out, so a repeated call reports only those
      // changed since.
      const own = knownTalks(sandbox)
        .flatMap(({ messages }) => messages)
        .filter(({ authorId, isAnonymous }) => authorId === id && !isAnonymous);
      for (const message of own) {
        // The authorId stays on the message and only the views hide it, so its author can still
        // delete it.
        message.isAnonymous = true;
        tellUpdate(sandbox, message);
      }
      return c.json({ success: true, data: { anonymized: own.length } });
    });
  });
}
