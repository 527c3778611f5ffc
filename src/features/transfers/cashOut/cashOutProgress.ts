import type { CashOutSource, CashOutStatus } from '@/core/predictions/cashOuts/cashOutRecords';
import { formatDateAs } from '@/platform/formats';
import { t } from '@/ui/language';
import type { TransferTimelineEvent } from '../kit/TransferPieces';
import { formatCashOutUsdc } from './cashOutFormatters';
import { CASH_OUT_SOURCE } from './cashOutModel';
import type { DepositState } from './payout/depositMark';

/**
 * How far a cash-out has come: 1 gathered, 2 being converted, 3 converted, 4 ordered at the provider, 5 sent there,
 * 6 paid. A failed one stays where it was.
 */
export function cashOutProgress({ state, request, legs }: CashOutStatus): number {
  const { consolidation, transfer, payout } = legs;
  if (state === 'settled') return 6;
  if (state === 'sent' || payout?.depositTxHash) return 5;
  if (payout?.providerOrderId) return 4;
  if (request.source === CASH_OUT_SOURCE.USDC || transfer?.creditedAt) return 3;
  if (transfer?.sourceTxHash) return 2;
  return consolidation && !consolidation.creditedAt ? 0 : 1;
}

/** Another date, later by so many days on which banks work. Holidays are not known. */
export function addBusinessDays(date: Date, count: number): Date {
  const later = new Date(date);
  let left = Math.max(0, Math.trunc(count));
  while (left > 0) {
    later.setDate(later.getDate() + 1);
    if (later.getDay() !== 0 && later.getDay() !== 6) left -= 1;
  }
  return later;
}

const PAYOUT_BUSINESS_DAYS = 3;
const HOUR_MS = 60 * 60_000;

type Moving = Pick<CashOutStatus, 'stage' | 'nextAction' | 'updatedAt'>;

/** Whether money has left one place and not come to the next. Nobody can stop it then. */
export function isCashMoving({ stage, nextAction }: Moving, deposit: DepositState): boolean {
  if (stage === 'finish_sending') return deposit !== 'unsent';
  return stage === 'converting' || stage === 'sent' || (stage === 'consolidating' && nextAction === 'WAIT');
}

/** Whether it moves for longer than it ever should. Then only support can go on. */
export function isCashLate(record: Moving, deposit: DepositState, now: number): boolean {
  const since = new Date(record.updatedAt);
  const latest =
    record.stage === 'sent'
      ? addBusinessDays(since, PAYOUT_BUSINESS_DAYS).setHours(24, 0, 0, 0)
      : since.getTime() + HOUR_MS;
  return isCashMoving(record, deposit) && now > latest;
}

/** "Mar 4", in the person's language. */
export const getCashOutExpectedArrival = (from = new Date()): string =>
  formatDateAs(addBusinessDays(from, PAYOUT_BUSINESS_DAYS), { month: 'short', day: 'numeric' });

export interface CashOutTimelineStep extends TransferTimelineEvent {
  key: 'consolidating' | 'prepared' | 'sent' | 'paid';
  state: 'done' | 'pending' | 'failed';
}

interface CashOutTimelineInput {
  /** With "failed", the first step that is not done has failed. */
  stage: CashOutStatus['stage'];
  /** From `cashOutProgress`. */
  progress: number;
  source?: CashOutSource;
  hasConsolidation?: boolean;
  usdcAmount?: number | null;
  /** Why it failed. */
  reason?: string | null;
}

export function buildCashOutTimeline({
  stage,
  progress,
  source = CASH_OUT_SOURCE.CASH,
  hasConsolidation = false,
  usdcAmount,
  reason,
}: CashOutTimelineInput): CashOutTimelineStep[] {
  const usdc = typeof usdcAmount === 'number' ? `${formatCashOutUsdc(usdcAmount)} USDC` : 'USDC';
  const steps = [
    hasConsolidation && {
      key: 'consolidating' as const,
      from: 1,
      title: t('cashOut.step.gather', 'Consolidating cash'),
      done: t('cashOut.step.gathered', 'Your cash is together'),
      pending: t('cashOut.step.gathering', 'Bringing your cash together'),
    },
    source !== CASH_OUT_SOURCE.USDC && {
      key: 'prepared' as const,
      from: 3,
      title: t('cashOut.step.prepare', 'Cash prepared'),
      done: t('cashOut.step.prepared', 'Converted to {{usdc}}', { usdc }),
      pending: t('cashOut.step.preparing', 'Converting to {{usdc}}', { usdc }),
    },
    {
      key: 'sent' as const,
      from: 5,
      title: t('cashOut.step.send', 'Sent to MoonPay'),
      done: t('cashOut.step.sent', 'Deposit sent'),
      pending: t('cashOut.step.unsent', 'Complete MoonPay checkout first'),
    },
    {
      key: 'paid' as const,
      from: 6,
      title: t('cashOut.step.pay', 'Paid to your bank'),
      done: t('cashOut.step.paid', 'Confirmed by MoonPay'),
      pending: t('cashOut.step.unpaid', 'Awaiting MoonPay confirmation'),
    },
  ].filter((step) => step !== false);

  const firstOpen = steps.findIndex(({ from }) => progress < from);
  return steps.map(({ key, title, from, done, pending }, index) => {
    if (progress >= from) return { key, title, state: 'done', detail: done };
    if (stage !== 'failed') return { key, title, state: 'pending', detail: pending };
    return index === firstOpen
      ? {
          key,
          title,
          state: 'failed',
          detail: reason || t('cashOut.step.stopped', 'Stopped before this step'),
        }
      : { key, title, state: 'pending', detail: t('cashOut.step.notStarted', 'Not started') };
  });
}
