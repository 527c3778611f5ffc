import type { PredictionCash } from '@/core/predictions/accounts/positionsAndCash';
import type { PredictionPurchaseTerms } from '@/core/predictions/purchases/purchaseRecords';
import { reviewUnits } from '@/core/trading/cash/reviewMoney';
import { floorToCents } from './tradeSizing';

/** What a one-click purchase says of itself. */

export const getQuotedHip4Shares = ({ target, expectedShares }: PredictionPurchaseTerms): string =>
  target.kind === 'hip4_ioc' ? target.shares : expectedShares;

/** Only a quote tells what it costs to move cash between the pockets. "Max" leaves this much for it. */
const TRANSFER_ALLOWANCE = 10_000_000n;

/** The largest amount that the cash surely pays for, in review units. */
export function getHip4PurchaseCeiling(cash: PredictionCash | undefined): bigint {
  const total = reviewUnits(cash?.availableTotalUsd) ?? 0n;
  const pocket = cash?.pockets.find((one) => one.pocket === 'hyperliquid_owner_usdc');
  const atVenue = reviewUnits(pocket?.availableUsd) ?? 0n;
  const withTransfer = total - TRANSFER_ALLOWANCE;
  return floorToCents(atVenue > withTransfer ? atVenue : withTransfer);
}
