import { readText } from '@/core/records';
import type { BridgeService } from '@/core/sdk/chainPlatform/BridgeService';
import type { ChainPlatformService } from '@/core/sdk/chainPlatform/ChainPlatformService';
import { isVerified } from '@/core/wallet/operations/pendingOperations';
import { readRelayState } from '@/features/transfers/relay/relayOutcome';
import { REQUEST_TERMINAL_OUTCOME, type TrackedRequestTerminalEvent } from '@/frame/trackers/terminalEvents';
import { t } from '@/ui/language';
import { SEND_DESTINATION_BEHAVIOR } from '../sendTypes';
import type { confirmSubmittedTransaction } from './confirmTransaction';
import { PENDING_SEND_OPERATION_KIND, type PendingSendOperation, readFingerprint } from './pendingSendRecord';

/** Those who know how a send ended. Whoever is missing is not asked. */
export interface PendingSendWitnesses {
  bridge?: Pick<BridgeService, 'getStatus'>;
  chainPlatform?: Pick<ChainPlatformService, 'getOperation'>;
  confirmTransaction: typeof confirmSubmittedTransaction;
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
  return record.operationId ? askChainPlatform(record, witnesses) : askChain(record, witnesses);
}

async function askBridge(
  { relayRequestId, txHash: paidBy, fingerprint }: PendingSendOperation,
  { bridge, publishBridgeStatus }: PendingSendWitnesses,
): Promise<PendingSendEnd | undefined> {
  if (!relayRequestId || !bridge) return;
  const answer = await bridge.getStatus(relayRequestId);
  const relayStatus = readText(answer?.status);
  if (!relayStatus) return;
  publishBridgeStatus(relayRequestId, relayStatus);
  const state = readRelayState(relayStatus);
  if (state === 'pending') return;
  if (state === 'delivered') {
    const txHash = (Array.isArray(answer.txHashes) && readText(answer.txHashes.at(-1))) || paidBy;
    return { outcome: SUCCESS, result: txHash, metadata: { relayRequestId, txHash } };
  }
  // What comes back to the prediction account can be sent again; a conversion's return is theirs to look for.
  const isCash = readFingerprint(fingerprint)?.destinationBehavior === SEND_DESTINATION_BEHAVIOR.DIRECT;
  if (state === 'refunded' && isCash) {
    return {
      outcome: SAFE_FAILURE,
      message: t(
        'send.end.cashRefunded',
        'The bridge could not deliver. The money goes back to your prediction account.',
      ),
      metadata: { relayRequestId, relayStatus, safeToRetry: true },
    };
  }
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

async function askChain(
  { fingerprint, txHash }: PendingSendOperation,
  { confirmTransaction }: PendingSendWitnesses,
): Promise<PendingSendEnd | undefined> {
  const chain = readFingerprint(fingerprint)?.chain;
  if (!txHash || !chain) return;
  switch (await confirmTransaction(chain, txHash, { timeoutMs: 0, pollIntervalMs: 0 })) {
    case 'confirmed':
      return { outcome: SUCCESS, result: txHash, metadata: { txHash } };
    case 'failed':
      return {
        outcome: SAFE_FAILURE,
        message: t('send.end.transferFailed', 'The network confirmed that the transfer failed.'),
        metadata: { txHash, safeToRetry: true },
      };
  }
}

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
      message:
        failureReason ||
        t('send.end.safeFailure', 'The transfer failed before completion and is safe to retry.'),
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
