/*
 * Puts the amount and recipient of a send into words, and shows the toast for an end that no
 * screen or request is left to tell.
 */
import { REQUEST_TERMINAL_OUTCOME } from '@/frame/trackers/terminalEvents';
import { showErrorToast, showSuccessToast } from '@/ui/feedback/showToast';
import { t } from '@/ui/language';
import type { PendingSendEnd } from './findPendingSendEnd';
import { isFollowed } from './followedAttempts';
import type { PendingSendOperation, SendLabel } from './pendingSendRecord';

export const describeSent = ({ amount }: SendLabel): string =>
  t('send.request.success', '{{amount}} sent', { amount });

export const describeNotSent = ({ amount }: SendLabel): string =>
  t('send.request.error', '{{amount}} not sent', { amount });

export const describeSendTo = ({ recipient }: Pick<SendLabel, 'recipient'>): string =>
  t('send.request.to', 'To {{recipient}}', { recipient });

/** How a send has ended that nobody follows any more, because the app was closed meanwhile. */
export function tellOfEarlierSend(record: PendingSendOperation, { outcome, message }: PendingSendEnd): void {
  const { label } = record;
  // Without a label there is nothing to name, and a followed send is told by its follower, so both
  // pass silently.
  if (!label || isFollowed(record)) return;
  if (outcome === REQUEST_TERMINAL_OUTCOME.SUCCESS) {
    showSuccessToast(describeSent(label), { description: describeSendTo(label) });
    return;
  }
  const isSafe = outcome === REQUEST_TERMINAL_OUTCOME.SAFE_FAILURE;
  const title = isSafe ? describeNotSent(label) : t('requests.attention', 'Transfer needs attention');
  // The attention title names no amount, so the description has to carry it before the recipient.
  const about = isSafe ? describeSendTo(label) : `${label.amount} · ${describeSendTo(label)}`;
  // Without a message the description would end in a line break, which the trim removes.
  showErrorToast(title, {
    description: `${about}\n${message ?? ''}`.trim(),
    duration: 8000,
    maxDescriptionLines: 5,
  });
}
