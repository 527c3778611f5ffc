import { captureHandledError, trackFlowStep } from '@/core/analytics';
import { noteOwner } from '@/core/session/owner';
import { expireMPCSession } from '@/core/wallet/expireMPCSession';
import { isMPCAuthExpiredError } from '@/core/wallet/mpcErrors';
import { startBridge } from '@/features/transfers/bridge/bridgeStatusStore';
import { ExpectedRefusal } from '@/features/transfers/ExpectedRefusal';
import type {
  RelayOutcome,
  SentRelayOutcome,
  SentRelayTransfer,
} from '@/features/transfers/relay/relayOutcome';
import { whyNotSent } from '@/features/transfers/relay/whyNotSent';
import { t } from '@/ui/language';
import type { SendDeliveryNetwork } from '../deliveryNetworks';
import { followAttempt } from '../pending/followedAttempts';
import { clearPendingSendOperationForClaim, type PendingSendClaim } from '../pending/pendingSendStore';
import { describeSendTo } from '../pending/tellOfEarlierSend';
import { labelRecipient } from '../recipient/recipientLists';
import { awaitLateEnd } from './awaitLateEnd';
import { type CashSend, releaseOnceTold, submitCashSend } from './submitCashSend';

export interface CashSendProgress {
  status:
    | 'idle'
    | 'signing'
    /** The money has left, and the bridge delivers it. */
    | 'delivering'
    /** The same, but it takes long, or can't be asked about. It must not be sent again. */
    | 'pending'
    | 'delivered'
    | 'refunded'
    | 'failed';
  /** Money may have left: until then a failed send can simply be made again. */
  hasLeft: boolean;
  requestId: string | null;
  transactionHash: string | null;
  errorMessage: string | null;
  /** From the confirmation to the delivery. */
  elapsedSeconds: number | null;
}

export const NOT_STARTED: CashSendProgress = {
  status: 'idle',
  hasLeft: false,
  requestId: null,
  transactionHash: null,
  errorMessage: null,
  elapsedSeconds: null,
};

/** Sends what the person has confirmed, and tells of every change until it has ended. Never fails. */
export async function runCashSend(send: CashSend, show: (progress: CashSendProgress) => void): Promise<void> {
  const owner = noteOwner();
  const startedAt = Date.now();
  const attempt = { feature: 'wallet', network: send.network.label };
  let progress: CashSendProgress = NOT_STARTED;
  let stopFollowing = () => {};
  let claimed: PendingSendClaim | undefined;
  const release = async () => claimed && clearPendingSendOperationForClaim(claimed).catch(() => false);
  const tell = (changes: Partial<CashSendProgress>) => {
    progress = { ...progress, errorMessage: null, ...changes };
    show(progress);
  };
  const tellOutcome = (outcome: RelayOutcome) => {
    if (outcome.state === 'not-sent') {
      // Also when it seemed to have left, and the chain has undone it.
      progress = { ...progress, hasLeft: false };
      throw new Error(outcome.error);
    }
    tell(describeOutcome(outcome, startedAt));
    if (outcome.state === 'delivered') void trackFlowStep('send', 'cash_execute_completed', attempt);
  };

  tell({ status: 'signing' });
  void trackFlowStep('send', 'cash_execute_started', attempt);
  try {
    const outcome = await submitCashSend(send, owner, {
      onClaimed(claim) {
        stopFollowing = followAttempt(claim);
        claimed = claim;
      },
      onSent(sent) {
        tell({ status: 'delivering', hasLeft: true, ...describeTransfer(sent) });
        showOnBridge(send, sent);
      },
    });
    tellOutcome(outcome);
    let latest = outcome;
    if (outcome.state === 'pending') {
      if (!outcome.requestId) return;
      latest = await awaitLateEnd(outcome);
      if (latest.state === 'pending') return;
      if (latest.state === 'not-sent') await owner.settle(release());
      tellOutcome(latest);
    }
    if (claimed && latest.state !== 'not-sent') void releaseOnceTold(claimed, latest, owner);
  } catch (error) {
    // Nothing of this is for whoever has signed in meanwhile.
    if (!owner.isCurrent()) return;
    if (isMPCAuthExpiredError(error)) {
      tell(NOT_STARTED);
      expireMPCSession();
      return;
    }
    const errorMessage = whyNotSent(error, t('send.cashRun.failed', 'The transfer failed.'));
    if (!(error instanceof ExpectedRefusal || isExpected(errorMessage))) {
      captureHandledError(error, { location: 'send.cash.execute', tags: { ...attempt, flow: 'send' } });
    }
    tell({ status: progress.hasLeft ? 'pending' : 'failed', errorMessage });
    void trackFlowStep('send', 'cash_execute_failed', { ...attempt, message: errorMessage });
  } finally {
    // Whoever looks after the records tells what became of it.
    if (!progress.hasLeft || progress.status === 'pending') stopFollowing();
  }
}

const isExpected = (message: string) =>
  /insufficient|user rejected|cancelled|missing proxy address/i.test(message);

const describeTransfer = ({ requestId, txHashes }: SentRelayTransfer) => ({
  requestId: requestId ?? null,
  transactionHash: txHashes.at(-1) ?? null,
});

/** What Relay's latest word means for the person. */
export function describeOutcome(
  { state }: Pick<SentRelayOutcome, 'state'>,
  startedAt: number,
): Partial<CashSendProgress> {
  switch (state) {
    case 'delivered':
      return {
        status: 'delivered',
        elapsedSeconds: Math.max(1, Math.round((Date.now() - startedAt) / 1000)),
      };
    case 'refunded':
      return {
        status: 'refunded',
        errorMessage: t('send.cashRun.refunded', 'Relay is refunding this transfer.'),
      };
    case 'failed':
      return {
        status: 'failed',
        errorMessage: t('send.cashRun.relayFailed', 'Relay reported that this transfer failed.'),
      };
    default:
      return { status: 'pending' };
  }
}

/** The app's own toasts tell of it on every screen. */
function showOnBridge(
  { quote, request, network, recipientLabel }: CashSend,
  { requestId }: SentRelayTransfer,
): void {
  const amount = quote.details.currencyIn.amountFormatted ?? '0';
  startBridge({
    id: requestId ?? `untracked-${Date.now()}`,
    status: 'pending',
    ...nameOnBridge(amount, network, labelRecipient(recipientLabel, request.recipient)),
  });
}

export const nameOnBridge = (
  amount: string,
  { tokenSymbol, label }: SendDeliveryNetwork,
  recipient: string,
) => ({
  amount,
  fromToken: t('send.cash', 'Cash'),
  toToken: `${tokenSymbol} @${label}`,
  arrival: describeSendTo({ recipient }),
});
