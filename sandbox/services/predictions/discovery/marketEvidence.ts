/*
 * Serves two read-only routes from the sandbox's world. The first picks markets by event or by
 * condition id, keeps those that no longer trade and gives each one's verdict, built from its
 * resolution, its proposal or, failing both, its price. The second takes one market and lists
 * holders for both outcomes beside the latest trades. Answers are worked out on each request, and
 * nothing is kept here between them.
 */
import { discoveryPaths } from '../../../../src/core/backendPaths.ts';
import { backend, idOf, numberOf } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { withGaps } from '../../../world/gaps.ts';
import type { WorldMarket } from '../../../world/markets/catalogue/worldModel.ts';
import {
  holdersOf,
  latestTrades,
  needMarket,
  shownHolder,
  shownTrade,
} from '../../../world/markets/marketViews.ts';
import { isDisputed } from '../../../world/markets/quotes.ts';
import {
  findEvent,
  findMarket,
  isTrading,
  proposalOf,
  quoteOf,
  resolutionOf,
} from '../../../world/markets/world.ts';

/** How far the official verdict of a market has come. */
function verdictOf(sandbox: Sandbox, market: WorldMarket) {
  const resolution = resolutionOf(sandbox, market);
  const proposal = proposalOf(sandbox, market);
  const { event } = market;
  // A proposal settles this by its own dispute time. Without one, a disputed event counts only
  // from its end on, so an earlier request doesn't report a dispute.
  const wasDisputed = proposal
    ? proposal.disputedAt !== undefined
    : sandbox.now() >= event.endsAt && isDisputed(event);
  // A proposed winner goes before the price, and `??` keeps winner 0, which `||` would skip.
  // Without a proposal, a price of 0.5 gives the first outcome and 0.49 the second.
  const leaning = market.outcomes[proposal?.winner ?? (quoteOf(sandbox, market).price >= 0.5 ? 0 : 1)];
  const updatedAt = new Date(
    resolution?.at ?? proposal?.disputedAt ?? proposal?.at ?? event.endsAt,
  ).toISOString();
  const common = { conditionId: market.conditionId, question: market.question, wasDisputed, updatedAt };
  if (resolution) {
    // A split has no winner, so both outcome fields are null while the status is still resolved.
    const finalOutcome = resolution.isSplit ? null : market.outcomes[resolution.winner];
    return { ...common, status: 'resolved', finalOutcome, proposedOutcome: finalOutcome };
  }
  return {
    ...common,
    status: wasDisputed ? 'disputed' : 'proposed',
    finalOutcome: null,
    proposedOutcome: leaning,
  };
}

/** What speaks for an outcome: the official verdict, and who holds and trades it. */
export function marketEvidence(sandbox: Sandbox): void {
  backend(sandbox, (routes) => {
    routes.get(`/v1${discoveryPaths.resolutions}`, (c) => {
      const eventId = c.req.query('eventId');
      // A missing parameter becomes an empty list, because the filter drops the empty text that
      // `split` leaves. Ids after the twentieth are ignored, and an eventId makes the list
      // irrelevant.
      const conditionIds = (c.req.query('conditionIds') ?? '').split(',').filter(Boolean).slice(0, 20);
      const markets = eventId
        ? (findEvent(sandbox, eventId)?.markets ?? [])
        : conditionIds.map((id) => findMarket(sandbox, id)).filter((market) => market !== undefined);
      const decided = markets.filter((market) => !isTrading(sandbox, market));
      return c.json({
        items: decided.map((market) =>
          withGaps(verdictOf(sandbox, market), market.conditionId, {
            proposedOutcome: null,
            updatedAt: undefined,
          }),
        ),
      });
    });

    routes.get('/v1/predictions/polymarket/markets/:id/social-evidence', (c) => {
      const market = needMarket(sandbox, idOf(c));
      const { origin } = new URL(c.req.url);
      const perOutcome = numberOf(c, 'holdersPerOutcome', 5);
      return c.json({
        marketId: market.id,
        conditionId: market.conditionId,
        outcomes: ([0, 1] as const).map((outcome) => ({
          tokenId: market.tokenIds[outcome],
          outcomeIndex: outcome,
          label: market.outcomes[outcome],
          holders: holdersOf(sandbox, market, outcome, origin)
            .slice(0, perOutcome)
            .map((holder) => shownHolder(market, holder)),
        })),
        recentTrades: latestTrades(sandbox, market, numberOf(c, 'recentTrades', 10)).map((trade) =>
          shownTrade(market, trade, origin),
        ),
        posts: [],
      });
    });
  });
}
