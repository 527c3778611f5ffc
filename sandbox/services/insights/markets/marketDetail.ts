/*
 * Serves a market's order book, its largest holders and its latest trades. Each route first turns
 * the path id into a market with needMarket, then asks marketViews for the data and shapes it for
 * the answer. The request's own origin is handed on to the holder and trade views.
 */
import { backend, idOf, numberOf } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { withGaps } from '../../../world/gaps.ts';
import {
  holdersOf,
  latestTrades,
  marketOrderbook,
  needMarket,
  shownHolder,
  shownTrade,
} from '../../../world/markets/marketViews.ts';

/** What a market's own screen reads: book, holders and trades. */
export function marketDetail(sandbox: Sandbox): void {
  backend(sandbox, (routes) => {
    routes.get('/v1/markets/:id/orderbook', (c) =>
      c.json(marketOrderbook(sandbox, needMarket(sandbox, idOf(c)))),
    );

    routes.get('/v1/markets/:id/holders', (c) => {
      const market = needMarket(sandbox, idOf(c));
      const [limit, minShares] = [numberOf(c, 'limit', 5), numberOf(c, 'minShares', 1, 1e9)];
      // Small holders are dropped before the cut, so the limit counts holders who have at least
      // minShares. Both parts of the answer are built from these two lists.
      const sides = ([0, 1] as const).map((outcome) => ({
        outcome,
        top: holdersOf(sandbox, market, outcome, new URL(c.req.url).origin)
          .filter(({ shares }) => shares >= minShares)
          .slice(0, limit),
      }));
      // The totals cover the listed holders, not the whole market: with a limit of 5, winners and
      // losers of one side add up to at most 5. A result of exactly 0 counts as winning.
      const answer = {
        outcomes: sides.map(({ outcome, top }) => ({
          tokenId: market.tokenIds[outcome],
          outcomeIndex: outcome,
          holders: top.map((holder) => shownHolder(market, holder)),
        })),
        totals: sides.map(({ outcome, top }) => ({
          tokenId: market.tokenIds[outcome],
          topValueUsd: Math.round(top.reduce((sum, { currentValueUsd }) => sum + currentValueUsd, 0)),
          losingCount: top.filter(({ totalPnlUsd }) => totalPnlUsd < 0).length,
          winningCount: top.filter(({ totalPnlUsd }) => totalPnlUsd >= 0).length,
        })),
      };
      return c.json(withGaps(answer, market.conditionId, { totals: undefined }));
    });

    routes.get('/v1/markets/:id/trades', (c) => {
      const market = needMarket(sandbox, idOf(c));
      const { origin } = new URL(c.req.url);
      const trades = latestTrades(sandbox, market, numberOf(c, 'limit', 50));
      return c.json({ items: trades.map((trade) => shownTrade(market, trade, origin)) });
    });
  });
}
