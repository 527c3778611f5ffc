import { type Json, needText, Refusal } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { findToken } from '../../world/markets/world.ts';
import type { Person } from '../../world/people/people.ts';
import { memberByUser, memberOf } from '../../world/social/members.ts';
import { countReply } from '../../world/social/posts.ts';
import { attachmentsFor } from './attachments.ts';
import { tellRoom } from './listeners.ts';
import { openPositions, type SharedPosition } from './positions.ts';
import { isStaff, mayRead, type Room } from './rooms.ts';
import { chatSteering, takeMishap } from './steering.ts';
import { add, findMessage, type Message, type Talk, talkIn } from './talk.ts';

const LONGEST_BODY = 1000;

/** Every message that was ever taken, by its author's id and the id that the author gave it. */
const taken = defineState(() => new Set<string>());

const invalid = (message: string) => new Refusal(400, 'invalid_message', message);

/** Why somebody can't write in a room that they can read; nothing when they can. */
export function writingBar(sandbox: Sandbox, room: Room, person: Person): Refusal | undefined {
  const { banned, readOnly } = chatSteering(sandbox);
  // Whoever is kept out of the talk can still ask for help.
  if (banned.has(person.id) && room.kind !== 'support')
    return new Refusal(403, 'banned', 'You can no longer write in chat.');
  if (readOnly.has(room.id)) return new Refusal(403, 'read_only', 'Nobody can write in this room right now.');
  return undefined;
}

function bodyOf(sent: Json, hasAttachment: boolean): string {
  const body = typeof sent.body === 'string' ? sent.body.trim() : '';
  if (body === '' && !hasAttachment) throw invalid('A message needs a text.');
  if (body.length > LONGEST_BODY) {
    throw new Refusal(400, 'body_too_long', `A message has at most ${LONGEST_BODY} characters.`);
  }
  return body;
}

function answered(room: Room, message: Message | undefined): Message {
  if (message?.room.id === room.id && !message.isDeleted) return message;
  throw invalid('The message that is answered is gone.');
}

/** Those who are named and can read it, each once. */
function mentionsIn(sandbox: Sandbox, room: Room, sent: unknown): string[] {
  if (sent === undefined) return [];
  if (!Array.isArray(sent)) throw invalid('Mentions must be a list.');
  return [...new Set(sent)].filter((userId) => {
    const member = typeof userId === 'string' ? memberByUser(sandbox, userId) : undefined;
    return member && (!member.person || mayRead(sandbox, room, member.person));
  });
}

/** Nobody can show what they don't hold. */
function positionOf(sandbox: Sandbox, person: Person, sent: unknown): SharedPosition | undefined {
  if (sent === undefined || sent === null) return undefined;
  const place = findToken(sandbox, String(Object(sent).tokenId));
  const position =
    place &&
    openPositions(sandbox, memberOf(sandbox, person), place.market).find(
      ({ outcome }) => outcome === place.outcome,
    );
  if (!position) throw invalid('You do not hold this position.');
  return position;
}

/** Says whether support has settled the matter of a room. */
export function settle(sandbox: Sandbox, talk: Talk, isResolved: boolean): void {
  if (isResolved === (talk.resolvedAt !== undefined)) return;
  talk.resolvedAt = isResolved ? sandbox.now() : undefined;
  tellRoom(sandbox, talk);
}

/** Takes a message from a person, however it was sent, or throws why not. */
export function post(sandbox: Sandbox, person: Person, room: Room, sent: Json): Message {
  if (!mayRead(sandbox, room, person)) throw new Refusal(403, 'no_access', 'This room is not open to you.');
  const clientMsgId = needText(sent, 'clientMsgId');
  const key = `${person.id}/${clientMsgId}`;
  if (taken(sandbox).has(key)) {
    throw new Refusal(409, 'idempotency_conflict', 'This message has been sent already.');
  }
  const bar = writingBar(sandbox, room, person);
  if (bar) throw bar;
  const attachments = attachmentsFor(sandbox, person, room, sent.attachmentIds);
  const body = bodyOf(sent, attachments.length > 0);
  const replyTo = sent.replyTo ? findMessage(sandbox, String(Object(sent.replyTo).messageId)) : undefined;
  const draft = {
    authorId: person.id,
    clientMsgId,
    body,
    attachments,
    mentions: mentionsIn(sandbox, room, sent.mentions),
    repliesTo: sent.replyTo ? answered(room, replyTo) : undefined,
    position: positionOf(sandbox, person, sent.positionRef),
  };
  if (takeMishap(sandbox, 'rejection')) {
    throw new Refusal(422, 'rejected', 'This message breaks the rules of the room.');
  }
  const talk = talkIn(sandbox, room);
  taken(sandbox).add(key);
  for (const attachment of attachments) attachment.isSent = true;
  if (room.kind === 'post') countReply(sandbox, room.post.id);
  // Whoever writes again has not been helped yet.
  if (!isStaff(person)) settle(sandbox, talk, false);
  return add(sandbox, talk, draft);
}
