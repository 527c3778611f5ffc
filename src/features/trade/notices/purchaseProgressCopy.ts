import { compareDecimalStrings } from '@/core/chains/decimalAmounts';
import { countOf, groupDigits } from '@/core/figures';
import { sayOutcome, splitAnswer } from '@/core/markets/texts/outcomeTexts';
import type { PredictionPurchaseStatus } from '@/core/predictions/purchases/purchaseRecords';
import type { PredictionExecutionStatus } from '@/core/trading/notices/executionStatus';
import {
  isFill,
  type PredictionPurchaseAttempt,
  type PurchasePhase,
} from '@/core/trading/purchases/purchaseAttempt';
import { formatNumberToMaxDecimals } from '@/ui/inputs/amountText';
import { t } from '@/ui/language';

export interface PurchaseProgress {
  status: PredictionExecutionStatus;
  title: string;
  detail: string | null;
  /** What the person should do next: contact support, or review the latest price and try again. */
  action?: 'support' | 'review';
}

/** Where a purchase stands, in words. Only a confirmed fill reads as bought. */
export function purchaseProgressCopy(
  attempt: PredictionPurchaseAttempt | undefined,
  phase?: PurchasePhase,
): PurchaseProgress {
  const buying = { status: 'confirming', title: t('purchase.buying', 'Buying…'), detail: null } as const;
  const status = attempt?.status;
  if (phase || !status) return buying;
  if (status.state === 'target_unknown') {
    return {
      status: 'confirming',
      title: t('purchase.stillConfirming', 'Still confirming…'),
      detail: t(
        'purchase.stillConfirmingDetail',
        'We’re checking whether your order filled. Don’t buy again. Contact support if you need help.',
      ),
      action: 'support',
    };
  }
  if (status.state === 'manual_review') {
    return {
      status: 'unknown',
      title: t('purchase.needsSupport', 'Purchase needs support'),
      detail: t(
        'purchase.needsSupportDetail',
        'We couldn’t confirm the result. Contact support before buying again.',
      ),
      action: 'support',
    };
  }
  if (isMatched(status)) {
    return {
      status: 'confirming',
      title:
        status.result?.state === 'partially_filled'
          ? t('purchase.partiallyMatched', 'Partially matched')
          : t('purchase.matched', 'Order matched'),
      detail: t('purchase.settling', 'Confirming settlement'),
    };
  }
  if (status.active) return buying;
  return isFill(status) ? fillCopy(attempt, status) : (missCopy(status) ?? buying);
}

const isPositive = (text: string | null | undefined): text is string =>
  /^\d+(\.\d+)?$/.test(text ?? '') && Number(text) > 0;

/** The venue has named an order and a plausible fill for it. */
function isMatched({ state, active, result }: PredictionPurchaseStatus): boolean {
  if (state !== 'settling' || !active || result?.settlement !== 'pending') return false;
  return (
    result.state !== 'unfilled' &&
    [result.filledShares, result.filledNotionalUsd, result.averagePrice].every(isPositive) &&
    Number(result.averagePrice) <= 1 &&
    Boolean(result.orderId?.trim())
  );
}

function missCopy({ state }: PredictionPurchaseStatus): PurchaseProgress | undefined {
  switch (state) {
    case 'unfilled':
      return { status: 'unfilled', title: t('purchase.unfilled', 'No shares bought'), detail: null };
    case 'refunded':
      return { status: 'cancelled', title: t('purchase.refunded', 'Refunded'), detail: null };
    case 'needs_requote':
      return {
        status: 'cancelled',
        title: t('purchase.requote', 'Review the latest price'),
        detail: t('purchase.requoteDetail', 'Review the latest price and balance before trying again.'),
        action: 'review',
      };
    case 'failed':
      return {
        status: 'failed',
        title: t('purchase.failed', 'Couldn’t buy'),
        detail: t('purchase.failedDetail', 'Check your balance and review the latest price to try again.'),
        action: 'review',
      };
    default:
      return undefined;
  }
}

function fillCopy(attempt: PredictionPurchaseAttempt, status: PredictionPurchaseStatus): PurchaseProgress {
  const isPartial = status.state === 'partially_filled';
  const { answer, about } = splitAnswer(outcomeLabelOf(attempt));
  const market = (attempt.display ?? attempt).marketTitle?.trim();
  return {
    status: isPartial ? 'partial' : 'filled',
    title: fillTitle(status.result?.filledShares, sayOutcome(answer, t), isPartial),
    detail: [about, market].filter(Boolean).join(' · ') || null,
  };
}

/** Where nobody has kept it, only the terms know that "NO" was the second team. */
function outcomeLabelOf({ terms, ...attempt }: PredictionPurchaseAttempt): string {
  const { outcomeLabel } = attempt.display ?? attempt;
  return outcomeLabel?.trim() || terms.outcomeLabel?.trim() || terms.outcome;
}

export function fillTitle(filled: string | undefined, label: string, isPartial: boolean): string {
  if (!isPositive(filled)) {
    return isPartial
      ? t('purchase.partiallyFilled', 'Purchase partially filled')
      : t('purchase.complete', 'Purchase complete');
  }
  const shares =
    compareDecimalStrings(filled, '0.01') === -1
      ? '<0.01'
      : groupDigits(formatNumberToMaxDecimals(filled, 2));
  const bought = { count: countOf(shares), shares, label };
  return isPartial
    ? t('purchase.boughtPart', {
        ...bought,
        defaultValue_one: 'Bought {{shares}} {{label}} share (partial)',
        defaultValue_other: 'Bought {{shares}} {{label}} shares (partial)',
      })
    : t('purchase.bought', {
        ...bought,
        defaultValue_one: 'Bought {{shares}} {{label}} share',
        defaultValue_other: 'Bought {{shares}} {{label}} shares',
      });
}
