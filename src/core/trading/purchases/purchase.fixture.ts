import type {
  PredictionPurchaseResult,
  PredictionPurchaseStatus,
  PredictionPurchaseTerms,
} from '@/core/predictions/purchases/purchaseRecords';
import type { PredictionPurchaseAttempt } from './purchaseAttempt';

/** For tests of the rules alone: the records of one $10 purchase. */

export const ORDER_HASH = `0x${'Ab'.repeat(32)}`;

export const termsWith = (changes: Partial<PredictionPurchaseTerms> = {}): PredictionPurchaseTerms => ({
  platform: 'polymarket',
  marketId: '0xmarket',
  outcome: 'YES',
  outcomeTokenId: '71',
  outcomeLabel: 'Yes',
  requestedNotionalUsd: '10',
  expectedShares: '20',
  maximumPrice: '0.5',
  venueFeeReserveUsd: '0.12',
  estimatedVenueFeeUsd: '0.08',
  feeBasis: 'published_curve',
  target: { kind: 'polymarket_fak', orderHash: ORDER_HASH, collateralUsd: '10', sharesAtLimit: '20' },
  funding: null,
  ...changes,
});

export const attemptWith = (changes: Partial<PredictionPurchaseAttempt> = {}): PredictionPurchaseAttempt => ({
  purchaseId: 'purchase-a',
  preparationId: 'preparation-a',
  executionExpiresAt: '2026-03-02T12:01:00.000Z',
  terms: termsWith(),
  ...changes,
});

export const resultWith = (changes: Partial<PredictionPurchaseResult> = {}): PredictionPurchaseResult => ({
  state: 'filled',
  filledShares: '20',
  filledNotionalUsd: '10',
  averagePrice: '0.5',
  orderId: 'order-1',
  settlement: 'confirmed',
  ...changes,
});

/** Filled and confirmed, unless changed. */
export const statusWith = (changes: Partial<PredictionPurchaseStatus> = {}): PredictionPurchaseStatus => ({
  ...attemptWith(),
  version: 'prediction-purchase-v1',
  state: 'filled',
  active: false,
  revision: 4,
  createdAt: '2026-03-02T12:00:00.000Z',
  updatedAt: '2026-03-02T12:00:05.000Z',
  nextAction: 'NONE',
  result: resultWith(),
  ...changes,
});
