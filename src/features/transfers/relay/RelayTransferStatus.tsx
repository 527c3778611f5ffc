import type { ReactNode } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import { leaveFor } from '@/frame/leaveFor';
import { openSupport, openSupportAbout } from '@/frame/routes/openSupport';
import type { SheetControls } from '@/frame/sheets/sheetPayloads';
import { Button } from '@/ui/controls/Button';
import { type Translate, useTranslation } from '@/ui/language';
import { TransferNotice, TransferProgress, type TransferTimelineEvent } from '../kit/TransferPieces';
import { ConvertUsdceButton } from '../usdce/ConvertUsdceButton';
import { useOlderDollars } from '../usdce/useOlderDollars';
import { EarlierNotice } from './EarlierNotice';
import { comesBackAsUsdce } from './nameTransfer';
import { hasSurelyLeft, type SentRelayOutcome } from './relayOutcome';
import type { RelayTerms } from './unsettledTransfers';
import { isOverdue } from './whyNeverPaid';

interface RelayTransferStatusProps {
  transfer: SentRelayOutcome & { isLate?: boolean };
  /** What was sent where. */
  terms: RelayTerms;
  /** "25.00 USDC" */
  amount: string;
  /** Where it comes from and where it goes: "Cash", "Base". */
  from: string;
  to: string;
  /** The headline when it has arrived. */
  arrived: string;
  onDone: () => void;
  onStartAgain: () => void;
  /** Asks how a transfer that takes long is going. */
  onCheck?: () => void;
  isChecking?: boolean;
  notice?: string;
  /** What can be done with money that has arrived. */
  children?: ReactNode;
  /** Somebody has looked for it: they see the reference however it stands. */
  isReceipt?: boolean;
  /** In a sheet. */
  scrollRef?: SheetControls['scrollRef'];
  testID: string;
}

/** Where the money is, from the moment it has left. */
export function RelayTransferStatus({
  transfer,
  terms,
  amount,
  from,
  to,
  arrived,
  onDone,
  onStartAgain,
  onCheck,
  isChecking,
  notice,
  children,
  isReceipt = false,
  scrollRef,
  testID,
}: RelayTransferStatusProps) {
  const { t } = useTranslation();
  const { user } = useAuth();
  const { state, isLate = false, requestId, txHashes } = transfer;
  const isUsdce = state === 'refunded' && comesBackAsUsdce(terms, user?.bnbWallet ?? '');
  // Others may have come from anywhere, and have been read for another screen.
  const olderRaw = useOlderDollars(isUsdce);
  const usdceRaw = isUsdce ? olderRaw : 0n;
  const hasArrived = state === 'delivered';
  const isUnderWay = state === 'pending';
  const hasLeft = hasSurelyLeft(transfer);
  const { title, description } = describe(transfer, { from, arrived, isUsdce }, t);
  const canCheck = isUnderWay && isLate && requestId !== undefined && onCheck;
  const needsSupport = state === 'failed' || (isUnderWay && isLate && isOverdue(transfer));
  const hasNextStep = usdceRaw > 0n || needsSupport;
  const reference = requestId ?? txHashes.at(-1);
  const getSupport = () => leaveFor(onDone, () => (reference ? openSupportAbout(reference) : openSupport()));
  const events: TransferTimelineEvent[] = [
    {
      key: 'sent',
      title: t('relay.status.sent', 'Sent from {{from}}', { from }),
      detail: hasLeft ? amount : t('relay.status.unconfirmed', 'Not confirmed yet'),
      state: hasLeft ? 'done' : 'pending',
    },
    {
      key: 'arrival',
      title: hasArrived
        ? t('relay.status.arrived', 'Arrived at {{to}}', { to })
        : t('relay.status.arriving', 'Arriving at {{to}}', { to }),
      detail: describeArrival(transfer, t),
      state: hasArrived ? 'done' : isUnderWay ? 'pending' : 'failed',
    },
  ];
  return (
    <TransferProgress
      state={hasArrived ? 'done' : isUnderWay ? 'pending' : 'failed'}
      title={title}
      description={description}
      // The steps say it, too, and leave what can be done in sight.
      amount={hasNextStep && hasLeft ? undefined : amount}
      amountDetail={t('relay.status.route', '{{from}} → {{to}}', { from, to })}
      events={events}
      reference={isReceipt || !(hasArrived || (isUnderWay && !isLate)) ? reference : undefined}
      testID={testID}
      scrollRef={scrollRef}
      actions={
        <>
          <ConvertUsdceButton amountRaw={usdceRaw} onClose={onDone} testID={`${testID}.convert`} />
          {needsSupport && (
            <Button size="full" onPress={getSupport} testID={`${testID}.support`}>
              {t('relay.status.support', 'Contact support')}
            </Button>
          )}
          <Button
            size="full"
            variant={hasNextStep ? 'secondary' : 'primary'}
            onPress={onDone}
            testID={`${testID}.done`}
          >
            {hasArrived ? t('common.done', 'Done') : t('common.close', 'Close')}
          </Button>
          {canCheck && (
            <Button
              size="full"
              variant="secondary"
              loading={isChecking}
              onPress={onCheck}
              testID={`${testID}.check`}
            >
              {t('relay.status.check', 'Check status')}
            </Button>
          )}
          {(isUnderWay ? isLate : !hasArrived) && (
            <Button size="full" variant="secondary" onPress={onStartAgain} testID={`${testID}.again`}>
              {isUnderWay
                ? t('relay.status.another', 'Send another amount')
                : t('relay.status.again', 'Start again')}
            </Button>
          )}
          {hasArrived && children}
        </>
      }
    >
      {transfer.isEarlier && <EarlierNotice />}
      {notice ? <TransferNotice error>{notice}</TransferNotice> : null}
    </TransferProgress>
  );
}

