import { observePrivateChanges } from '@/core/realtime/privateChanges';

const CHANGE = { type: 'PREDICTION_PURCHASE_CHANGED', idField: 'purchaseId', mostRemembered: 100 };

/** Calls `onChange` whenever a purchase may have moved on. Returns what stops it. */
export const observePurchaseUpdates = (
  onChange: () => void,
  onLive: (isLive: boolean) => void,
): (() => void) => observePrivateChanges(CHANGE, onChange, onLive);
