/*
 * Serves the offer, the choice of markets and the review of a first prediction that costs the
 * person nothing. `offerFor` decides who is eligible, `list` and `review` build their answers from
 * the same market records, and a request header selects the terms for all of them. No purchase is
 * stored by these routes: after the review, the purchase service prepares and executes it. The
 * preview routes show the same markets and review without asking for eligibility, and two levers
 * set and clear the mishap kept in the sandbox's state.
 */
import type { Context } from 'hono';
import { backend, bodyOf, type Json, notFound, Refusal } from '../../../api.ts';
import { addLever, field } from '../../../levers.ts';
import type { Sandbox } from '../../../sandbox.ts';
import type { WorldMarket } from '../../../world/markets/catalogue/worldModel.ts';
import { eventImage } from '../../../world/markets/unified.ts';
import { addressesOf } from '../../../world/money/holdings.ts';
import { type Person, requireCaller } from '../../../world/people/people.ts';
import { sponsoredStates } from './purchases.ts';
import {
  BUDGET,
  isWelcome,
  WELCOME_MISHAPS,
  welcomeMarkets,
  welcomeOutcome,
  welcomeSteering,
} from './welcomeOffers.ts';

/** The first bet that is on the house, up to its review. It is bought as any purchase is. */
export function welcome(sandbox: Sandbox): void {
  const accountOf = (person: Person) => {
    const { evm, venue } = addressesOf(sandbox, person.id);
    // Lower-cased, so that the id does not depend on how the address is written; `review` compares
    // it exactly.
    return { owner: evm, address: venue, accountId: `managed:${venue.toLowerCase()}` };
  };
  // Without the matching header there is no `budgetUsd`, and its absence carries on into the
  // outcomes and the order type. At a price of 0.40, the larger terms of 1.05 dollars give 2.62
  // shares, and those of 1 dollar give 2.5.
  const termsFor = (c: Context): Json => {
    const isBudgeted = c.req.header('x-nuvra-welcome-budget') === BUDGET.budgetUsd;
    return { ...(isBudgeted ? BUDGET : { notionalUsd: '1' }), userPaymentUsd: '0', feesCovered: true };
  };
  const offerFor = (c: Context, person: Person): Json => {
    // Reading the states also moves those purchases on, so the offer takes account of one that has
    // just ended.
    const earlier = sponsoredStates(sandbox, person.id);
    if (!isWelcome(sandbox, person.id, earlier)) return { eligible: false };
    return {
      eligible: true,
      account: accountOf(person),
      campaignId: 'first-prediction',
      policyVersion: 3,
      terms: termsFor(c),
      // An order that found no seller leaves the money in their account.
      ...(earlier.length > 0 && { remainingCreditUsd: BUDGET.budgetUsd }),
    };
  };

  // The outcomes stand in the order of their index, which `review` relies on to pick one.
  const marketRecord = (c: Context, market: WorldMarket) => {
    const terms = termsFor(c);
    return {
      platform: 'polymarket',
      marketId: market.conditionId,
      question: market.question,
      description: market.event.description,
      resolutionSource: null,
      imageUrl: `${new URL(c.req.url).origin}${eventImage(market.event)}`,
      closesAt: new Date(market.event.endsAt).toISOString(),
      volume24h: market.event.volume24h,
      outcomes: [
        welcomeOutcome(sandbox, market, 0, terms),
        welcomeOutcome(sandbox, market, 1, terms),
      ] as const,
    };
  };
  const list = (c: Context) => ({
    rankedBy: 'volume24h',
    markets: welcomeMarkets(sandbox).map((market) => marketRecord(c, market)),
  });

  // Prices, shares and expiry are worked out anew for the answer; from the body only account,
  // market and outcome are read.
  const review = async (c: Context, person: Person): Promise<Json> => {
    const { accountId, marketId, outcomeIndex } = await bodyOf(c);
    const account = accountOf(person);
    if (accountId !== account.accountId) throw notFound('This account');
    // Searched among the markets on offer now, so one that has dropped out of the list since is no
    // longer found.
    const market = welcomeMarkets(sandbox).find(
      ({ conditionId }) => conditionId === String(marketId).toLowerCase(),
    );
    // Strictly the numbers 0 and 1; an index sent as text is refused.
    if (!market || (outcomeIndex !== 0 && outcomeIndex !== 1)) throw notFound('This market');
    const terms = termsFor(c);
    const record = marketRecord(c, market);
    // What identifies the outcome and the quote is split off; the rest, prices and fees among
    // them, joins the terms.
    const { index, label, tokenId, quoteId, expiresAt, ...economics } = record.outcomes[outcomeIndex];
    // Without a budget the order has to fill whole or not at all (FOK); with one it may also fill
    // in part (FAK).
    return {
      version: 'first-prediction-review-v1',
      orderType: terms.budgetUsd === undefined ? 'FOK' : 'FAK',
      expiresAt,
      quoteId,
      account,
      market: record,
      terms: { ...terms, ...economics },
      outcome: { index, tokenId, label },
    };
  };

  backend(sandbox, (routes) => {
    const path = '/v1/predictions/first-prediction';
    routes.get(`${path}/offer`, (c) => c.json(offerFor(c, requireCaller(sandbox, c))));
    routes.get(`${path}/markets`, (c) => {
      const offer = offerFor(c, requireCaller(sandbox, c));
      // Whoever is not eligible gets the bare refusal of the offer, without markets.
      return c.json(offer.eligible ? { ...offer, ...list(c) } : offer);
    });
    routes.post(`${path}/prepare`, async (c) => {
      const person = requireCaller(sandbox, c);
      // Eligibility is settled before the body is read. Despite the path, this reserves no cash
      // and starts no purchase.
      const { eligible, campaignId, policyVersion } = offerFor(c, person);
      if (!eligible) throw new Refusal(403, 'NOT_ELIGIBLE', 'Your first prediction has been made already.');
      return c.json({ ...(await review(c, person)), campaignId, policyVersion });
    });

    // A look at the same screens that can never become an order.
    const preview = '/admin/first-prediction/preview';
    // Needs a known caller, but not one who is still eligible.
    routes.get(`${preview}/markets`, (c) => {
      const account = accountOf(requireCaller(sandbox, c));
      return c.json({ readOnly: true, account, ...list(c) });
    });
    routes.post(`${preview}/prepare`, async (c) =>
      c.json({ ...(await review(c, requireCaller(sandbox, c))), readOnly: true }),
    );
  });

  addLever(sandbox, {
    path: '/welcome',
    name: 'Disturb the first prediction',
    about: 'There is nothing to choose from, or the next purchase is refused because its price has changed.',
    fields: { mishap: field.oneOf('Mishap', WELCOME_MISHAPS) },
    // `no-markets` stays until it is replaced or cleared, while `worse-price` clears itself with
    // the sponsored purchase that it refuses.
    run({ mishap }) {
      welcomeSteering(sandbox).mishap = mishap;
      return { message: `First predictions: ${mishap}.` };
    },
  });
  addLever(sandbox, {
    path: '/welcome',
    method: 'DELETE',
    name: 'Let first predictions go as usual',
    about: 'Ends that.',
    fields: {},
    // With null neither mishap applies; a `worse-price` not yet used up is dropped as well.
    run() {
      welcomeSteering(sandbox).mishap = null;
      return { message: 'First predictions go as usual.' };
    },
  });
}
