import { floorToCents } from '@/core/cents';
import type { PredictionCash } from '@/core/predictions/accounts/positionsAndCash';
import { getVenueCash } from '@/core/predictions/accounts/positionsAndCash';
import type { PredictionPurchaseTerms } from '@/core/predictions/purchases/purchaseRecords';

/** A one-click purchase costs more than its amount: the venue's fee, and moving cash between the two pockets. */

export function getMostPurchaseCost(terms: PredictionPurchaseTerms): number {
  const { target, requestedNotionalUsd, venueFeeReserveUsd, funding } = terms;
  const stake = target.kind === 'polymarket_fak' ? target.collateralUsd : requestedNotionalUsd;
  return Number(stake) + Number(venueFeeReserveUsd) + Number(funding?.impactUsd ?? 0);
}

/** Only a quote tells the real costs, and there is no quote without an amount: "Max" leaves this much for them. */
const FEE_ALLOWANCE = 0.02;
const TRANSFER_ALLOWANCE_USD = 0.1;

/** The largest amount that leaves room for a purchase's costs. */
export function getPurchaseCeiling(cash: PredictionCash | undefined): number {
  const total = Number(cash?.availableTotalUsd ?? 0);
  const atVenue = Math.min(Number(getVenueCash(cash) ?? 0), total);
  return floorToCents(Math.max(atVenue, total - TRANSFER_ALLOWANCE_USD) / (1 + FEE_ALLOWANCE));
}
