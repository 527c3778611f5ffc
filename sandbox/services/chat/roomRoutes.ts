/*
 * Serves a room's history page by page, takes messages over plain HTTP and tells a composer what
 * its user may do. History is split over three paths by kind of room, while posting and the
 * composer accept every kind. A sent message is first stored by the posting code and then told to
 * listeners here, as storing alone doesn't announce it.
 */
import { bodyOf, numberOf, Refusal } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { callerOf, requireCaller } from '../../world/people/people.ts';
import { memberOf } from '../../world/social/members.ts';
import { chatRoutes, needRoom, viewerOf } from './chatRoutes.ts';
import { tellMessage } from './listeners.ts';
import { shownMessage } from './messageViews.ts';
import { openPositions, positionCard } from './positions.ts';
import { post, writingBar } from './posting.ts';
import type { Room } from './rooms.ts';
import { type Message, PAGE_SIZE, statusOf, talkIn } from './talk.ts';

const EVERY_KIND = ['global', 'market', 'post', 'clan', 'support'] as const;

/** The newest messages, or those before one of them; oldest first. */
function pageBefore(messages: readonly Message[], before: string | undefined, limit: number): Message[] {
  // The message named by "before" is itself left out, and an id that isn't in this room gives -1
  // and is refused.
  const end = before ? messages.findIndex(({ id }) => id === before) : messages.length;
  if (end < 0) throw new Refusal(400, 'unknown_message', 'There is no such message in this room.');
  // With 120 messages and a limit of 50, the newest page is 70 to 119. Before index 30 it is 0 to
  // 29: without the floor at zero, slice would count -20 from the end of the list.
  return messages.slice(Math.max(end - limit, 0), end);
}

/** What the composer of a room must know before somebody writes. */
function composerContext(sandbox: Sandbox, room: Room, person: ReturnType<typeof callerOf>) {
  const bar = person && writingBar(sandbox, room, person);
  // Takes the first open position in the market. Visitors and other kinds of room get an empty
  // list, which leaves held undefined and the answer null.
  const [held] =
    person && room.kind === 'market' ? openPositions(sandbox, memberOf(sandbox, person), room.market) : [];
  // The tokenId has the form that posting reads back from a sent positionRef, so a client can
  // return it unchanged.
  const position = held && {
    positionRef: { tokenId: held.market.tokenIds[held.outcome] },
    ...positionCard(sandbox, held),
  };
  return {
    status: statusOf(sandbox, talkIn(sandbox, room)),
    canPost: person !== undefined && !bar,
    position: position ?? null,
  };
}

/** History, and messages sent without a socket. */
export function roomRoutes(sandbox: Sandbox): void {
  chatRoutes(sandbox, (routes) => {
    const histories: readonly (readonly [path: string, kinds: readonly Room['kind'][]])[] = [
      ['/v1/chat/rooms', ['global', 'market', 'post']],
      ['/v1/chat/guild/rooms', ['clan']],
      ['/v1/chat/support/rooms', ['support']],
    ];
    for (const [path, kinds] of histories) {
      routes.get(`${path}/:roomId/messages`, (c) => {
        const room = needRoom(sandbox, c, kinds);
        const limit = numberOf(c, 'limit', PAGE_SIZE, 100);
        const page = pageBefore(talkIn(sandbox, room).messages, c.req.query('before'), limit);
        const viewer = viewerOf(sandbox, c);
        const messages = page.map((one) => shownMessage(sandbox, one, viewer, c.req.param('roomId')));
        return c.json({ success: true, data: { messages } });
      });
    }

    routes.post('/v1/chat/rooms/:roomId/messages', async (c) => {
      const person = requireCaller(sandbox, c);
      // A refusal throws here, before any listener hears of the message.
      const message = post(sandbox, person, needRoom(sandbox, c, EVERY_KIND), await bodyOf(c));
      // No listener is excepted, so the sender's own open sockets get the message too.
      tellMessage(sandbox, message);
      const data = shownMessage(sandbox, message, viewerOf(sandbox, c), c.req.param('roomId'));
      return c.json({ success: true, data }, 201);
    });

    routes.get('/v1/chat/rooms/:roomId/composer-context', (c) => {
      const room = needRoom(sandbox, c, EVERY_KIND);
      // Works without a signed-in caller, who then gets the status with canPost false.
      return c.json({ success: true, data: composerContext(sandbox, room, callerOf(sandbox, c)) });
    });
  });
}
