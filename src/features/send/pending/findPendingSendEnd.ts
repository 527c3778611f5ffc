import type { BridgeService } from '@/core/sdk/chainPlatform/BridgeService';
import type { ChainPlatformService } from '@/core/sdk/chainPlatform/ChainPlatformService';
import type { GaslessService } from '@/core/sdk/chainPlatform/GaslessService';
import { findPaymentEnd } from '@/core/wallet/operations/findPaymentEnd';
import { isVerified } from '@/core/wallet/operations/pendingOperations';
import { readBridgeStatus } from '@/features/transfers/bridge/readBridgeStatus';
import type { confirmSubmittedTransaction } from '@/features/transfers/relay/confirmTransaction';
import { readRelayState, type SentRelayTransfer } from '@/features/transfers/relay/relayOutcome';
import { REQUEST_TERMINAL_OUTCOME, type TrackedRequestTerminalEvent } from '@/frame/trackers/terminalEvents';
import { t } from '@/ui/language';
import { SEND_DESTINATION_BEHAVIOR } from '../sendTypes';
import { isFollowed } from './followedAttempts';
import {
  isSendForgotten,
  PENDING_SEND_OPERATION_KIND,
  type PendingSendOperation,
  readFingerprint,
} from './pendingSendRecord';

/** Those who know how a send ended. Whoever is missing is not asked. */
export interface PendingSendWitnesses {
  bridge?: Pick<BridgeService, 'getStatus'>;
  chainPlatform?: Pick<ChainPlatformService, 'getOperation'>;
  gasless?: Pick<GaslessService, 'getEvmSponsorshipIntent'>;
  confirmTransaction: typeof confirmSubmittedTransaction;
  /**
   * True when the wallet's own transaction has left no trace. From then on it can't count beside another. Undefined when the
   * chain no longer tells what became of a transaction.
   */
  giveUp(record: PendingSendOperation): Promise<boolean | undefined>;
  /** Why the payment of a cash send was never made and can't be any more, if that is so. */
  whyNeverPaid(payment: SentRelayTransfer & { status?: string }): Promise<string | undefined>;
  /** Hears every status that the bridge gives. */
  publishBridgeStatus(requestId: string, status: string): unknown;
}

/** Only a success, or a failure that has moved nothing, frees the send to be made again. */
export type PendingSendEnd = Omit<TrackedRequestTerminalEvent<string>, 'correlationKey'>;

const { SUCCESS, SAFE_FAILURE, RETRY_BLOCKED } = REQUEST_TERMINAL_OUTCOME;

/** How a send that left the device has ended; undefined while nobody can prove it. */
export async function findPendingSendEnd(
  record: PendingSendOperation,
  witnesses: PendingSendWitnesses,
): Promise<PendingSendEnd | undefined> {
  if (record.kind === PENDING_SEND_OPERATION_KIND.RELAY) return askBridge(record, witnesses);
  if (record.operationId) return askChainPlatform(record, witnesses);
  return askChain(record, witnesses);
}

/** What else goes over the bridge becomes the person's own cash. */
export const isCashSend = ({ kind, fingerprint }: PendingSendOperation): boolean =>
  kind === PENDING_SEND_OPERATION_KIND.RELAY &&
  readFingerprint(fingerprint)?.destinationBehavior === SEND_DESTINATION_BEHAVIOR.DIRECT;

export const describeReturned = ({ relayRequestId }: PendingSendOperation): PendingSendEnd => ({
  outcome: SAFE_FAILURE,
  message: t(
    'send.end.cashRefunded',
    'The bridge could not deliver. The money goes back to your prediction account.',
  ),
  metadata: { relayRequestId, relayStatus: 'refunded', safeToRetry: true },
});

/** The bridge has neither delivered a cash send nor given it back. */
export const describeLost = ({ relayRequestId }: PendingSendOperation): PendingSendEnd => ({
  outcome: RETRY_BLOCKED,
  message: describeLostMoney(),
  metadata: { relayRequestId, relayStatus: 'failure', retryBlocked: true },
});

export const describeLostMoney = () => t('relay.card.failed', 'It did not arrive. Support can look for it.');

/** Whether the money of a cash send has come back. */
export const hasComeBack = ({ outcome, metadata }: PendingSendEnd): boolean =>
  outcome === SAFE_FAILURE && readRelayState(String(metadata?.relayStatus)) === 'refunded';

