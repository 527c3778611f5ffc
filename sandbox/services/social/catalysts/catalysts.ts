/*
 * Lists the talked-about markets that moved the most within a day and puts each move into words.
 * The route picks and orders the markets by their day change, and shownCatalyst then sets that
 * change against the last six hours to tell direction and freshness. Nothing is stored here; the
 * result follows from the quotes at the time of the request.
 */
import { socialPaths } from '../../../../src/core/backendPaths.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { withGaps } from '../../../world/gaps.ts';
import { HOUR, type WorldMarket } from '../../../world/markets/catalogue/worldModel.ts';
import { tradingQuote } from '../../../world/markets/quotes.ts';
import { dayChangeOf } from '../../../world/markets/unified.ts';
import { isTrading, opensAt } from '../../../world/markets/world.ts';
import { talkedMarkets } from '../../../world/social/crowdTrades.ts';
import { namedMarket } from '../namedMarket.ts';
import { done, routeOf, socialRoutes, viewerOf } from '../socialRoutes.ts';
import { catalystId, coverageOf } from './counterSignals.ts';

const SHOWN = 5;
/**
 * Drops the sign, since the texts say up or down themselves: a change of -0.034 becomes 3.
 */
const cents = (change: number) => Math.round(Math.abs(change) * 100);

function shownCatalyst(sandbox: Sandbox, market: WorldMarket, origin: string) {
  const now = sandbox.now();
  const change = dayChangeOf(sandbox, market);
  const price = tradingQuote(market, now).price;
  // Does not reach back before the opening of the event, so a market that is two hours old is
  // compared with its opening price.
  const recent = price - tradingQuote(market, Math.max(now - 6 * HOUR, opensAt(market.event))).price;
  const id = catalystId(sandbox, market);
  const [first] = market.outcomes;
  // A price that has turned points nowhere.
  const isMixed = Math.abs(recent) >= 0.01 && Math.sign(recent) !== Math.sign(change);
  const shown = {
    id,
    headline: `${first} is ${change > 0 ? 'up' : 'down'} ${cents(change)}¢ in a day`,
    summary: `It trades at ${Math.round(price * 100)}¢ now, ${cents(recent)}¢ ${recent >= 0 ? 'above' : 'below'} where it was six hours ago.`,
    market: withGaps(namedMarket(market, origin), market.conditionId, { conditionId: null, imageUrl: null }),
    directionalContext: { kind: isMixed ? 'mixed' : change > 0 ? 'leaning_yes' : 'leaning_no' },
    freshness: {
      state: Math.abs(recent) >= 0.01 ? 'fresh' : 'recent',
      observedAt: new Date(now).toISOString(),
    },
    counterSignals: coverageOf(sandbox, id),
    discussion: { canonicalRoomId: `market:polymarket:${market.conditionId}` },
  };
  return withGaps(shown, id, { summary: null });
}

/** What moves the markets that everybody talks about. */
export function catalysts(sandbox: Sandbox): void {
  socialRoutes(sandbox, (routes) => {
    routes.get(routeOf(socialPaths.catalysts), (c) => {
      const { origin } = viewerOf(sandbox, c);
      const moved = talkedMarkets(sandbox)
        .filter((market) => isTrading(sandbox, market) && cents(dayChangeOf(sandbox, market)) > 0)
        .sort((one, other) => Math.abs(dayChangeOf(sandbox, other)) - Math.abs(dayChangeOf(sandbox, one)));
      return done(c, {
        catalysts: moved.slice(0, SHOWN).map((market) => shownCatalyst(sandbox, market, origin)),
      });
    });
  });
}
