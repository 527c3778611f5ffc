import type { NoteTrace } from '@/core/chains/sendTrace';
import type { SolanaTransfer } from '@/core/chains/solana/compareMessages';
import type { ChainOperation, ChainOperationState } from '@/core/sdk/chainPlatform/ChainPlatformService';

/** What a transfer reads of a token's record. */
export interface TransferToken {
  chainID: string;
  /** Contract, mint, or the chain's marker for its native coin. */
  address: string;
  decimals?: number | null;
  is_native?: boolean | null;
  extensions?: { assetKeyV2?: { chain: string; kind: string; address?: string | null } } | null;
}

export interface TransferRequest {
  token: TransferToken;
  /** Whole tokens. */
  amount: string | number;
  senderAddress: string;
  recipientAddress: string;
  /** Solana only: the backend pays the fee and sends. */
  moonPayTransactionId?: string;
  preparedSolanaTransfer?: SolanaTransferReview | null;
  /** Whether the fee of a sponsored transfer is taken out of the amount or comes on top. */
  gaslessFeeTreatment?: 'deduct' | 'add';
  noteTrace?: NoteTrace;
}

/** A Solana transfer that is prepared, and waits for the person's yes. */
export interface SolanaTransferReview {
  prepared: ChainOperation;
  attemptScope: string;
  submitIdempotencyKey: string;
  /** What it has to be, as the person sees it. */
  transfer: SolanaTransfer;
}

export interface TransferResult {
  success: boolean;
  /** With a failure, too, as soon as it is known. */
  txHash?: string;
  error?: string;
  /** Of a failure: false only when surely nothing has been sent. */
  broadcast?: boolean;
  operationId?: string;
  operationState?: ChainOperationState;
  safeToRetry?: boolean;
  /** Confirmed, but not yet for good. */
  settling?: boolean;
}