async function askBridge(
  record: PendingSendOperation,
  { bridge, publishBridgeStatus, whyNeverPaid }: PendingSendWitnesses,
): Promise<PendingSendEnd | undefined> {
  const { relayRequestId, txHash: paidBy, updatedAt: startedAt } = record;
  if (!relayRequestId || !bridge) return;
  const answer = await readBridgeStatus(bridge, relayRequestId);
  const { status: relayStatus } = answer;
  if (!relayStatus) return;
  const state = readRelayState(relayStatus);
  const isCash = isCashSend(record);
  const findUnpaid = async (): Promise<PendingSendEnd | undefined> => {
    const txHashes = paidBy ? [paidBy] : [];
    const payment = { requestId: relayRequestId, txHashes, startedAt, status: relayStatus };
    const message = await whyNeverPaid(payment);
    if (!message) return;
    return { outcome: SAFE_FAILURE, message, metadata: { relayRequestId, relayStatus, safeToRetry: true } };
  };
  // Nothing is lost where the network has undone the payment.
  const undone = state === 'failed' ? await findUnpaid() : undefined;
  if (undone) return undone;
  publishBridgeStatus(relayRequestId, relayStatus);
  if (state === 'pending') {
    // Whoever follows cash in this run of the app finds out for themselves. Of a conversion, the approval may be known.
    return (isCash ? isFollowed(record) : paidBy) ? undefined : findUnpaid();
  }
  if (state === 'delivered') {
    const txHash = answer.txHashes?.at(-1) ?? paidBy;
    return { outcome: SUCCESS, result: txHash, metadata: { relayRequestId, txHash } };
  }
  // What comes back to the prediction account can be sent again; a conversion's return is theirs to look for.
  if (isCash) return state === 'refunded' ? describeReturned(record) : describeLost(record);
  const message =
    state === 'refunded'
      ? t(
          'send.end.refunding',
          'Relay is handling a refund. Verify the returned funds before starting another transfer.',
        )
      : t(
          'send.end.relayFailed',
          'Relay reported that the conversion failed after submission. Do not resend until its funds are reconciled.',
        );
  return { outcome: RETRY_BLOCKED, message, metadata: { relayRequestId, relayStatus, retryBlocked: true } };
}

/** A transfer that the wallet sends itself, or has its sponsor send. */
async function askChain(
  record: PendingSendOperation,
  { gasless, confirmTransaction, giveUp }: PendingSendWitnesses,
): Promise<PendingSendEnd | undefined> {
  const chain = readFingerprint(record.fingerprint)?.chain;
  if (!chain) return;
  if (isSendForgotten(record)) return describeForgotten(record.txHash);
  let forgotten: PendingSendEnd | undefined;
  const trace = { ...record, notedAt: record.updatedAt };
  const end = await findPaymentEnd(trace, {
    gasless,
    confirm: (txHash) => confirmTransaction(chain, txHash, { timeoutMs: 0, pollIntervalMs: 0 }),
    async giveUp(txHash) {
      const isGivenUp = await giveUp({ ...record, txHash });
      if (isGivenUp === undefined) forgotten = describeForgotten(txHash);
      return isGivenUp;
    },
  });
  if (!end) return forgotten;
  const { state, txHash } = end;
  if (state === 'arrived') return { outcome: SUCCESS, result: txHash, metadata: { txHash } };
  if (state === 'never sent') return describeNeverSent(txHash);
  return {
    outcome: SAFE_FAILURE,
    message: t('send.end.transferFailed', 'The network confirmed that the transfer failed.'),
    metadata: { txHash, safeToRetry: true },
  };
}

/** It may have arrived long ago, and nobody but the recipient can tell. */
const describeForgotten = (txHash?: string): PendingSendEnd => ({
  outcome: RETRY_BLOCKED,
  message: describeForgottenSend(),
  metadata: { txHash, retryBlocked: true, isForgotten: true },
});

export const describeForgottenSend = () =>
  t(
    'send.end.forgotten',
    'The network no longer tells whether this payment has arrived. Ask the recipient. You can put it away in your portfolio.',
  );

export const describeNeverSent = (txHash?: string): PendingSendEnd => ({
  outcome: SAFE_FAILURE,
  message: describeSafeFailure(),
  metadata: { txHash, safeToRetry: true },
});

const describeSafeFailure = () =>
  t('send.end.safeFailure', 'The transfer failed before completion and is safe to retry.');

async function askChainPlatform(
  { operationId = '', txHash: known }: PendingSendOperation,
  { chainPlatform }: PendingSendWitnesses,
): Promise<PendingSendEnd | undefined> {
  if (!chainPlatform) return;
  const operation = await chainPlatform.getOperation(operationId);
  const { state: operationState, transactionHash, failureReason, safeToRetry } = operation;
  if (isVerified(operationState)) {
    const txHash = transactionHash || known;
    return { outcome: SUCCESS, result: txHash, metadata: { operationId, operationState, txHash } };
  }
  if (operationState !== 'FAILED' && operationState !== 'EXPIRED') return;
  if (safeToRetry === true) {
    return {
      outcome: SAFE_FAILURE,
      message: failureReason || describeSafeFailure(),
      metadata: { operationId, operationState, safeToRetry: true },
    };
  }
  return {
    outcome: RETRY_BLOCKED,
    message:
      failureReason ||
      t(
        'send.end.retryBlocked',
        'The transfer ended, but retry safety was not proven. Do not resend while it is reconciled.',
      ),
    metadata: { operationId, operationState, safeToRetry: false, retryBlocked: true },
  };
}
