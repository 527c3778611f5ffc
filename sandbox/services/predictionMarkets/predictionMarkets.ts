/*
 * Serves market data and the steps of a person's wallet on the venue. The routes for markets,
 * order books and trades need no caller and work out their answers from the world's markets and
 * the sandbox clock. The wallet routes ask for the caller, and apart from the balance they come in
 * pairs: one gives the data to sign, the other takes the signature and carries the step out.
 * Deployment and approvals change what is kept about the person, while the calls of a transaction
 * are read from the body in both steps.
 */
import { predictionMarketPaths as paths } from '../../../src/core/backendPaths.ts';
import { backend, bodyOf, type Json, needText, notFound } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import type { WorldMarket } from '../../world/markets/catalogue/worldModel.ts';
import { traderAt } from '../../world/markets/crowd.ts';
import { listedShares } from '../../world/markets/marketViews.ts';
import { bookOf, type Trade, tradesBetween } from '../../world/markets/quotes.ts';
import {
  allEvents,
  bookChangedAt,
  findEvent,
  findMarket,
  findToken,
  isTrading,
  resolutionOf,
} from '../../world/markets/world.ts';
import { addressesOf, holdingsOf, predictionCash } from '../../world/money/holdings.ts';
import { requireCaller } from '../../world/people/people.ts';
import { profileOf } from '../../world/people/profiles.ts';
import { APPROVALS } from '../../world/venue/approvals.ts';
import { executeSigned, ownWalletOf, prepareCalls } from '../../world/venue/ownWallets.ts';
import { safeTransactionOf } from '../../world/venue/safeTransactions.ts';
import { venueAccountOf } from '../../world/venue/venueAccount.ts';
import { submitApprovals } from '../../world/venue/venueSetup.ts';
import { deploymentToSign, needSignature } from '../../world/venue/venueSigning.ts';
import { readCalls } from './walletTransactions.ts';

/** A path with a parameter, as the router wants it. */
const route = (path: string) => decodeURIComponent(path);
const DAY = 86_400_000;

type Query = Partial<Record<string, string>>;

