/*
 * Tells the app what a thesis about an order or a market could be based on, and publishes it as a
 * post. The two context routes look up the person's own orders, positions and earlier posts;
 * publishing looks them up again from the ids sent back and trusts no price or size from the
 * request. A draft made from an order or a market is joined with visibility, note and position and
 * goes to publishPost. The source of a post, an order or a market, ties it to its author and is
 * how an earlier thesis is found.
 */
import { socialPaths } from '../../../src/core/backendPaths.ts';
import { bodyOf, digest, type Json, needText, notFound, Refusal } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import type { WorldMarket } from '../../world/markets/catalogue/worldModel.ts';
import { eventImage } from '../../world/markets/unified.ts';
import { findEvent, findMarket, findToken, isTrading, quoteOf } from '../../world/markets/world.ts';
import type { Person } from '../../world/people/people.ts';
import { type Post, THESIS_TYPES, type ThesisType } from '../../world/social/postModel.ts';
import { findBySource, publishPost } from '../../world/social/posts.ts';
import { linkedAccountsOf } from '../../world/venue/linkedAccounts.ts';
import { type Order, type Position, positionsOf, venueAccountOf } from '../../world/venue/venueAccount.ts';
import { readCommentary, readVisibility } from './posts.ts';
import { done, ownViewerOf, routeOf, socialRoutes } from './socialRoutes.ts';

/** An order of the person's with the account that it was placed from. */
interface OwnOrder {
  /**
   * The key under which the venue account is kept. It is the person's id for the account that the
   * app manages, and another one for a linked account.
   */
  holder: string;
  order: Order;
}

const invalid = (message: string) => new Refusal(400, 'INVALID_REQUEST', message);
/**
 * Remembers, by person and idempotency key, which request led to which post, so that a repeat gets
 * the same answer.
 */
const publications = defineState(() => new Map<string, { request: string; postId: string }>());

/** All accounts of a person, the one that the app manages first. */
const holdersOf = (sandbox: Sandbox, { id }: Person, accountId?: string): string[] => [
  ...(accountId === undefined || accountId === 'mpc' ? [id] : []),
  ...linkedAccountsOf(sandbox, id)
    .filter((account) => accountId === undefined || account.accountId === accountId)
    .map(({ holder }) => holder),
];

/**
 * The holder stays with each order, because its fills and its context id cannot be found without
 * it.
 */
const ordersOf = (sandbox: Sandbox, person: Person): OwnOrder[] =>
  holdersOf(sandbox, person).flatMap((holder) =>
    venueAccountOf(sandbox, holder).orders.map((order) => ({ holder, order })),
  );

/**
 * The id is not stored anywhere. draftFrom works it out again for each order and compares, so
 * holder and order id must not change between reading the context and publishing.
 */
const contextIdOf = ({ holder, order }: OwnOrder) => digest('thesis', holder, order.id).slice(0, 24);
/**
 * Two different prefixes keep the source of an order from ever being taken for that of a market.
 */
const sourceOf = ({ order }: OwnOrder) => `order/${order.id}`;
const marketSource = (market: WorldMarket) => `market/${market.conditionId}`;

/** The fill is what counts: until anybody may know of it, there is no trade to write about. */
const isConfirmed = (sandbox: Sandbox, { filled, receiptAt = 0 }: Order) =>
  filled > 0 && sandbox.now() >= receiptAt;

/**
 * The average price over all fills: 4 shares for 1.30 give 0.325. With nothing filled this would
 * divide by zero, so callers check isConfirmed first.
 */
const priceOf = ({ filled, notional = 0 }: Order) => Number((notional / filled).toFixed(6));

/** Whoever sells one side leans towards the other. */
const leaningOf = (outcome: 0 | 1, side: 'BUY' | 'SELL'): ThesisType =>
  (outcome === 0) === (side === 'BUY') ? 'leaning_yes' : 'leaning_no';

const positionRefOf = (holder: string, { tokenId }: Position) =>
  digest('position', holder, tokenId).slice(0, 24);

