/*
 * Serves a wallet's holdings page by page and registers two levers that disturb those lists. A
 * request finds the holder, settles due redemptions, turns each holding into a record, sorts by
 * worth, cuts out the page and last of all removes fields. The count of pending shifts lives in
 * the sandbox's state: the lever raises it and later pages use it up.
 */
import { backend, numberOf } from '../../../api.ts';
import { addLever, field } from '../../../levers.ts';
import { defineState, type Sandbox } from '../../../sandbox.ts';
import { sortByWorth } from '../../../world/forms.ts';
import { withGaps } from '../../../world/gaps.ts';
import { eventImage } from '../../../world/markets/unified.ts';
import { isTrading, quoteOf } from '../../../world/markets/world.ts';
import { requireCaller } from '../../../world/people/people.ts';
import { isRedeemable, listHeld, steerLists, USUAL_LISTS } from '../../../world/venue/listings.ts';
import { payDueRedemptions } from '../../../world/venue/redemptions.ts';
import { holderAt, type Position, walletOf } from '../../../world/venue/venueAccount.ts';

const LARGEST_PAGE = 500;
const LAST_OFFSET = 10_000;

/** How many more times a list moves while somebody turns its pages. */
const shifts = defineState(() => ({ left: 0 }));

/** The next page after a first one begins with a position that the page before had already. */
export function shiftPositions(sandbox: Sandbox): void {
  // Runs add up: two of them shift two later pages.
  shifts(sandbox).left += 1;
}

/** What a wallet holds on the venue, the most valuable first. A decided position stays until it is redeemed. */
export function positions(sandbox: Sandbox): void {
  backend(sandbox, (routes) => {
    routes.get('/v1/predictions/positions', (c) => {
      const person = requireCaller(sandbox, c);
      const address = c.req.query('address');
      // Without an address the caller's own holdings are meant. The address may be somebody
      // else's, but the caller must be signed in either way.
      const holder = address ? holderAt(sandbox, address) : person.id;
      // An address without a holder gets an empty list, not an error.
      if (!holder) return c.json([]);
      payDueRedemptions(sandbox);
      const proxyWallet = walletOf(sandbox, holder);
      // Image addresses in the records are made absolute with the origin that the request came to.
      const { origin } = new URL(c.req.url);
      const asked = numberOf(c, 'offset', 0, LAST_OFFSET);
      // A first page has offset 0 and leaves the count alone, so the shift waits for a later page.
      const isShifted = asked > 0 && shifts(sandbox).left > 0;
      if (isShifted) shifts(sandbox).left -= 1;
      // Starting one earlier repeats a position: offset 100 becomes 99, which was the last entry
      // of a first page of 100.
      const offset = isShifted ? asked - 1 : asked;
      const held = listHeld(sandbox, holder).map((position) => ({
        proxyWallet,
        ...positionRecord(sandbox, position, origin),
        totalBought: exact(position.bought),
        realizedPnl: exact(position.realized),
      }));
      // The order matters here: sorting needs tokenId and value, and withoutSome may take either
      // away, so fields go after the page is cut.
      return c.json(
        sortByWorth(
          held,
          ({ tokenId }) => tokenId,
          ({ value }) => value,
        )
          .slice(offset, offset + numberOf(c, 'limit', 100, LARGEST_PAGE))
          .map(withoutSome),
      );
    });
  });

  addLever(sandbox, {
    path: '/positions/shift',
    name: 'Shift positions between pages',
    about:
      'The next time somebody reads a second page of positions, one of them has moved there from the first.',
    fields: {},
    run() {
      shiftPositions(sandbox);
      return { message: 'The next list of more than one page will shift.' };
    },
  });
  addLever(sandbox, {
    path: '/positions/lists',
    name: 'Steer the lists of positions',
    about:
      'From now on they hear later of trades, payouts and verdicts, or have lost bets among the closed ones.',
    fields: {
      lagMs: field.optional(field.number('Hear after (ms)', { example: '20000' })),
      lostIn: field.optional(field.oneOf('Lost bets are', ['held', 'closed', 'both'])),
      resolvedAfterMs: field.optional(field.number('Markets are resolved after (ms)', { example: '60000' })),
    },
    // A field left out returns to its usual value instead of keeping what an earlier run set, so
    // each run decides all three.
    run({
      lagMs = USUAL_LISTS.lagMs,
      lostIn = USUAL_LISTS.lostIn,
      resolvedAfterMs = USUAL_LISTS.resolvedAfterMs,
    }) {
      steerLists(sandbox, { lagMs, lostIn, resolvedAfterMs });
      return { message: 'The lists of positions are steered.' };
    },
  });
}

