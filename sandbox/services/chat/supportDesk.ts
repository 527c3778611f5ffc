/*
 * Registers the HTTP routes of the support rooms: a person's own room, the staff inbox, settling
 * and reopening, and the upload and download of pictures. Each route first gets its person from
 * requireCaller, and the staff ones go through needStaff, which builds on it. Talks come from
 * talkIn, which creates one on first use and afterwards returns the same object from the sandbox's
 * state, so a change made by one route is seen by the next.
 */
import type { Context } from 'hono';
import { bodyOf, idOf, numberOf, Refusal } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { withGaps } from '../../world/gaps.ts';
import { type Person, requireCaller } from '../../world/people/people.ts';
import { memberByUser } from '../../world/social/members.ts';
import { findAttachment, upload } from './attachments.ts';
import { chatRoutes, needRoom } from './chatRoutes.ts';
import { supportSeekers } from './crowd/supportThreads.ts';
import { shownAttachment } from './messageViews.ts';
import { settle, writingBar } from './posting.ts';
import { findRoom, isStaff, mayRead, STAFF_EMAIL, supportRoom } from './rooms.ts';
import { knownTalks, statusOf, type Talk, talkIn } from './talk.ts';

/** Everybody's private room with support, and the inbox of those who answer. */
export function supportDesk(sandbox: Sandbox): void {
  sandbox.tell(`${STAFF_EMAIL} signs in as support staff.`);

  const needStaff = (c: Context): Person => {
    const person = requireCaller(sandbox, c);
    if (isStaff(person)) return person;
    throw new Refusal(403, 'no_access', 'Only support staff can do this.');
  };

  // An unset time stays undefined, because toISOString throws on an invalid date.
  const isoOf = (at: number | undefined) => (at === undefined ? undefined : new Date(at).toISOString());
  const entryOf = ({ room, messages, resolvedAt }: Talk) => {
    // Only a support room has an ownerId, so the check is needed to narrow the union. Both routes
    // that use entryOf hand it support rooms.
    const ownerUserId = room.kind === 'support' ? room.ownerId : '';
    const entry = {
      roomId: room.id,
      ownerUserId,
      ownerUsername: memberByUser(sandbox, ownerUserId)?.username || undefined,
      resolvedAt: isoOf(resolvedAt),
      lastMessageAt: isoOf(messages.at(-1)?.at),
      messageCount: messages.length,
    };
    return withGaps(entry, ownerUserId, { ownerUsername: undefined });
  };

  chatRoutes(sandbox, (routes) => {
    routes.get('/v1/chat/support/room', (c) => {
      // The room is built from the caller's own id, so no parameter can name somebody else's.
      // Asking also creates the talk when there is none yet.
      const talk = talkIn(sandbox, supportRoom(requireCaller(sandbox, c).id));
      return c.json({ success: true, data: { ...entryOf(talk), status: statusOf(sandbox, talk) } });
    });

    routes.get('/v1/chat/support/inbox', (c) => {
      needStaff(c);
      // knownTalks lists just the talks that were already opened, so those of the seekers are
      // opened here first. Without this a thread would be missing until somebody looked at its
      // room. Repeating it is harmless, since talkIn returns a known talk unchanged.
      for (const userId of supportSeekers()) talkIn(sandbox, supportRoom(userId));
      // Rooms without a message are left out. Sorting comes before the cut, so the limit drops the
      // longest quiet: last messages at 100, 300 and 200 come out as 300, 200, 100, and a limit of
      // 2 loses the 100.
      const rooms = knownTalks(sandbox)
        .filter(({ room, messages }) => room.kind === 'support' && messages.length > 0)
        .sort((one, other) => (other.messages.at(-1)?.at ?? 0) - (one.messages.at(-1)?.at ?? 0))
        .slice(0, numberOf(c, 'limit', 50))
        .map(entryOf);
      return c.json({ success: true, data: { rooms } });
    });

    for (const [path, isResolved] of [
      ['resolve', true],
      ['reopen', false],
    ] as const) {
      routes.post(`/v1/chat/support/rooms/:roomId/${path}`, (c) => {
        // Staff are checked before the room is looked up, so others get the same 403 whatever room
        // they name.
        needStaff(c);
        settle(sandbox, talkIn(sandbox, needRoom(sandbox, c, ['support'])), isResolved);
        return c.json({ success: true });
      });
    }

    routes.post('/v1/chat/support/rooms/:roomId/attachments', async (c) => {
      const person = requireCaller(sandbox, c);
      const room = needRoom(sandbox, c, ['support']);
      // writingBar returns the refusal instead of throwing it. It is asked before the body is
      // read, so nothing is uploaded for a person who cannot write here.
      const bar = writingBar(sandbox, room, person);
      if (bar) throw bar;
      const data = shownAttachment(upload(sandbox, person, room, await bodyOf(c)));
      return c.json({ success: true, data }, 201);
    });

    // Whoever may read the room sees its pictures. Others do not even learn that there is one.
    routes.get('/v1/chat/attachments/:id', (c) => {
      const person = requireCaller(sandbox, c);
      const attachment = findAttachment(sandbox, idOf(c));
      // An attachment keeps only its room's id, so the room is found anew. When either lookup
      // fails, room is undefined and the answer is the same 404 as for a reader without access.
      const room = attachment && findRoom(sandbox, attachment.roomId);
      if (!room || !mayRead(sandbox, room, person)) {
        throw new Refusal(404, 'not_found', 'There is no such image.');
      }
      // "private" keeps shared caches from storing a picture that only some people may see.
      return c.body(attachment.jpeg, 200, { 'content-type': 'image/jpeg', 'cache-control': 'private' });
    });
  });
}