/** Somebody's positions in a market, of which they may attach one; the largest first. */
function positionsIn(sandbox: Sandbox, person: Person, market: WorldMarket, accountId?: string) {
  // The quote is the first outcome's price, and the second is valued at the rest up to 1. At 0.35,
  // 200 shares of the second outcome are worth 200 * 0.65 = 130.00.
  const { price } = quoteOf(sandbox, market);
  // Without an account id all accounts are searched. Markets are compared as objects, so the one
  // passed in has to come from the same world as the positions.
  return holdersOf(sandbox, person, accountId)
    .flatMap((holder) =>
      positionsOf(sandbox, holder)
        .filter(({ place, shares }) => place.market === market && shares > 0)
        .map((position) => ({
          positionRef: positionRefOf(holder, position),
          outcomeLabel: market.outcomes[position.place.outcome],
          sizeUsd: Number((position.shares * (position.place.outcome === 0 ? price : 1 - price)).toFixed(2)),
        })),
    )
    .sort((one, other) => other.sizeUsd - one.sizeUsd);
}

/** Theses: what the app needs to know before somebody writes one, and their publication. */
export function theses(sandbox: Sandbox): void {
  const marketIn = (market: WorldMarket, origin: string) => ({
    conditionId: market.conditionId,
    title: market.question,
    slug: market.event.slug,
    imageUrl: `${origin}${eventImage(market.event)}`,
  });

  /** The draft of a post about an order that was filled. */
  function draftOfOrder(person: Person, own: OwnOrder): Omit<Post, 'id' | 'commentary' | 'visibility'> {
    const { order, holder } = own;
    const place = findToken(sandbox, order.tokenId);
    // A fill is matched by token, side and time, since no order id is compared. The first one that
    // is not older than the order gives the time and the hash.
    const fill = venueAccountOf(sandbox, holder).fills.find(
      ({ tokenId, side, at }) => tokenId === order.tokenId && side === order.side && at >= order.createdAt,
    );
    if (!place || !fill || !isConfirmed(sandbox, order)) {
      throw new Refusal(409, 'NOT_CONFIRMED', 'This trade has not been confirmed yet.');
    }
    // The place brings market and outcome. createdAt is the moment of writing and executedAt that
    // of the fill, so a late thesis does not move the trade. Selling the first outcome makes
    // (true) === (false), hence leaning_no.
    return {
      authorId: person.id,
      source: sourceOf(own),
      createdAt: sandbox.now(),
      executedAt: fill.at,
      ...place,
      price: priceOf(order),
      trade: { action: order.side, shares: order.filled, hash: fill.hash },
      thesisType: leaningOf(place.outcome, order.side),
      sizeVisibility: 'bucket',
    };
  }

  function draftOfMarket(person: Person, market: WorldMarket, body: Json) {
    const thesisType = THESIS_TYPES.find((type) => type === body.thesisType);
    if (!thesisType) throw invalid('thesisType is not valid.');
    // isBlocked is a constant declared further down. That works because drafts are made only when
    // a request comes in, long after it was set.
    if (isBlocked(market)) throw new Refusal(409, 'BLOCKED', 'This market has no theses.');
    // A thesis that leans neither way is priced by the first outcome, like leaning_yes. At a quote
    // of 0.35, leaning_no gives 0.65.
    const outcome = thesisType === 'leaning_no' ? 1 : 0;
    const { price } = quoteOf(sandbox, market);
    return {
      authorId: person.id,
      source: marketSource(market),
      createdAt: sandbox.now(),
      executedAt: null,
      market,
      outcome,
      price: Number((outcome === 0 ? price : 1 - price).toFixed(4)),
      thesisType,
      sizeVisibility: 'bucket',
    } as const;
  }

  /** Rounds are over before anybody could read why, and what is closed needs no call. */
  const isBlocked = (market: WorldMarket) =>
    market.event.odds.kind === 'round' || !isTrading(sandbox, market);

  function draftFrom(person: Person, body: Json) {
    // Object() turns a missing source into an empty object, so the request ends in a 404 below
    // instead of a failed destructuring.
    const { kind, contextId, conditionId } = Object(body.source) as Json;
    if (kind === 'executed_trade') {
      // Only the person's own orders are searched, so the context id of somebody else's trade is
      // simply not found.
      const own = ordersOf(sandbox, person).find((one) => contextIdOf(one) === contextId);
      if (!own) throw notFound('This trade');
      return draftOfOrder(person, own);
    }
    const market = kind === 'market' ? findMarket(sandbox, String(conditionId)) : undefined;
    // The optional chain covers both cases: no market at all, and one from another platform.
    if (market?.event.platform !== 'polymarket') throw notFound('This market');
    // An earlier thesis stands, even when there could be no new one.
    const before = findBySource(sandbox, person.id, marketSource(market));
    // With an earlier post the thesis type is not read and a closed market is not refused. The
    // post goes on as the draft, so it carries the same source.
    return before ?? draftOfMarket(person, market, body);
  }

  function publish(person: Person, body: Json) {
    if (body.consent !== true) throw new Refusal(403, 'CONSENT_REQUIRED', 'Publishing needs your consent.');
    // The person's id is part of the key, so two people may use the same one without getting each
    // other's posts.
    const key = `${person.id}/${needText(body, 'idempotencyKey')}`;
    // The digest covers the whole body. The same key with another text does not match and goes on;
    // if its source already has a post, it is answered with created: false.
    const request = digest(body);
    const known = publications(sandbox).get(key);
    // The answer was lost: it is told once more.
    if (known?.request === request) return { postId: known.postId, created: true };
    const draft = draftFrom(person, body);
    const visibility = readVisibility(body.visibility);
    const commentary = readCommentary(body.commentary ?? null);
    // Positions are read anew in the draft's market, over all accounts, so the size comes from the
    // venue and not from the request.
    const attached = positionsIn(sandbox, person, draft.market).find(
      ({ positionRef }) => positionRef === body.positionRef,
    );
    // No reference means no position, but one that matches nothing is refused before publishing,
    // as a post without it would not be what the person agreed to.
    if (body.positionRef && !attached) throw notFound('This position');
    const { post, created } = publishPost(sandbox, {
      ...draft,
      visibility,
      commentary,
      ...(attached && { positionUsd: attached.sizeUsd }),
    });
    // Only a request that made a post is remembered. Otherwise one that merely found a post would
    // claim, when repeated, to have created it.
    if (created) publications(sandbox).set(key, { request, postId: post.id });
    return { postId: post.id, created };
  }

  socialRoutes(sandbox, (routes) => {
    routes.get(routeOf(socialPaths.executionThesis), (c) => {
      const { person, origin } = ownViewerOf(sandbox, c);
      const { orderId, orderHash } = c.req.query();
      // Either name of the order will do, as both are compared with the same id.
      const own = ordersOf(sandbox, person).find(({ order }) => [orderId, orderHash].includes(order.id));
      const place = own && findToken(sandbox, own.order.tokenId);
      if (!own || !place) return done(c, { state: 'unavailable' });
      const { order } = own;
      const market = marketIn(place.market, origin);
      if (!isConfirmed(sandbox, order)) {
        // An order that is no longer live and has no fill will never have a trade. One that is
        // live, or filled with its receipt still to come, is pending, so the app can ask again.
        const isOver = order.filled <= 0 && order.status !== 'LIVE';
        return done(c, { state: isOver ? 'unavailable' : 'pending', market });
      }
      // The earlier post is looked up by order, so the app can lead to it instead of offering a
      // new draft.
      const post = findBySource(sandbox, person.id, sourceOf(own));
      return done(c, {
        state: post ? 'already_published' : 'ready',
        source: { contextId: contextIdOf(own) },
        thesis: {
          type: leaningOf(place.outcome, order.side),
          outcomeLabel: place.market.outcomes[place.outcome],
          entryPrice: priceOf(order),
        },
        market,
        position: positionsIn(sandbox, person, place.market)[0] ?? null,
        postId: post?.id ?? null,
      });
    });
    routes.get(routeOf(socialPaths.marketThesis), (c) => {
      const { person, origin } = ownViewerOf(sandbox, c);
      const { conditionId = '', slug = '', accountId } = c.req.query();
      // The condition id goes first, then the slug as that of a market, and last as that of an
      // event, of which the first market is taken.
      const market =
        findMarket(sandbox, conditionId) ?? findMarket(sandbox, slug) ?? findEvent(sandbox, slug)?.markets[0];
      if (market?.event.platform !== 'polymarket') return done(c, { state: 'unavailable' });
      const post = findBySource(sandbox, person.id, marketSource(market));
      // An earlier thesis goes before the block, just as in draftFrom, so the author still finds
      // it after the market has closed.
      return done(c, {
        state: post ? 'already_published' : isBlocked(market) ? 'blocked' : 'ready',
        market: marketIn(market, origin),
        position: positionsIn(sandbox, person, market, accountId)[0] ?? null,
        postId: post?.id ?? null,
      });
    });
    routes.post(routeOf(socialPaths.theses), async (c) => {
      const { person } = ownViewerOf(sandbox, c);
      return done(c, publish(person, await bodyOf(c)));
    });
  });
}
