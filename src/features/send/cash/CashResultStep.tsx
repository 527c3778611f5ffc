import { formatUsd } from '@/core/figures';
import type { TransferTimelineEvent } from '@/features/transfers/kit/TransferPieces';
import { ConvertUsdceButton } from '@/features/transfers/usdce/ConvertUsdceButton';
import { leaveFor } from '@/frame/leaveFor';
import { openSupportAbout } from '@/frame/routes/openSupport';
import { Button } from '@/ui/controls/Button';
import { type Translate, useTranslation } from '@/ui/language';
import { describeLostMoney } from '../pending/findPendingSendEnd';
import { truncateSendAddress } from '../recipient/recipientInput';
import { SendResultView } from '../SendResultView';
import { formatSendAmountForDisplay } from '../sendAmounts';
import { SEND_COPY } from '../sendCopy';
import type { CashReview } from './useCashReviewStep';
import { useReturnedUsdce } from './useReturnedUsdce';

/** What became of a cash send. */
export function CashResultStep({ review, onDone }: { review: CashReview; onDone: () => void }) {
  const { t } = useTranslation();
  const { amountUsd, recipient, execution } = review;
  const { status, requestId, isCheckingStatus, checkStatus } = execution;
  const to = recipient?.label ?? truncateSendAddress(recipient?.address);
  const isLost = status === 'failed';
  const hasEnded = status === 'delivered' || status === 'refunded' || isLost;
  const returnedRaw = useReturnedUsdce(status === 'refunded');
  return (
    <SendResultView
      tone={status === 'refunded' ? 'failed' : status}
      {...describe(review, returnedRaw > 0n, t)}
      heroLabel={t('send.result.sent', 'You sent')}
      heroAmount={formatUsd(Number(amountUsd))}
      heroDetail={t('send.result.to', 'to {{recipient}}', { recipient: to })}
      events={listEvents(review, t)}
      reference={status === 'pending' || isLost ? requestId : undefined}
      actions={
        <>
          {status === 'pending' && requestId && (
            <Button
              size="full"
              variant="secondary"
              loading={isCheckingStatus}
              onPress={() => void checkStatus()}
              testID="send.result.check"
            >
              {t('send.result.check', 'Check status')}
            </Button>
          )}
          <ConvertUsdceButton amountRaw={returnedRaw} onClose={onDone} testID="send.result.convert" />
          {isLost && (
            <Button
              size="full"
              onPress={() => leaveFor(onDone, () => openSupportAbout(requestId ?? ''))}
              testID="send.result.support"
            >
              {t('relay.status.support', 'Contact support')}
            </Button>
          )}
          <Button
            size="full"
            variant={isLost || returnedRaw > 0n ? 'secondary' : 'primary'}
            onPress={onDone}
            testID="send.result.done"
          >
            {hasEnded ? t('common.done', 'Done') : t('common.close', 'Close')}
          </Button>
        </>
      }
    />
  );
}

/** A phone that slept meanwhile learns only later that the money has arrived. */
const LONGEST_TOLD_SECONDS = 300;

function describe(
  { execution, network }: CashReview,
  isUsdce: boolean,
  t: Translate,
): { title: string; subtitle?: string } {
  const { status, errorMessage, elapsedSeconds } = execution;
  switch (status) {
    case 'delivered':
      return {
        title: t('send.result.delivered', 'Delivered'),
        subtitle:
          elapsedSeconds === null || elapsedSeconds > LONGEST_TOLD_SECONDS
            ? undefined
            : t('send.result.took', {
                count: elapsedSeconds,
                defaultValue_one: 'It took {{count}} second.',
                defaultValue_other: 'It took {{count}} seconds.',
              }),
      };
    case 'refunded':
      return {
        title: t('send.result.refunded', 'Not delivered'),
        subtitle: isUsdce
          ? t(
              'relay.status.refundedUsdce',
              'The bridge could not deliver, and sent your money back as USDC.e. Convert it to use it as Cash again.',
            )
          : t(
              'send.result.refundedDetail',
              'The bridge could not deliver. The money comes back to your account.',
            ),
      };
    case 'failed':
      return {
        title: t('send.result.failed', 'Something went wrong'),
        subtitle: describeLostMoney(),
      };
    case 'pending':
      if (!isPaid(execution)) {
        return {
          title: t('send.result.unconfirmed', 'Not confirmed yet'),
          subtitle:
            errorMessage ??
            t('send.result.unconfirmedDetail', 'The payment may still be on its way. Don’t send it again.'),
        };
      }
      return {
        title: t('send.result.pending', 'Still on its way'),
        subtitle: errorMessage ?? SEND_COPY.cashResult.pendingSubtitle(network?.label ?? ''),
      };
    default:
      return {
        title: t('send.result.delivering', 'On its way'),
        subtitle: t('send.result.canClose', 'You can close this. We’ll tell you when it arrives.'),
      };
  }
}

/** The payment's answer may have been lost. Relay's last word then says that there was one. */
const isPaid = ({ status, transactionHash }: CashReview['execution']): boolean =>
  transactionHash !== null || status === 'delivered' || status === 'refunded' || status === 'failed';

function listEvents({ execution, quote, network }: CashReview, t: Translate): TransferTimelineEvent[] {
  const { status } = execution;
  const { summary } = quote;
  const arrives = summary
    ? t('send.result.arrives', '{{amount}} {{token}} on {{network}}', {
        // The bridge may bring a little less than it has said.
        amount: `≈ ${formatSendAmountForDisplay(summary.receiveAmount, 2)}`,
        token: summary.receiveSymbol,
        network: network?.label,
      })
    : '';
  const isLost = status === 'failed' || status === 'refunded';
  return [
    {
      key: 'sent',
      title: t('send.result.left', 'Sent from your Cash'),
      detail: isPaid(execution)
        ? t('send.result.leftDetail', 'The payment has left your account')
        : t('send.result.leaving', 'Being handed over'),
      state: isPaid(execution) ? 'done' : 'ahead',
    },
    {
      key: 'delivered',
      title: isLost
        ? t('send.result.notArrived', 'Not delivered')
        : t('send.result.arrived', 'With the recipient'),
      detail: arrives,
      state: status === 'delivered' ? 'done' : isLost ? 'failed' : 'ahead',
    },
  ];
}