/** Market data and the steps of the person's wallet on the venue. */
export function predictionMarkets(sandbox: Sandbox): void {
  const nameOf = (market: WorldMarket) => ({
    conditionId: market.conditionId,
    title: market.question,
    slug: market.slug,
    eventSlug: market.event.slug,
    icon: null,
  });

  const marketRecord = (market: WorldMarket): Json => {
    // A market goes out in one of three conditions. While it trades it is active and its
    // resolution status is null; once trading has stopped without a result the status is proposed;
    // with a result it is resolved. A split result counts as resolved but names no winning
    // outcome.
    const resolution = resolutionOf(sandbox, market);
    const isOpen = isTrading(sandbox, market);
    return {
      id: market.id,
      conditionId: market.conditionId,
      question: market.question,
      description: market.event.description,
      resolutionCriteria: market.event.description,
      resolutionSource: `https://results.example/${market.event.slug}`,
      endDate: new Date(market.event.endsAt).toISOString(),
      slug: market.slug,
      eventSlug: market.event.slug,
      ...listedShares(market),
      outcomes: market.outcomes,
      resolved: resolution !== undefined,
      umaResolutionStatus: resolution ? 'resolved' : isOpen ? null : 'proposed',
      winningOutcome: resolution && !resolution.isSplit ? market.outcomes[resolution.winner] : null,
      closed: !isOpen,
      active: isOpen,
      acceptingOrders: isOpen,
    };
  };

  // The outcome of a trade is an index into both tokenIds and outcomes, so the two arrays must
  // keep the same order. A trader without a display name goes by the pseudonym, and one without an
  // image gets an empty text.
  const crowdTrade = (market: WorldMarket, trade: Trade, origin: string): Json => {
    const { wallet, pseudonym, displayName, image } = traderAt(trade.trader);
    return {
      ...nameOf(market),
      side: trade.side,
      size: trade.shares,
      price: trade.price,
      timestamp: Math.floor(trade.at / 1000),
      transactionHash: trade.id,
      asset: market.tokenIds[trade.outcome],
      outcome: market.outcomes[trade.outcome],
      outcomeIndex: trade.outcome,
      name: displayName ?? pseudonym,
      pseudonym,
      proxyWallet: wallet,
      profileImage: image ? `${origin}${image}` : '',
    };
  };
  // Merges the last seven days of trades of the given markets before it sorts and cuts, so the
  // limit holds for the whole event and not for each market. The side is compared letter for
  // letter, case included. Sorting goes by whole seconds; trades within the same second keep the
  // order in which they were gathered.
  const crowdTrades = (markets: readonly WorldMarket[], { limit = '50', side }: Query, url: string) =>
    markets
      .flatMap((market) =>
        tradesBetween(market, sandbox.now() - 7 * DAY, sandbox.now(), 200).map((trade) =>
          crowdTrade(market, trade, new URL(url).origin),
        ),
      )
      .filter((trade) => !side || trade.side === side)
      .sort((one, other) => Number(other.timestamp) - Number(one.timestamp))
      .slice(0, Number(limit));

  backend(sandbox, (routes) => {
    routes.get(paths.markets, (c) => {
      const { condition_ids: id, limit = '20' } = c.req.query();
      // One id: a list of them names no market.
      const markets = id
        ? [findMarket(sandbox, id)]
        : allEvents(sandbox).flatMap(({ platform, markets: own }) => (platform === 'polymarket' ? own : []));
      // An unknown id leaves a list that holds only undefined, so the answer is an empty array and
      // not a 404. Without an id only Polymarket's events are listed, whereas a lookup by id does
      // not check the platform.
      const found = markets.filter((market) => market !== undefined);
      return c.json(found.slice(0, Number(limit)).map(marketRecord));
    });
    routes.get(route(paths.eventTrades(':id')), (c) => {
      const event = findEvent(sandbox, c.req.param('id') ?? '');
      if (!event) throw notFound('This event');
      return c.json(crowdTrades(event.markets, c.req.query(), c.req.url));
    });
    routes.get(route(paths.orderBook(':token')), (c) => {
      const tokenId = c.req.param('token') ?? '';
      const place = findToken(sandbox, tokenId);
      if (!place) throw notFound('This outcome');
      const open = isTrading(sandbox, place.market);
      // A market that no longer trades still answers, with an empty book; only an unknown token is
      // a 404.
      const book = open ? bookOf(place.market, place.outcome, sandbox.now()) : { bids: [], asks: [] };
      return c.json({
        asset_id: tokenId,
        market: place.market.conditionId,
        timestamp: bookChangedAt(sandbox, place.market),
        ...book,
      });
    });

    routes.get(paths.proxyBalance, (c) => {
      // The balance is a bigint in millionths, and no holding counts as zero. It is sent as text
      // because JSON cannot carry a bigint: 12500000n goes out as 12500000 and, formatted, as
      // 12.500000.
      const balance = holdingsOf(sandbox, requireCaller(sandbox, c).id).get(predictionCash()) ?? 0n;
      return c.json({
        balance: String(balance),
        balanceFormatted: (Number(balance) / 1e6).toFixed(6),
        decimals: 6,
      });
    });
    routes.post(paths.proxyDeploymentData, async (c) => {
      const person = requireCaller(sandbox, c);
      needText(await bodyOf(c), 'address');
      // The deployment route checks the signature against this same object, so what is sent here
      // has to stay equal to what is checked there.
      const { domain, types, message } = deploymentToSign;
      // The wallet address comes from the signed-in person, not from the address in the body.
      const proxyAddress = addressesOf(sandbox, person.id).venue;
      return c.json({ domain, chainId: domain.chainId, types, message, proxyAddress });
    });
    routes.post(paths.proxyDeployment, async (c) => {
      const person = requireCaller(sandbox, c);
      // The await matters: without it the account would be marked as deployed before the check of
      // the signature has ended.
      await needSignature(sandbox, person.id, deploymentToSign, (await bodyOf(c)).signature);
      const proxyAddress = addressesOf(sandbox, person.id).venue;
      venueAccountOf(sandbox, person.id).isDeployed = true;
      profileOf(sandbox, person).polymarketProxyAddress = proxyAddress;
      return c.json({ proxyAddress });
    });
    routes.post(paths.approvalData, (c) => {
      // The calls are the fixed APPROVALS, not something the client chooses. The answer keeps what
      // prepareCalls returned except for safeTransaction, which the later key replaces with one
      // built from the same calls and the same nonce.
      const prepared = prepareCalls(sandbox, ownWalletOf(sandbox, requireCaller(sandbox, c), {}), APPROVALS);
      const { nonce } = prepared.safeTransaction;
      return c.json({ ...prepared, safeTransaction: safeTransactionOf(APPROVALS, nonce) });
    });
    routes.post(paths.approval, async (c) => {
      const person = requireCaller(sandbox, c);
      // Works on the same APPROVALS that were given out for signing. It must come before
      // submitApprovals: if it throws, no approvals are submitted.
      const done = executeSigned(sandbox, ownWalletOf(sandbox, person, {}), APPROVALS, await bodyOf(c));
      submitApprovals(sandbox, person.id);
      return c.json(done);
    });
    routes.post(paths.safeTransactionData, async (c) => {
      const person = requireCaller(sandbox, c);
      const body = await bodyOf(c);
      // Unlike the approvals, both the wallet lookup and the calls depend on the body here.
      return c.json(prepareCalls(sandbox, ownWalletOf(sandbox, person, body), readCalls(body)));
    });
    routes.post(paths.safeTransaction, async (c) => {
      const person = requireCaller(sandbox, c);
      const body = await bodyOf(c);
      // The calls are read from this body again and not remembered from the preparing request, so
      // the client has to send the ones it signed.
      return c.json(executeSigned(sandbox, ownWalletOf(sandbox, person, body), readCalls(body), body));
    });

    // After the literal paths, which would read as condition ids.
    routes.get(route(paths.marketTrades(':id')), (c) => {
      // A single market takes the same way as the markets of an event, so limit and side work
      // alike on both routes.
      const market = findMarket(sandbox, c.req.param('id') ?? '');
      if (!market) throw notFound('This market');
      return c.json(crowdTrades([market], c.req.query(), c.req.url));
    });
  });
}
