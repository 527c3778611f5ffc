import { ANALYTICS_EVENTS, track } from '@/core/analytics';
import { formatUsd } from '@/core/figures';
import {
  clearBridge,
  startBridge,
  updateBridgeStatusForTransaction,
} from '@/features/transfers/bridge/bridgeStatusStore';
import { SLOW_SEND_MS } from '@/features/transfers/kit/useIsSendSlow';
import { showErrorToast } from '@/ui/feedback/showToast';
import { t } from '@/ui/language';
import type { SendDeliveryNetwork } from '../deliveryNetworks';
import { labelRecipient } from '../recipient/recipientLists';
import { useSendContactsStore } from '../sendContacts';
import { SEND_COPY } from '../sendCopy';
import { NOT_SENT, type SendFlowState } from '../sendFlowState';
import { useSendFlowStore } from '../sendFlowStore';
import { SEND_SOURCE, SEND_STEP } from '../sendTypes';
import { type CashSendProgress, nameOnBridge } from './runCashSend';

const EVENTS: Partial<Record<CashSendProgress['status'], string>> = {
  delivered: ANALYTICS_EVENTS.FLOW_COMPLETED,
  pending: ANALYTICS_EVENTS.FLOW_PENDING,
  failed: ANALYTICS_EVENTS.FLOW_FAILED,
  refunded: ANALYTICS_EVENTS.FLOW_FAILED,
};

/** In Relay's words. */
const END_ON_BRIDGE: Partial<Record<CashSendProgress['status'], string>> = {
  delivered: 'success',
  refunded: 'refund',
  failed: 'failure',
};

/** Listens to one cash send: reports its outcomes, remembers whom it has reached, and leads the flow to its result. */
export function followCashSend(
  { recipient, amountStr, memo }: SendFlowState,
  network: SendDeliveryNetwork,
): (progress: CashSendProgress) => void {
  let reported: string | undefined;
  let slow: ReturnType<typeof setTimeout> | undefined;
  // Later the person may be making another send, or none.
  const isOpen = () => useSendFlowStore.getState().recipient === recipient;
  const showProgress = () => {
    if (isOpen()) useSendFlowStore.getState().setStep(SEND_STEP.RESULT);
  };
  return (progress) => {
    const { status, hasLeft, requestId, errorMessage } = progress;
    clearTimeout(slow);
    if (status === 'signing') slow = setTimeout(showProgress, SLOW_SEND_MS);
    const event = EVENTS[status];
    if (event && status !== reported) {
      reported = status;
      void track(event, {
        flow: 'send',
        feature: 'wallet',
        source: SEND_SOURCE.CASH,
        chain: network.key,
        request_id: requestId,
        attempt_id: requestId,
        outcome: status === 'delivered' ? 'confirmed' : status,
        evidence: 'provider_status',
      });
      if (status === 'delivered' && recipient) {
        useSendContactsStore.getState().recordSend({
          address: recipient.address,
          chain: network.key,
          label: recipient.label,
          tokenSymbol: network.tokenSymbol,
          note: memo,
          amountLabel: formatUsd(Number(amountStr)),
        });
      }
    }
    if (isOpen()) showInFlow(progress, network.label);
    else if (hasLeft && requestId && END_ON_BRIDGE[status]) {
      const end = END_ON_BRIDGE[status];
      // The app's toasts tell of what has left, unless they had to give it up.
      if (updateBridgeStatusForTransaction(requestId, end)) return;
      const names = nameOnBridge(amountStr, network, labelRecipient(recipient?.label, recipient?.address));
      startBridge({ id: requestId, status: end, ...names }, { keepPresentation: true });
    } else if (status === 'failed' && !hasLeft) {
      // The chain may have undone what seemed to be on its way.
      if (requestId) clearBridge(requestId);
      showErrorToast(t('relay.notSent', 'Nothing was sent'), { description: errorMessage ?? undefined });
    }
  };
}

function showInFlow({ status, hasLeft, requestId, errorMessage }: CashSendProgress, network: string): void {
  const { setSendSuccess, setSendPending, setSendFailed, setStep } = useSendFlowStore.getState();
  switch (status) {
    case 'idle':
      useSendFlowStore.setState(NOT_SENT);
      break;
    case 'signing':
      setSendPending();
      break;
    case 'pending':
      setSendPending(errorMessage ?? SEND_COPY.cashResult.pendingSubtitle(network));
      break;
    case 'delivered':
      setSendSuccess(requestId);
      break;
    case 'failed':
    case 'refunded':
      setSendFailed(errorMessage ?? t('send.cashRun.failed', 'The transfer failed.'));
  }
  // What surely has not left is on its review, to be sent again.
  setStep(hasLeft ? SEND_STEP.RESULT : SEND_STEP.REVIEW);
  // The flow tells of the end here; the app's toasts would tell of it once more when the flow closes.
  const hasEnded = requestId && (status === 'delivered' || status === 'refunded' || status === 'failed');
  if (hasEnded) clearBridge(requestId);
}
