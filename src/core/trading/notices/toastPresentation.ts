import { type PredictionExecutionStatus, predictionExecutionCopy } from './executionStatus';

export type PredictionToastType =
  | 'buy'
  | 'sell'
  | 'success'
  | 'error'
  | 'info'
  | 'trade-matched'
  | 'trade-confirmed'
  | 'trade-failed'
  | 'order-placed'
  | 'order-filled'
  | 'order-cancelled'
  | 'position-redeemed'
  | 'position-redemption-submitted'
  | 'position-redemption-failed';

export interface PredictionToastOptions {
  type: PredictionToastType;
  /** Its label. */
  outcome?: string;
  side?: 'BUY' | 'SELL' | 'YES' | 'NO';
  shares?: number | string;
  /** The share count, where `shares` is not given. */
  size?: number | string;
  /** From 0 to 1. */
  price?: number;
  /** In dollars. */
  amount?: number;
  eventTitle?: string;
  /** In place of the title. */
  message?: string;
  /** In place of the detail. */
  description?: string;
}

/** Where title or detail is missing, the status's own stands in. */
export interface PredictionToastPresentation {
  status: PredictionExecutionStatus;
  title?: string;
  detail?: string;
}

const joined = (...parts: (string | false | undefined)[]) => parts.filter(Boolean).join(' · ') || undefined;

function actionOf({ type, side }: PredictionToastOptions): string | undefined {
  if (side === 'SELL' || type === 'sell') return 'Sell';
  return side === 'BUY' || type === 'buy' ? 'Buy' : undefined;
}

function summaryOf(options: PredictionToastOptions): string | undefined {
  const { outcome, side, price = Number.NaN, amount = Number.NaN, eventTitle } = options;
  const count = Number(options.shares ?? options.size ?? Number.NaN);
  return joined(
    outcome || (side === 'YES' && 'Yes') || (side === 'NO' && 'No'),
    Number.isFinite(count) && `${count.toLocaleString(undefined, { maximumFractionDigits: 4 })} shares`,
    Number.isFinite(price) && `${(price * 100).toFixed(2)}¢`,
    Number.isFinite(amount) && `$${amount.toFixed(2)}`,
    eventTitle,
  );
}

export function getPredictionToastPresentation(
  options: PredictionToastOptions,
): PredictionToastPresentation | undefined {
  const { message, description, eventTitle } = options;
  const action = actionOf(options);
  const summary = summaryOf(options);
  const titled = (rest: string) => message ?? (action && `${action} ${rest}`);
  switch (options.type) {
    case 'trade-matched':
      return {
        status: 'matched',
        title: titled('order matched'),
        detail: joined(summary, predictionExecutionCopy.matched.detail),
      };
    case 'order-placed':
    case 'success':
      return { status: 'submitted', title: titled('order submitted'), detail: summary };
    case 'buy':
    case 'sell':
    case 'trade-confirmed':
    case 'order-filled':
      return { status: 'filled', title: titled('filled'), detail: summary };
    case 'error':
    case 'trade-failed':
      return { status: 'failed', title: message, detail: description ?? summary };
    case 'order-cancelled':
      return {
        status: 'cancelled',
        title: message,
        detail: summary && joined(summary, predictionExecutionCopy.cancelled.detail),
      };
    case 'position-redemption-submitted':
      return {
        status: 'confirming',
        title: message ?? 'Collect submitted',
        detail: description ?? 'Waiting for confirmation.',
      };
    case 'position-redemption-failed':
      return {
        status: 'failed',
        title: message ?? "Couldn't collect",
        detail: description ?? 'Nothing was collected. Try again.',
      };
    case 'position-redeemed':
      return {
        status: 'filled',
        title: message ?? 'Winnings collected',
        detail: eventTitle ?? 'Collect confirmed.',
      };
    case 'info':
      return { status: 'checking', title: message ?? 'Order update', detail: description ?? '' };
    default:
      return undefined;
  }
}
