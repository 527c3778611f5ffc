import { digest, type Json, Refusal } from '../../../api.ts';
import { defineState, type Sandbox } from '../../../sandbox.ts';
import type { WorldMarket } from '../../../world/markets/catalogue/worldModel.ts';
import { tradingQuote } from '../../../world/markets/quotes.ts';
import { allEvents, isTrading } from '../../../world/markets/world.ts';
import { steering } from '../../../world/money/steering.ts';
import { firstSteps } from '../../../world/people/firstSteps.ts';
import { venueAccountOf } from '../../../world/venue/venueAccount.ts';
import { usualLimit } from './purchaseOffers.ts';

/** The first bet that is on the house: who gets it, on which markets, at what price. */

export const WELCOME_MISHAPS = ['no-markets', 'worse-price'] as const;

/** "worse-price" counts for the next purchase only, so that a fresh review can be bought. */
export const welcomeSteering = defineState(() => ({
  mishap: null as (typeof WELCOME_MISHAPS)[number] | null,
}));

/** Apps that know of the larger budget say so; others get one dollar. */
export const BUDGET = { budgetUsd: '1.10', notionalUsd: '1.05' };

/** With these a purchase has ended without a share, and what was set aside for it is there for another. */
const ENDS_WITHOUT_SHARES: readonly string[] = ['unfilled', 'needs_requote', 'refunded', 'failed'];

/** `earlier` are the states of the sponsored purchases that the person has had. */
export const isWelcome = (sandbox: Sandbox, personId: string, earlier: readonly string[]): boolean =>
  firstSteps(sandbox).areDue &&
  venueAccountOf(sandbox, personId).fills.length === 0 &&
  earlier.every((state) => ENDS_WITHOUT_SHARES.includes(state));

/** Prices are quoted anew once a minute. */
const SLOT = 60_000;
const slotStart = (sandbox: Sandbox) => Math.floor(sandbox.now() / SLOT) * SLOT;

/** In that minute the market moves further than between a usual review and its purchase. */
const highestPrice = (price: number) => Math.min(Number((usualLimit(price) + 0.03).toFixed(2)), 0.99);

export function welcomeOutcome(sandbox: Sandbox, market: WorldMarket, index: 0 | 1, terms: Json) {
  const slot = slotStart(sandbox);
  const { bid, ask } = tradingQuote(market, slot);
  const price = Number((index === 0 ? (ask ?? 0.5) : 1 - (bid ?? 0.5)).toFixed(3));
  const shares = (Math.floor((Number(terms.notionalUsd) / price) * 100) / 100).toString();
  return {
    index,
    label: market.outcomes[index],
    tokenId: market.tokenIds[index],
    quoteId: digest('welcome quote', market.id, index, slot, terms).slice(0, 24),
    expiresAt: new Date(sandbox.now() + steering(sandbox).preparationMs).toISOString(),
    ...(terms.budgetUsd !== undefined && { budgetUsd: terms.budgetUsd, notionalUsd: terms.notionalUsd }),
    maximumPrice: String(highestPrice(price)),
    averagePrice: String(price),
    expectedShares: shares,
    payoutIfCorrectUsd: shares,
    estimatedFeesUsd: '0.02',
    feeReserveUsd: '0.05',
    requiredCollateralUsd: terms.budgetUsd === undefined ? '1.05' : '1.10',
  };
}

/** The ten most traded questions that are still open and not yet as good as decided. */
export function welcomeMarkets(sandbox: Sandbox): WorldMarket[] {
  if (welcomeSteering(sandbox).mishap === 'no-markets') return [];
  return allEvents(sandbox)
    .filter(
      ({ platform, odds, endsAt }) =>
        platform === 'polymarket' && odds.kind !== 'round' && endsAt > sandbox.now() + 86_400_000,
    )
    .sort((one, other) => other.volume24h - one.volume24h)
    .flatMap(({ markets }) => markets.slice(0, 1))
    .filter((market) => {
      const { price } = tradingQuote(market, slotStart(sandbox));
      return isTrading(sandbox, market) && price > 0.1 && price < 0.9;
    })
    .slice(0, 10);
}

export function needReviewedPrice(sandbox: Sandbox): void {
  const disturbed = welcomeSteering(sandbox);
  if (disturbed.mishap !== 'worse-price') return;
  disturbed.mishap = null;
  throw new Refusal(422, 'PREDICTION_PRICE_BOUND_INVALID', 'The market has left the reviewed price.');
}
