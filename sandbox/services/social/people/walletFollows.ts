/*
 * Serves the routes with which a signed-in person keeps a list of wallets, sets two alerts for
 * each, and reads a leaderboard and a trade activity made from that list. The handlers work on the
 * map that followedWallets gives for the person's id, keyed by wallet with the alert switches as
 * value. PUT, PATCH and DELETE change that map in place and write nothing back, so it has to be
 * the stored one. The two reads join its keys with the trader records; ranks are worked out anew
 * for each request.
 */
import type { Context } from 'hono';
import { socialPaths } from '../../../../src/core/backendPaths.ts';
import { bodyOf, notFound, numberOf, Refusal } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { withGaps } from '../../../world/gaps.ts';
import { PERIODS, resultsOver } from '../../../world/social/callRecords.ts';
import { followedWallets } from '../../../world/social/follows.ts';
import { allRecords, needRecord } from '../../../world/traders/records.ts';
import type { WalletTrade } from '../../../world/traders/walletTrades.ts';
import { namedMarket } from '../namedMarket.ts';
import { done, ownViewerOf, routeOf, socialRoutes } from '../socialRoutes.ts';
import { identityOf } from './search.ts';

/**
 * The trade's id doubles as its transaction hash. The outcome is an index into both outcomes and
 * tokenIds, so the two lists have to run in the same order. What is left of the trade after the
 * named fields are taken out goes into the answer as it is.
 */
const shownTrade = (wallet: string, { id, market, outcome, at, ...trade }: WalletTrade, origin: string) => ({
  id,
  occurredAt: new Date(at).toISOString(),
  transactionHash: id,
  walletAddress: wallet,
  market: withGaps(namedMarket(market, origin), market.conditionId, { slug: null, imageUrl: null }),
  outcome: { label: market.outcomes[outcome], tokenId: market.tokenIds[outcome] },
  trade: withGaps(trade, id, { price: null, shares: null }),
});

/** Wallets of the venue that somebody follows: their alerts, their places and their trades. */
export function walletFollows(sandbox: Sandbox): void {
  // Map keys are compared letter by letter, so an address in mixed case would miss its entry. PUT
  // stores the record's own spelling, which DELETE and PATCH find only while records spell wallets
  // in lower case.
  const walletOf = (c: Context) => (c.req.param('wallet') ?? '').toLowerCase();

  socialRoutes(sandbox, (routes) => {
    routes.get(routeOf(socialPaths.walletFollows), (c) => {
      const followed = followedWallets(sandbox, ownViewerOf(sandbox, c).person.id);
      return done(
        c,
        [...followed].map(([walletAddress, alerts]) => ({ walletAddress, alerts })),
      );
    });
    const path = routeOf(socialPaths.followedWallet(':wallet'));
    routes.put(path, (c) => {
      const followed = followedWallets(sandbox, ownViewerOf(sandbox, c).person.id);
      const { wallet } = needRecord(sandbox, walletOf(c), undefined).trader;
      // Following again must not reset the alerts, so only a new entry starts with both off.
      if (!followed.has(wallet)) followed.set(wallet, { activity: false, resolution: false });
      return done(c);
    });
    routes.delete(path, (c) => {
      followedWallets(sandbox, ownViewerOf(sandbox, c).person.id).delete(walletOf(c));
      return done(c);
    });
    routes.patch(path, async (c) => {
      const alerts = followedWallets(sandbox, ownViewerOf(sandbox, c).person.id).get(walletOf(c));
      const { alertOnActivity, alertOnResolution } = await bodyOf(c);
      if (!alerts) throw notFound('This follow');
      // Both values are checked before either is written, so a request with one bad value changes
      // nothing. A missing value passes and leaves its alert alone; null is refused, as its typeof
      // is "object".
      if (
        ![alertOnActivity, alertOnResolution].every((one) => ['boolean', 'undefined'].includes(typeof one))
      ) {
        throw new Refusal(400, 'INVALID_REQUEST', 'An alert is on or off.');
      }
      if (alertOnActivity !== undefined) alerts.activity = alertOnActivity === true;
      if (alertOnResolution !== undefined) alerts.resolution = alertOnResolution === true;
      return done(c);
    });

    routes.get(routeOf(socialPaths.followedWalletLeaderboard), (c) => {
      const { person, origin } = ownViewerOf(sandbox, c);
      const followed = [...followedWallets(sandbox, person.id)];
      // Ranking compares every trader with every other, so it is skipped when there is nobody to
      // place.
      const week = followed.length > 0 ? weekOf(sandbox) : new Map<string, number>();
      const rows = followed.map(([walletAddress, alerts]) => {
        const rank = week.get(walletAddress);
        const { trader } = needRecord(sandbox, walletAddress, undefined);
        return {
          walletAddress,
          alerts,
          identity: identityOf(trader, origin),
          officialRank: rank === undefined ? null : { rank },
        };
      });
      // Wallets without a rank go last. Two of them give Infinity - Infinity, which is NaN; sort
      // takes that as equal and keeps them in the order of the map.
      const place = ({ officialRank }: (typeof rows)[number]) =>
        officialRank?.rank ?? Number.POSITIVE_INFINITY;
      const offset = numberOf(c, 'offset', 0, 10_000);
      return done(
        c,
        rows.sort((one, other) => place(one) - place(other)).slice(offset, offset + numberOf(c, 'limit', 50)),
      );
    });
    routes.get(routeOf(socialPaths.followedWalletActivity), (c) => {
      const { person, origin } = ownViewerOf(sandbox, c);
      const perWallet = numberOf(c, 'perWalletLimit', 20, 50);
      // The cut per wallet comes before the merge, so one busy wallet cannot push out the others.
      // It takes trades from the front of each record, so the record's order decides which ones
      // count.
      const trades = [...followedWallets(sandbox, person.id).keys()].flatMap((wallet) =>
        needRecord(sandbox, wallet, undefined)
          .trades.slice(0, perWallet)
          .map((trade) => ({ wallet, trade })),
      );
      return done(c, {
        activities: trades
          .sort((one, other) => other.trade.at - one.trade.at)
          .slice(0, numberOf(c, 'limit', 20, 100))
          .map(({ wallet, trade }) => shownTrade(wallet, trade, origin)),
        partial: false,
      });
    });
  });
}

/** The places on the venue's own board of this week's profits, by wallet. */
function weekOf(sandbox: Sandbox): Map<string, number> {
  const results = allRecords(sandbox).map((record) => ({
    wallet: record.trader.wallet,
    pnl: resultsOver(record, PERIODS.WEEK).pnl,
  }));
  // A rank is one more than the number of strictly higher profits, so equal profits share a place:
  // 50, 30, 30 and 10 give 1, 2, 2 and 4.
  return new Map(
    results.map(({ wallet, pnl }) => [wallet, results.filter((other) => other.pnl > pnl).length + 1]),
  );
}
