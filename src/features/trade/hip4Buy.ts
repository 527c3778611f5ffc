import type { Hip4Side } from '@/core/hyperliquid/outcomes/codec';
import { createInputActionStore } from '@/frame/inputActions/inputActionStore';
import { haptics } from '@/ui/haptics';

/** What a card, the event screen or a position hands over when somebody trades one side of an outcome. */
export interface Hip4BuyInputActionPayload {
  /** The market's title. */
  eventTitle: string;
  outcomeId: number;
  /** The side that the entry starts on. */
  side: Hip4Side;
  action: 'buy' | 'sell';
  quoteAsset: string;
  /** As last known, from 0 to 1; NaN when they are not. */
  yesPrice: number;
  noPrice: number;
  /** YES first. */
  sideNames: readonly [string, string];
  yesCoin: string;
  noCoin: string;
  initialOrderType?: 'market' | 'limit';
  initialLimitPrice?: number;
}

const trades = createInputActionStore<Hip4BuyInputActionPayload>(
  'hip4-buy',
  '/input-action/hip4-buy/[modalId]',
);

export const useHip4BuyInputActionStore = trades.useStore;
/** Stores a payload without showing it. */
export const presentHip4BuyInputActionPayload = trades.present;
export const clearHip4BuyInputActionPayload = trades.clearPayload;
export const useHip4BuyInputActionPayload = trades.usePayload;

export const getHip4BuyInputActionPayload = (modalId?: string): Hip4BuyInputActionPayload | undefined =>
  modalId ? trades.useStore.getState().payloads.get(modalId) : undefined;

export const clearAllHip4BuyInputActionPayloads = (): void => trades.useStore.getState().clearAll();

/** Opens the entry for buying or selling an outcome's side, and returns its id. */
export function openHip4BuyInputAction(payload: Hip4BuyInputActionPayload, modalId?: string): string {
  haptics.sheet();
  return trades.open(payload, modalId);
}