function describe(
  transfer: RelayTransferStatusProps['transfer'],
  { from, arrived, isUsdce }: { from: string; arrived: string; isUsdce: boolean },
  t: Translate,
): { title: string; description?: string } {
  switch (transfer.state) {
    case 'delivered':
      return { title: arrived };
    case 'refunded':
      return {
        title: t('relay.status.refunded', 'Returned to {{from}}', { from }),
        description: isUsdce
          ? t(
              'relay.status.refundedUsdce',
              'The bridge could not deliver, and sent your money back as USDC.e. Convert it to use it as Cash again.',
            )
          : t('relay.status.refundedDetail', 'The bridge could not deliver, and sent your money back.'),
      };
    case 'failed':
      return {
        title: t('relay.status.failed', 'The transfer failed'),
        description: t(
          'relay.status.failedDetail',
          'Contact support with the reference below before you send again.',
        ),
      };
    default:
      return transfer.isLate
        ? {
            title: t('relay.status.late', 'Still processing'),
            description: t(
              'relay.status.doNotResend',
              'This takes longer than usual. Don’t send this amount again: it may still arrive.',
            ),
          }
        : {
            title: hasSurelyLeft(transfer)
              ? t('relay.status.underWay', 'On its way')
              : t('relay.status.late', 'Still processing'),
            description: t('relay.status.canClose', 'You can close this. We’ll tell you when it arrives.'),
          };
  }
}

function describeArrival({ state, isLate }: RelayTransferStatusProps['transfer'], t: Translate): string {
  switch (state) {
    case 'delivered':
      return t('relay.status.ready', 'Ready to use');
    case 'refunded':
      return t('relay.status.sentBack', 'Sent back');
    case 'failed':
      return t('relay.status.notDelivered', 'Not delivered');
    default:
      return isLate
        ? t('relay.status.unconfirmed', 'Not confirmed yet')
        : t('relay.status.soon', 'Usually less than a minute');
  }
}
