import type {
  OutcomeSide,
  PredictionPurchasePreparation,
  PurchaseFunding,
} from '@/core/predictions/purchases/purchaseRecords';

const PRICES = {
  YES: { expected: 0.5, maximum: 0.52 },
  NO: { expected: 0.4, maximum: 0.42 },
};

/** Cash that comes over from Hyperliquid first. */
const FUNDING: PurchaseFunding = {
  sourcePocket: 'hyperliquid_owner_usdc',
  targetPocket: 'polymarket_managed_pusd',
  debitUsd: '5.20',
  minimumCreditUsd: '5',
  explicitFeesUsd: '0.05',
  impactUsd: '0.20',
};

/** What the backend answers before a purchase, with nothing to sign. It expires as a real one does. */
export function createPolymarketPreparationFixture(
  amount: number,
  outcome: OutcomeSide,
  isFunded = false,
): PredictionPurchasePreparation {
  const { expected, maximum } = PRICES[outcome];
  const now = Date.now();
  return {
    version: 'prediction-purchase-preparation-v1',
    purchaseId: 'preview-purchase',
    preparationId: 'preview-preparation',
    expiresAt: new Date(now + 60_000).toISOString(),
    executionExpiresAt: new Date(now + 90_000).toISOString(),
    authorizations: [],
    terms: {
      platform: 'polymarket',
      marketId: 'preview',
      outcome,
      requestedNotionalUsd: String(amount),
      expectedShares: String(amount / expected),
      maximumPrice: String(maximum),
      estimatedVenueFeeUsd: String(amount / 100),
      venueFeeReserveUsd: '0.30',
      feeBasis: 'published_curve',
      target: {
        kind: 'polymarket_fak',
        orderHash: 'preview',
        collateralUsd: String(amount),
        sharesAtLimit: String(amount / maximum),
      },
      funding: isFunded ? FUNDING : null,
    },
  };
}
