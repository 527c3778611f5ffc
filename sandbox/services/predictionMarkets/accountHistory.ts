/*
 * Tells what a wallet did on the venue in three lists, and adds two levers that give a person past
 * calls. The three routes share page, which checks the caller, pays due redemptions, finds the
 * holder of the wallet, cuts the page and puts the wallet on each row. A route only supplies the
 * function that builds its rows. That function builds the whole list before the page is cut, so an
 * offset counts rows that have already passed the route's filters.
 */
import type { Context } from 'hono';
import { predictionMarketPaths as paths } from '../../../src/core/backendPaths.ts';
import { backend, type Json, numberOf } from '../../api.ts';
import { addLever, field } from '../../levers.ts';
import type { Sandbox } from '../../sandbox.ts';
import { withGaps } from '../../world/gaps.ts';
import type { WorldMarket } from '../../world/markets/catalogue/worldModel.ts';
import { eventImage } from '../../world/markets/unified.ts';
import { findToken } from '../../world/markets/world.ts';
import { personByEmail, requireCaller } from '../../world/people/people.ts';
import { listClosed } from '../../world/venue/listings.ts';
import { giveClosedWinner, givePastCalls } from '../../world/venue/pastCalls.ts';
import { payDueRedemptions } from '../../world/venue/redemptions.ts';
import { type Fill, holderAt, venueAccountOf, walletOf } from '../../world/venue/venueAccount.ts';

const LARGEST_PAGE = 500;
const LAST_OFFSET = 10_000;

/**
 * Handed to withGaps with each row. A field that is undefined is left out of the JSON altogether,
 * which is not the same as null.
 */
const HISTORY_GAPS: Json = {
  title: undefined,
  slug: undefined,
  eventSlug: undefined,
  icon: undefined,
  outcome: undefined,
  isCombo: undefined,
};

/** What a wallet on the venue did, the latest first. Anybody who is signed in may ask for any wallet. */
export function accountHistory(sandbox: Sandbox): void {
  /** A page of what `list` tells of the wallet; one that never traded has no history. */
  const page = (c: Context, list: (holder: string) => Json[]) => {
    requireCaller(sandbox, c);
    // Has to run before the list is built, so that a redemption due by now can already show in
    // this answer.
    payDueRedemptions(sandbox);
    const holder = holderAt(sandbox, c.req.query('user') ?? '');
    if (!holder) return c.json([]);
    const offset = numberOf(c, 'offset', 0, LAST_OFFSET);
    // Offset 100 with limit 50 gives rows 100 to 149, counted from 0. An offset past the end gives
    // an empty page, not an error.
    const rows = list(holder).slice(offset, offset + numberOf(c, 'limit', 50, LARGEST_PAGE));
    const proxyWallet = walletOf(sandbox, holder);
    return c.json(
      rows.map((row) =>
        withGaps({ proxyWallet, ...row }, `${row.transactionHash ?? row.asset}`, HISTORY_GAPS),
      ),
    );
  };
  const nameOf = (market: WorldMarket, { req }: Context) => ({
    conditionId: market.conditionId,
    title: market.question,
    slug: market.slug,
    eventSlug: market.event.slug,
    icon: `${new URL(req.url).origin}${eventImage(market.event)}`,
  });
  // The filter makes a new array, so reverse does not turn the account's own fills around. The
  // result is the latest first only as long as fills are stored in the order they happened.
  const fillsOf = (holder: string) =>
    venueAccountOf(sandbox, holder)
      .fills.filter(({ isMove }) => !isMove)
      .reverse();
  const fillRecord = (c: Context) => (fill: Fill) => {
    // A token without a known place still gives a row: it lacks title, slugs, icon and outcome but
    // keeps its amounts, time and hash.
    const place = findToken(sandbox, fill.tokenId);
    // A redemption has the type REDEEM and no side; other fills are a TRADE with their side. The
    // cash size is shares times price, so 12.5 shares at 0.37 give 4.625, and the time goes from
    // milliseconds to whole seconds.
    return {
      ...(place && { ...nameOf(place.market, c), outcome: place.market.outcomes[place.outcome] }),
      type: fill.side === 'REDEEM' ? 'REDEEM' : 'TRADE',
      ...(fill.side !== 'REDEEM' && { side: fill.side }),
      asset: fill.tokenId,
      size: fill.shares,
      usdcSize: Number((fill.shares * fill.price).toFixed(6)),
      price: fill.price,
      timestamp: Math.floor(fill.at / 1000),
      transactionHash: fill.hash,
      isCombo: false,
    };
  };

  backend(sandbox, (routes) => {
    routes.get(paths.activity, (c) => page(c, (holder) => fillsOf(holder).map(fillRecord(c))));
    routes.get(paths.trades, (c) =>
      page(c, (holder) =>
        fillsOf(holder)
          .filter(({ side }) => side !== 'REDEEM')
          // What others took from resting orders is listed on request only.
          .filter(({ taker }) => !taker || c.req.query('takerOnly') === 'false')
          .map(fillRecord(c)),
      ),
    );
    // The average price is the money spent over the shares bought: 7.40 spent on 20 shares gives
    // 0.37.
    routes.get(paths.closedPositions, (c) =>
      page(c, (holder) =>
        listClosed(sandbox, holder).map(
          ({ tokenId, place: { market, outcome }, spent, bought, realized, lastAt }) => ({
            ...nameOf(market, c),
            asset: tokenId,
            outcome: market.outcomes[outcome],
            avgPrice: spent / bought,
            totalBought: bought,
            realizedPnl: Number(realized.toFixed(6)),
            timestamp: Math.floor(lastAt / 1000),
          }),
        ),
      ),
    );
  });

  addLever(sandbox, {
    path: '/past-calls',
    name: 'Give past calls',
    about: 'Gives a person calls that closed over the last three months: won, lost and sold early.',
    fields: {
      email: field.email('Person'),
      count: field.optional(field.number('How many', { example: '120' })),
    },
    run({ email, count = 120 }) {
      givePastCalls(sandbox, personByEmail(sandbox, email).person.id, count);
      return { message: `${email} has ${count} past calls.` };
    },
  });

  // The amount follows from the price: a winning share pays $1 and cost 37¢, so each gains 63¢,
  // and 33.333333 of them make $21.00 after rounding.
  addLever(sandbox, {
    path: '/past-calls/winner',
    name: 'Give a closed winner',
    about: 'Gives a person one call that won and was collected: 33.333333 shares at 37¢, $21.00 realized.',
    fields: { email: field.email('Person') },
    run({ email }) {
      const { question } = giveClosedWinner(sandbox, personByEmail(sandbox, email).person.id);
      return { message: `${email} was right about "${question}".` };
    },
  });
}
