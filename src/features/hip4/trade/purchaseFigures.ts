import { smallerOf } from '@/core/hyperliquid/cash/usdc';
import type { PredictionCash } from '@/core/predictions/accounts/positionsAndCash';
import type {
  PredictionPurchasePreparation,
  PredictionPurchaseTerms,
} from '@/core/predictions/purchases/purchaseRecords';
import { reviewUnits } from '@/core/trading/cash/reviewMoney';
import { findMostAmount, type KnownCosts } from '@/core/trading/purchases/mostAmount';
import type { Hip4Level } from './tradeSizing';

/** What a one-click purchase says of itself. */

export const getQuotedHip4Shares = ({ target, expectedShares }: PredictionPurchaseTerms): string =>
  target.kind === 'hip4_ioc' ? target.shares : expectedShares;

/** The quote as far as there are offers for it: what nobody sells is not bought. */
export function limitToOffers(
  quote: PredictionPurchasePreparation,
  asks: readonly Hip4Level[],
): PredictionPurchasePreparation {
  const { target, maximumPrice } = quote.terms;
  const limit = reviewUnits(maximumPrice);
  if (target.kind !== 'hip4_ioc' || !limit || asks.length === 0) return quote;
  // Whole shares, also where they are written as "41.00".
  const offered = asks.reduce((sum, { price, size }) => (price <= limit ? sum + size : sum), 0n);
  if (Number(offered) >= Number(target.shares)) return quote;
  return { ...quote, terms: { ...quote.terms, target: { ...target, shares: String(offered) } } };
}

/** What "Max" enters, in review units. The exchange takes no fee of an outcome, but moving cash there costs something. */
export function getHip4PurchaseCeiling(cash: PredictionCash | undefined, known: KnownCosts): bigint {
  const total = reviewUnits(cash?.availableTotalUsd) ?? 0n;
  const pocket = cash?.pockets.find((one) => one.pocket === 'hyperliquid_owner_usdc');
  return findMostAmount({ atVenue: smallerOf(reviewUnits(pocket?.availableUsd) ?? 0n, total), total }, known);
}