/**
 * Built on the return type of positionRecord, so a field added there reaches the list without a
 * change here.
 */
interface ListedPosition extends ReturnType<typeof positionRecord> {
  totalBought: number;
  /** What was earned by selling a part of it. */
  realizedPnl: number;
}

/** Any field can be missing. What says no is left out as often as what nobody knows. */
function withoutSome({ redeemable, closed, isNegRisk, ...position }: ListedPosition) {
  const known = {
    ...position,
    ...(redeemable && { redeemable }),
    ...(closed && { closed }),
    ...(isNegRisk && { isNegRisk }),
  };
  // The conditionId, size and the yes-or-no flags are not named in this table, so no gap is asked
  // for in them.
  const told = withGaps(known, position.tokenId, {
    tokenId: undefined,
    slug: undefined,
    eventSlug: undefined,
    eventId: undefined,
    marketTitle: undefined,
    eventTitle: undefined,
    outcome: undefined,
    outcomeIndex: undefined,
    avgPrice: undefined,
    initialValue: undefined,
    currentPrice: undefined,
    value: undefined,
    pnl: undefined,
    totalBought: undefined,
    realizedPnl: undefined,
    endDate: undefined,
    imageUrl: undefined,
  });
  // Something has to say which outcome it is.
  return told.tokenId ? told : { ...told, outcomeIndex: position.outcomeIndex };
}

/**
 * Rounds to six decimals, which removes floating-point residue: 0.1 + 0.2 becomes 0.3.
 */
const exact = (amount: number) => Number(amount.toFixed(6));

/** One position as the backend lists it. */
export function positionRecord(
  sandbox: Sandbox,
  { tokenId, place, shares, cost }: Pick<Position, 'tokenId' | 'place' | 'shares' | 'cost'>,
  origin: string,
) {
  const { market, outcome } = place;
  const { event } = market;
  const { price } = quoteOf(sandbox, market);
  // A quote is for the first outcome and the second is its complement: 0.62 on one side is 0.38 on
  // the other.
  const currentPrice = exact(outcome === 0 ? price : 1 - price);
  // The average divides by shares, so callers must pass more than zero. Value and pnl use the
  // rounded current price and so agree with the price listed beside them: 50 shares that cost 20,
  // at 0.62, give an average of 0.4, a value of 31 and a pnl of 11.
  return {
    tokenId,
    conditionId: market.conditionId,
    slug: market.slug,
    eventSlug: event.slug,
    eventId: event.id,
    marketTitle: market.question,
    eventTitle: event.title,
    outcome: market.outcomes[outcome],
    outcomeIndex: outcome,
    size: shares,
    avgPrice: exact(cost / shares),
    initialValue: exact(cost),
    currentPrice,
    value: exact(shares * currentPrice),
    pnl: exact(shares * currentPrice - cost),
    redeemable: isRedeemable(sandbox, { place }),
    closed: !isTrading(sandbox, market),
    endDate: new Date(event.endsAt).toISOString(),
    imageUrl: `${origin}${eventImage(event)}`,
    isNegRisk: market.negRisk,
    ...(event.odds.kind === 'game' && { sportsGameId: event.odds.game.gameId }),
  };
}
