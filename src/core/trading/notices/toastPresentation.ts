/*
 * Turns the options of one notice into the status, title and detail to be drawn. A summary line is
 * built first from the trade's figures, and the kind of redemption is read; then the type decides
 * which words apply. A message from the caller takes the place of a built-in title, and a text
 * left undefined is filled from the status's own. Nothing is kept between calls, and nothing is
 * shown from here.
 */
import { formatUsd } from '@/core/figures';
import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import { inEnglish, type Translate } from '@/core/translate';
import { formatNumber } from '@/platform/formats';
import { describePredictionExecution, type PredictionExecutionStatus } from './executionStatus';

type PredictionToastType =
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

/**
 * Only `type` is required. The figures feed the summary, and any of them that is missing is simply
 * left out of it.
 */
export interface PredictionToastOptions {
  type: PredictionToastType;
  /** Its label. */
  outcome?: string;
  /**
   * BUY and SELL choose between the two titles of a trade. YES and NO name the outcome in the
   * summary when `outcome` is not given.
   */
  side?: 'BUY' | 'SELL' | 'YES' | 'NO';
  shares?: number | string;
  /** The share count, where `shares` is not given. */
  size?: number | string;
  /** From 0 to 1. */
  price?: number;
  /** In dollars. */
  amount?: number;
  eventTitle?: string;
  /** Of a redemption: "claim" collects winnings, "redeem" may pay something or nothing, any other clears a position. */
  kind?: string;
  /** In place of the title. */
  message?: string;
  /** In place of the detail. */
  description?: string;
  /** Its outcome follows. */
  isInterim?: boolean;
  /** The order that it tells of: all of its stages are one notice. */
  orderId?: string;
}

/** Where title or detail is missing, the status's own stands in. */
interface PredictionToastPresentation {
  status: PredictionExecutionStatus;
  title?: string;
  detail?: string;
}

/**
 * Empty and false parts are dropped first, so a missing figure leaves no stray separator. With no
 * part left the result is undefined, not an empty text, so that the status's own detail can stand
 * in.
 */
const joined = (...parts: (string | false | undefined)[]) => parts.filter(Boolean).join(' · ') || undefined;

function summaryOf(options: PredictionToastOptions, t: Translate): string | undefined {
  // NaN means "not given": the finite checks below leave such a part out, while a real price of 0
  // still shows as 0.00¢.
  const { outcome, side, price = Number.NaN, amount = Number.NaN, eventTitle } = options;
  // `shares` wins over `size`. A text that is no number becomes NaN, and the count is left out.
  const count = Number(options.shares ?? options.size ?? Number.NaN);
  const shares = formatNumber(count, { maximumFractionDigits: 4 });
  // The order is outcome, share count, price in cents, amount, event. In English, 10 shares at a
  // price of 0.42 with nothing else given read "10 shares · 42.00¢".
  return joined(
    (outcome && sayOutcome(outcome, t)) ||
      (side === 'YES' && t('prediction.common.yes', 'Yes')) ||
      (side === 'NO' && t('prediction.common.no', 'No')),
    Number.isFinite(count) &&
      (shares === '1'
        ? t('common.oneShare', '1 share')
        : t('prediction.positionRow.comboSharesOwned', '{{shares}} shares', { shares })),
    Number.isFinite(price) && `${(price * 100).toFixed(2)}¢`,
    Number.isFinite(amount) && formatUsd(amount),
    eventTitle,
  );
}

export function getPredictionToastPresentation(
  options: PredictionToastOptions,
  t: Translate = inEnglish,
): PredictionToastPresentation | undefined {
  const { type, side, message, description, eventTitle, kind } = options;
  const summary = summaryOf(options, t);
  const usual = describePredictionExecution(t);
  const isEither = kind === 'redeem';
  // Without a kind, a redemption is worded as collecting winnings, just as with "claim".
  const isClearing = kind !== undefined && kind !== 'claim' && !isEither;
  // Picks the title by direction, which may come from the side or from the type. The sale is
  // tested first, so a side of SELL wins over the type "buy". When neither tells a direction, as
  // with YES or NO on a filled order, the title stays undefined unless the caller gave a message.
  const titled = (bought: string, sold: string) => {
    if (side === 'SELL' || type === 'sell') return message ?? sold;
    return message ?? (side === 'BUY' || type === 'buy' ? bought : undefined);
  };
  switch (type) {
    case 'trade-matched':
      return {
        status: 'matched',
        title: titled(
          t('trade.notice.buyMatched', 'Buy order matched'),
          t('trade.notice.sellMatched', 'Sell order matched'),
        ),
        detail: joined(summary, usual.matched.detail),
      };
    case 'order-placed':
    case 'success':
      return {
        status: 'submitted',
        title: titled(
          t('hip4.trade.buySubmitted', 'Buy order submitted'),
          t('hip4.trade.sellSubmitted', 'Sell order submitted'),
        ),
        detail: summary,
      };
    case 'buy':
    case 'sell':
    case 'trade-confirmed':
    case 'order-filled':
      return {
        status: 'filled',
        title: titled(t('trade.notice.buyFilled', 'Buy filled'), t('trade.notice.sellFilled', 'Sell filled')),
        detail: summary,
      };
    case 'error':
    case 'trade-failed':
      return { status: 'failed', title: message, detail: description ?? summary };
    // The usual detail is added only behind a summary. Without one the whole detail is undefined,
    // and the status's own is used.
    case 'order-cancelled':
      return {
        status: 'cancelled',
        title: message,
        detail: summary && joined(summary, usual.cancelled.detail),
      };
    case 'position-redemption-submitted':
      return {
        status: 'confirming',
        title:
          message ??
          (isClearing
            ? t('trade.notice.clearSubmitted', 'Clear submitted')
            : t('trade.notice.collectSubmitted', 'Collect submitted')),
        detail: description ?? t('trade.notice.waiting', 'Waiting for confirmation.'),
      };
    case 'position-redemption-failed':
      return {
        status: 'failed',
        title:
          message ??
          (isClearing
            ? t('trade.notice.clearFailed', "Couldn't clear position")
            : isEither
              ? t('trade.notice.redeemFailed', "Couldn't redeem position")
              : t('trade.notice.collectFailed', "Couldn't collect winnings")),
        detail: description ?? t('trade.notice.nothingCollected', 'Nothing was collected. Try again.'),
      };
    // The event alone is the detail here. The summary's figures are not shown for a redemption.
    case 'position-redeemed':
      return {
        status: 'filled',
        title:
          message ??
          (isClearing
            ? t('trade.notice.cleared', 'Position cleared')
            : isEither
              ? t('trade.notice.redeemed', 'Position redeemed')
              : t('trade.notice.collected', 'Winnings collected')),
        detail: eventTitle ?? t('trade.notice.collectConfirmed', 'Collect confirmed.'),
      };
    case 'info':
      return {
        status: 'checking',
        title: message ?? t('trade.notice.update', 'Order update'),
        detail: description ?? '',
      };
    // Reached only by a value outside the declared types; `showPredictionToast` then draws
    // nothing.
    default:
      return undefined;
  }
}
