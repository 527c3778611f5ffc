import { messageOf } from '@/core/errorMessage';
import { tellOnlyEnd } from '../orders/ordersOnScreen';
import { getBlockchainErrorMessage, parseBlockchainError } from './blockchainErrors';
import { getPredictionToastPresentation, type PredictionToastOptions } from './toastPresentation';

/** The toasts of orders, trades and collected winnings. They can be shown from anywhere. */

/** `duration` is in milliseconds, or Infinity. */
type DrawToast = (options: PredictionToastOptions, duration: number) => void;

let draw: DrawToast | undefined;

/** The core cannot draw: the shell hands it the view. Until then toasts are dropped. */
export function providePredictionToasts(drawToast: DrawToast): void {
  draw = drawToast;
}

const SHOWN_MS = 5000;
/** More than this cannot be read in that time. */
const LONGEST_PASSING_TEXT = 160;

export function showPredictionToast(options: PredictionToastOptions): void {
  const presentation = getPredictionToastPresentation(options);
  if (!presentation) return;
  const { title = '', detail = '' } = presentation;
  draw?.(options, `${title} ${detail}`.length > LONGEST_PASSING_TEXT ? Number.POSITIVE_INFINITY : SHOWN_MS);
}

type Side = PredictionToastOptions['side'];

export const showTradeMatchedToast = (outcome?: string, side?: Side, price?: number, size?: number) =>
  showPredictionToast({ type: 'trade-matched', outcome, side, price, size });

export const showTradeConfirmedToast = (outcome?: string, side?: Side, price?: number, size?: number) =>
  showPredictionToast({ type: 'trade-confirmed', outcome, side, price, size });

export const showTradeFailedToast = (description?: string) =>
  showPredictionToast({ type: 'trade-failed', description });

export const showPredictionOrderPlacedToast = (outcome?: string, side?: Side, price?: number) =>
  showPredictionToast({ type: 'order-placed', outcome, side, price });

export const showPredictionOrderCancelledToast = (outcome?: string) =>
  showPredictionToast({ type: 'order-cancelled', outcome });

export const showPredictionOrderFilledToast = (outcome?: string, price?: number) =>
  showPredictionToast({ type: 'order-filled', outcome, price });

export const showPositionRedeemedToast = (eventTitle?: string) =>
  showPredictionToast({ type: 'position-redeemed', eventTitle });

/** The kind "claim" collects winnings; any other clears a position. */
export function showPositionRedemptionSubmittedToast(
  kind: string,
  eventTitle?: string,
  description?: string,
): void {
  showPredictionToast({ type: 'position-redemption-submitted', kind, eventTitle, description });
}

export function showPositionRedemptionConfirmedToast(kind: string, eventTitle?: string): void {
  showPredictionToast({ type: 'position-redeemed', kind, eventTitle });
}

export function showPositionRedemptionFailedToast(kind: string, error?: unknown): void {
  const parsed = parseBlockchainError(error);
  showPredictionToast({
    type: 'position-redemption-failed',
    kind,
    description: parsed.code === 'UNKNOWN' ? messageOf(error)?.trim() : parsed.message,
  });
}

export function showPredictionErrorToast(message?: string, description?: string): void {
  const text = `${message ?? ''} ${description ?? ''}`;
  const plain = getBlockchainErrorMessage(text);
  // The description has its own line: a title that only repeats it is cut back to the message.
  showPredictionToast({ type: 'error', message: plain === text.trim() ? message : plain, description });
}

export const showPredictionInfoToast = (message?: string, isInterim = false) =>
  showPredictionToast({ type: 'info', message, isInterim });

/** For the screen that has sent an order. What the venue tells of it next takes this notice's place. */
export const showSentOrderToast = (message: string, orderId = '') =>
  showPredictionToast({ type: 'info', message, orderId, isInterim: true });

/** For the screen that knows how its order has ended. */
export function showOrderEndToast(
  told: Pick<PredictionToastOptions, 'message' | 'outcome' | 'eventTitle'>,
  orderId = '',
): void {
  // The venue's steps would come after the end.
  tellOnlyEnd(orderId);
  showPredictionToast({ type: 'order-filled', ...told, orderId });
}
