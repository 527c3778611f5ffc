import { t } from '@/ui/language';
import { truncateSendAddress } from '../../recipient/recipientInput';
import { nameRecipient } from '../../recipient/recipientLists';
import type { TokenSend } from '../tokenSend';

/** What the app's toasts say of a send, on whatever screen the person is. */
export function describeSendRequest({
  amountText,
  token,
  recipientLabel,
  recipientAddress,
  chain,
}: TokenSend) {
  const amount = `${amountText} ${token.symbol}`;
  const to = t('send.request.to', 'To {{recipient}}', {
    recipient: nameRecipient(recipientLabel ?? '') || truncateSendAddress(recipientAddress),
  });
  return {
    type: 'send',
    label: t('send.request.label', 'Send {{amount}}', { amount }),
    pendingLabel: t('send.request.pending', 'Sending {{amount}}', { amount }),
    successLabel: t('send.request.success', '{{amount}} sent', { amount }),
    successDescription: () => to,
    errorLabel: t('send.request.error', '{{amount}} not sent', { amount }),
    pendingErrorLabel: t('send.request.unconfirmed', '{{amount}} not confirmed yet', { amount }),
    metadata: { chain },
  };
}
