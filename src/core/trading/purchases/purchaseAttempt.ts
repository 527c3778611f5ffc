import type {
  PredictionPurchaseStatus,
  PredictionPurchaseTerms,
} from '@/core/predictions/purchases/purchaseRecords';

/** What the buy screen knew, for the notice and the share card. */
export interface PurchaseDisplay {
  marketTitle: string;
  marketImageUrl?: string;
  outcomeLabel: string;
  /** The screen's switch for sharing after the fill. */
  enabled: boolean;
  shareAfterFill: boolean;
  /** Opens that screen again, with the same entry. */
  openAgain?: () => unknown;
}

/** An account's purchase that is on its way, or its last one. */
export interface PredictionPurchaseAttempt {
  purchaseId: string;
  preparationId: string;
  executionExpiresAt: string;
  terms: PredictionPurchaseTerms;
  /** Not saved: after a restart it is read again. */
  status?: PredictionPurchaseStatus;
  /** The person has been told how it ended. */
  notified?: boolean;
  shareAfterFill?: boolean;
  shareHandled?: boolean;
  /** Not saved, but for the names of the market and the outcome. */
  display?: PurchaseDisplay;
  /** Of a purchase from before a restart, whose terms know no more than the market's id. */
  marketTitle?: string;
  outcomeLabel?: string;
}

/** What this device is doing with a purchase right now. */
export type PurchasePhase = 'signing' | 'submitting';

/** The key under which a person's purchases are kept and take turns. */
export const purchaseAccount = (userId: string | number, walletAddress: string): string =>
  JSON.stringify([String(userId), walletAddress.toLowerCase()]);

/** No other purchase may start until this one's outcome is known. */
export const purchaseIsBlocking = (attempt: PredictionPurchaseAttempt | undefined): boolean =>
  attempt !== undefined && (attempt.status?.active ?? true);

/** A late or repeated status never undoes a newer one. */
export function preferPurchase(
  current: PredictionPurchaseStatus | undefined,
  incoming: PredictionPurchaseStatus,
): PredictionPurchaseStatus {
  return current?.purchaseId === incoming.purchaseId && current.revision >= incoming.revision
    ? current
    : incoming;
}

export const isFill = ({ state }: PredictionPurchaseStatus): boolean =>
  state === 'filled' || state === 'partially_filled';

export const isConfirmedFill = (status: PredictionPurchaseStatus): boolean =>
  isFill(status) && status.result?.settlement === 'confirmed';
