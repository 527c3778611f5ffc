import { smallerOf, usdcNumber } from '@/core/hyperliquid/cash/usdc';
import type { PredictionCash } from '@/core/predictions/accounts/positionsAndCash';
import { getVenueCash } from '@/core/predictions/accounts/positionsAndCash';
import type { PredictionPurchaseTerms } from '@/core/predictions/purchases/purchaseRecords';
import { reviewUnits } from '@/core/trading/cash/reviewMoney';
import { findMostAmount, type KnownCosts } from '@/core/trading/purchases/mostAmount';

/** A one-click purchase costs more than its amount: the venue's fee, and moving cash between the two pockets. */

export function getMostPurchaseCost(terms: PredictionPurchaseTerms): number {
  const { target, requestedNotionalUsd, venueFeeReserveUsd, funding } = terms;
  const stake = target.kind === 'polymarket_fak' ? target.collateralUsd : requestedNotionalUsd;
  return Number(stake) + Number(venueFeeReserveUsd) + Number(funding?.impactUsd ?? 0);
}

/** What "Max" enters, in dollars. */
export function getPurchaseCeiling(cash: PredictionCash | undefined, known: KnownCosts): number {
  const total = reviewUnits(cash?.availableTotalUsd) ?? 0n;
  const atVenue = smallerOf(reviewUnits(getVenueCash(cash)) ?? 0n, total);
  return usdcNumber(findMostAmount({ atVenue, total }, known));
}

/** What an order can spend at once, in dollars. Nobody quotes its fee, which the venue takes on top. */
export const getOrderCeiling = (cash: number, price: number | undefined): number =>
  usdcNumber(findMostAmount({ atVenue: reviewUnits(cash.toFixed(6)) ?? 0n }, { price }));
