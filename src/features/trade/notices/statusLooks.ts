import type { PredictionExecutionStatus } from '@/core/trading/notices/executionStatus';

interface StatusLook {
  /** Without one the status is neutral, which each surface draws in its own grey. */
  tone?: 'success' | 'error' | 'warning';
  noticeIcon: string;
  toastIcon: string;
}

const icon = (name: string) => ({ noticeIcon: name, toastIcon: name });

const WAITING: StatusLook = icon('time-outline');
const UNSURE: StatusLook = { ...WAITING, tone: 'warning', noticeIcon: 'alert-circle-outline' };
const NOTHING: StatusLook = icon('remove-circle-outline');

const LOOKS: Partial<Record<PredictionExecutionStatus, StatusLook>> = {
  filled: { tone: 'success', ...icon('checkmark-circle-outline') },
  failed: { tone: 'error', ...icon('close-circle-outline') },
  unknown: UNSURE,
  partial: UNSURE,
  cancelled: NOTHING,
  unfilled: NOTHING,
  authorization: { ...WAITING, noticeIcon: 'lock-closed-outline' },
};

export const lookOf = (status: PredictionExecutionStatus): StatusLook => LOOKS[status] ?? WAITING;
