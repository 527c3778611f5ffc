/*
 * Serves a short preview of the newest messages in a market's room. The query names a subject by
 * kind and id, which a lookup in subjects turns into a market; a game leads to the first market of
 * its event. From the market come the room and its talk, and from the talk the status, the viewer
 * count and the messages. A market without a room here is answered as "unready" with a normal 200,
 * while a malformed question is refused with 400.
 */
import { numberOf, Refusal } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import type { WorldMarket } from '../../world/markets/catalogue/worldModel.ts';
import { allEvents, findMarket } from '../../world/markets/world.ts';
import { chatRoutes, viewerOf } from './chatRoutes.ts';
import { shownInPreview } from './messageViews.ts';
import { marketRoom } from './rooms.ts';
import { statusOf, talkIn } from './talk.ts';
import { viewersOf } from './viewers.ts';

/** A game is talked about in the room of the market that names its winner. */
const marketOfGame = (sandbox: Sandbox, gameId: string): WorldMarket | undefined =>
  allEvents(sandbox).find(
    ({ odds, markets }) =>
      odds.kind === 'game' && odds.game.gameId === gameId && markets[0]?.sports?.marketType === 'moneyline',
  )?.markets[0];

/** What traders last said about a market, for those who look at it. */
export function traderTalk(sandbox: Sandbox): void {
  const subjects: Record<string, (providerId: string) => WorldMarket | undefined> = {
    market: (conditionId) => findMarket(sandbox, conditionId),
    sports_game: (gameId) => marketOfGame(sandbox, gameId),
  };
  chatRoutes(sandbox, (routes) => {
    routes.get('/v1/chat/trader-talk/preview', (c) => {
      const { kind = '', providerId = '', slug } = c.req.query();
      // The kind comes from the query, and a plain object also inherits names such as "toString".
      // Without hasOwn such a kind would pass as a finder instead of being refused.
      const find = Object.hasOwn(subjects, kind) ? subjects[kind] : undefined;
      if (!find || !providerId) throw new Refusal(400, 'invalid_context', 'Name a market or a game.');
      // The slug is tried only when the id finds nothing.
      const market = find(providerId) ?? (slug ? findMarket(sandbox, slug) : undefined);
      // findRoom knows market rooms of Polymarket and Hyperliquid only, so a Kalshi market gets no
      // room id from here.
      if (!market || market.event.platform === 'kalshi') {
        return c.json({ success: true, data: { state: 'unready', messages: [], status: 'unavailable' } });
      }
      const room = marketRoom(market);
      const talk = talkIn(sandbox, room);
      const viewer = viewerOf(sandbox, c);
      // filter makes a new array, so reverse leaves the talk's own oldest-first order alone.
      // Deleted messages go before the cut and take up no place: of five with the newest deleted,
      // a limit of 3 shows the fourth, third and second.
      const latest = talk.messages.filter(({ isDeleted }) => !isDeleted).reverse();
      return c.json({
        success: true,
        data: {
          state: 'ready',
          roomId: room.id,
          status: statusOf(sandbox, talk),
          viewerCount: viewersOf(sandbox, talk),
          messages: latest
            .slice(0, numberOf(c, 'limit', 3, 10))
            .map((message) => shownInPreview(sandbox, message, viewer)),
        },
      });
    });
  });
}
