/*
 * Turns the body of a purchase request into checked values, or refuses it with a status and a
 * code. Amount and place are read first; `wishOf` then takes them together with the ids and the
 * expiry, checks the account and the book, and returns the wish from which an offer is made.
 * `needFundingSource` comes last, since it needs the terms of the finished offer. No cash is
 * reserved at this point.
 */
import { digest, type Json, needText, notFound, Refusal } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { findMarket, findToken, isTrading, type TokenPlace } from '../../../world/markets/world.ts';
import { addressesOf } from '../../../world/money/holdings.ts';
import { cashOf, MICRO, microOf } from '../../../world/money/pockets.ts';
import { steering } from '../../../world/money/steering.ts';
import type { Person } from '../../../world/people/people.ts';
import { needPurchaseAllowed } from '../../../world/venue/orderTickets.ts';
import { venueAccountOf } from '../../../world/venue/venueAccount.ts';
import { type Offer, type Wish, walkBook } from './purchaseOffers.ts';

/** What a request for a purchase asks for, and why it may be refused. The app chooses its advice by these codes. */

export function amountOf(body: Json): bigint {
  const amount = microOf(body.amountUsd);
  if (amount === undefined) throw new Refusal(422, 'INVALID_REQUEST', 'amountUsd is not an amount.');
  // Amounts count millionths of a dollar, so 0.99 is 990000 and is refused, while exactly 1
  // passes.
  if (amount < MICRO)
    throw new Refusal(422, 'PREDICTION_NOTIONAL_TOO_SMALL', 'A purchase is at least 1 dollar.');
  return amount;
}

/** The outcome that a request means: a token on Polymarket, a side on Hyperliquid. */
export function placeOf(sandbox: Sandbox, body: Json): TokenPlace {
  const market = findMarket(sandbox, needText(body, 'marketId'));
  if (!market) throw notFound('This market');
  if (!isTrading(sandbox, market)) {
    throw new Refusal(422, 'PREDICTION_MARKET_UNAVAILABLE', 'This market no longer takes orders.');
  }
  // Anything but NO, even a missing outcome, means side 0.
  if (body.platform === 'hyperliquid') return { market, outcome: body.outcome === 'NO' ? 1 : 0 };
  if (!body.outcomeTokenId) throw new Refusal(422, 'PREDICTION_OUTCOME_TOKEN_REQUIRED', 'Name the outcome.');
  const place = findToken(sandbox, needText(body, 'outcomeTokenId'));
  // An unknown token has no place and fails here as well. The comparison is by identity, so both
  // lookups must hand out the same market object.
  if (place?.market !== market) {
    throw new Refusal(422, 'PREDICTION_OUTCOME_MISMATCH', 'This outcome is not part of the market.');
  }
  return place;
}

function highestPriceOf({ maxOrderPrice }: Json): number {
  if (maxOrderPrice === undefined) {
    throw new Refusal(422, 'PREDICTION_PRICE_BOUND_REQUIRED', 'Name the most that a share may cost.');
  }
  const price = Number(maxOrderPrice);
  // Both ends are excluded. Text that is no number becomes NaN, fails both comparisons and is
  // refused below.
  if (price > 0 && price < 1) return price;
  throw new Refusal(422, 'PREDICTION_PRICE_BOUND_INVALID', 'A price limit lies between 0 and 1.');
}

type Known = Pick<Wish, 'purchaseId' | 'preparationId' | 'place' | 'amount' | 'sponsored' | 'expiresAt'>;

export function wishOf(sandbox: Sandbox, person: Person, body: Json, known: Known): Wish {
  if (known.place.market.event.platform !== 'hyperliquid') {
    needPurchaseAllowed(sandbox, person);
    const { isAuthorized, isDeployed, isApproved } = venueAccountOf(sandbox, person.id);
    if (!(isAuthorized && isDeployed && isApproved)) {
      throw new Refusal(409, 'PURCHASE_SIGNER_NOT_READY', 'Set up your prediction account first.');
    }
  }
  // A sponsored purchase needs no limit from the app, and the trial walk through the book then has
  // none either.
  const highestPrice = known.sponsored ? undefined : highestPriceOf(body);
  if (walkBook(sandbox, known.place, known.amount, highestPrice).bought === 0) {
    throw new Refusal(422, 'PREDICTION_LIQUIDITY_UNAVAILABLE', 'Nobody sells within this price.');
  }
  return asSteered(sandbox, {
    ...known,
    marketId: needText(body, 'marketId'),
    highestPrice,
    ...(typeof body.agentAddress === 'string' && { agentAddress: body.agentAddress }),
    allowSetup: body.allowHip4Setup === true,
    wallets: addressesOf(sandbox, person.id),
  });
}

/**
 * Spoils the wish if steering says so. This happens after the checks have passed on the real one,
 * so the offer can differ from what was asked for. Each case makes a copy, and the caller's place
 * stays as it was.
 */
function asSteered(sandbox: Sandbox, wish: Wish): Wish {
  const stranger = (kind: string) => `0x${digest('stranger', kind).slice(0, 40)}`;
  switch (steering(sandbox).misprepares) {
    case 'outcome':
      return { ...wish, place: { ...wish.place, outcome: wish.place.outcome === 0 ? 1 : 0 } };
    case 'amount':
      return { ...wish, amount: wish.amount + MICRO };
    case 'wallet':
      return { ...wish, wallets: { evm: stranger('owner'), venue: stranger('venue') } };
    default:
      return wish;
  }
}

/** What one pocket lacks, the other must have. */
export function needFundingSource(sandbox: Sandbox, personId: string, { terms }: Offer): void {
  if (!terms.funding) return;
  // The pocket that pays is the one opposite the platform that is bought on.
  const source = cashOf(sandbox, personId)[terms.platform === 'polymarket' ? 'hyperliquid' : 'polymarket'];
  if (source.free < (microOf(terms.funding.debitUsd) ?? 0n)) {
    throw new Refusal(
      422,
      'PREDICTION_SOURCE_CASH_INSUFFICIENT',
      'There is not enough cash for this purchase.',
    );
  }
}
