import { t } from '@/ui/language';
import type { SendLabel } from '../../pending/pendingSendRecord';
import { describeNotSent, describeSendTo, describeSent } from '../../pending/tellOfEarlierSend';
import { labelRecipient } from '../../recipient/recipientLists';
import type { TokenSend } from '../tokenSend';

export const labelSend = ({ amountText, token, recipientLabel, recipientAddress }: TokenSend): SendLabel => ({
  amount: `${amountText} ${token.symbol}`,
  recipient: labelRecipient(recipientLabel, recipientAddress),
});

/** What the app's toasts say of a send, on whatever screen the person is. */
export function describeSendRequest(send: TokenSend) {
  const label = labelSend(send);
  const { amount } = label;
  return {
    type: 'send',
    label: t('send.request.label', 'Send {{amount}}', { amount }),
    pendingLabel: t('send.request.pending', 'Sending {{amount}}', { amount }),
    successLabel: describeSent(label),
    successDescription: () => describeSendTo(label),
    errorLabel: describeNotSent(label),
    pendingErrorLabel: t('send.request.unconfirmed', '{{amount}} not confirmed yet', { amount }),
    metadata: { chain: send.chain },
  };
}
