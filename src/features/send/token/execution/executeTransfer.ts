import type { PortfolioToken } from '@/core/assets/portfolio/portfolioToken';
import type { SendTrace } from '@/core/chains/sendTrace';
import type { ChainOperationState } from '@/core/sdk/chainPlatform/ChainPlatformService';
import { APP_CHAIN } from '@/core/sdk/chains';
import { MPCAuthExpiredError } from '@/core/wallet/mpcErrors';
import { ChainOperationWriteError } from '@/core/wallet/operations/ChainOperationWriteError';
import { isVerified } from '@/core/wallet/operations/pendingOperations';
import { secureTransferService } from '@/core/wallet/secure/secureTransferService';
import type { SolanaTransferReview, TransferResult } from '@/core/wallet/secure/transferRecords';
import { resolveDepositError } from '@/features/transfers/deposits/depositErrors';
import { confirmSubmittedTransaction } from '@/features/transfers/relay/confirmTransaction';
import { t } from '@/ui/language';
import { armClaim, noteTraceOnClaim, recordOnClaim } from '../../pending/claimSteps';
import { PENDING_SEND_OPERATION_STATE, type PendingSendClaim } from '../../pending/pendingSendStore';
import {
  SendConfirmationPendingError,
  SendConfirmedFailureError,
  SendNotBroadcastError,
  textOf,
} from '../../pending/sendFailures';

/** What the person has confirmed. */
export interface TokenTransfer {
  token: PortfolioToken;
  chain: string;
  /** Whole tokens, as they were entered. */
  amount: string;
  senderAddress: string;
  recipientAddress: string;
  preparedSolanaTransfer: SolanaTransferReview | null;
}

/** Sends a token on its own chain, once, and waits a while for proof. Gives the transaction's hash. */
export async function executeTransfer(
  { token, chain, amount, senderAddress, recipientAddress, preparedSolanaTransfer }: TokenTransfer,
  claim: PendingSendClaim,
  onSubmitted: () => void,
): Promise<string> {
  await armClaim(claim, { operationId: preparedSolanaTransfer?.prepared.operationId });
  const transfer = {
    token,
    amount,
    senderAddress,
    recipientAddress,
    preparedSolanaTransfer,
    noteTrace: (trace: SendTrace) => noteTraceOnClaim(claim, trace),
  };
  const result = await secureTransferService.executeSecureTransfer(transfer).catch((error) => {
    // It only throws before it sends: when the session is over, or the wallet did not sign.
    throw error instanceof MPCAuthExpiredError ? error : new SendNotBroadcastError(textOf(error));
  });
  const { txHash, operationId, operationState, broadcast } = result;
  const message = describeRefusal(result.error, chain);
  if (broadcast === false && !txHash && !operationId) throw new SendNotBroadcastError(message);
  const { SUBMITTED, UNKNOWN } = PENDING_SEND_OPERATION_STATE;
  await recordOnClaim(
    claim,
    { state: txHash || operationId ? SUBMITTED : UNKNOWN, operationId, txHash },
    t(
      'send.pending.notSaved',
      'The transfer call returned, but its durable recovery metadata could not be saved. Do not resend it.',
    ),
  );
  if (operationId && operationState) return readOperation(result, operationId, operationState);
  if (!txHash) throw new Error(message);
  onSubmitted();
  // Only the chain knows, whatever the wallet made of a lost answer.
  switch (await confirmSubmittedTransaction(chain, txHash)) {
    case 'confirmed':
      return txHash;
    case 'failed':
      throw new SendConfirmedFailureError(
        t('send.failedOnChain', 'The network confirmed that this transfer failed.'),
      );
    default:
      throw new SendConfirmationPendingError(describePending(), { transactionHash: txHash });
  }
}

/** Nodes say it in their own words. On Solana the backend prepares the transfer, and says it in ours. */
function describeRefusal(error: string | undefined, chain: string): string {
  if (!error) return t('send.failed', 'Transaction failed');
  return chain === APP_CHAIN.SOLANA ? error : resolveDepositError(error, chain);
}

const PENDING_STATES: readonly ChainOperationState[] = ['PREPARED', 'SUBMITTED', 'UNKNOWN'];

/** A transfer that the backend has prepared and followed. */
function readOperation(
  { success, txHash, error, safeToRetry }: TransferResult,
  operationId: string,
  state: ChainOperationState,
): string {
  if (success && txHash && isVerified(state)) return txHash;
  const message = success ? describePending() : error || t('send.failed', 'Transaction failed');
  const operation = { operationId, state, safeToRetry, transactionHash: txHash };
  throw new ChainOperationWriteError(message, operation, success || PENDING_STATES.includes(state));
}

const describePending = () =>
  t('send.pending.confirmation', 'Transfer submitted; confirmation is pending. Do not resend it.');
