import type { PortfolioToken } from '@/core/assets/portfolio/portfolioToken';
import type { SolanaTransferReview } from '@/core/wallet/secure/transferRecords';
import type { ContractWallet } from './recipient/contractWallet';
import {
  RECIPIENT_STATUS,
  type RecipientKind,
  type RecipientStatus,
  SEND_SOURCE,
  SEND_STATUS,
  SEND_STEP,
  type SendRecipient,
  type SendSource,
  type SendStatus,
  type SendStep,
} from './sendTypes';
import { type ContractRecipientCheck, NO_CONTRACT_RECIPIENT } from './tokenContracts';

/** What a send starts from. */
export interface SendSession {
  source: SendSource;
  token: PortfolioToken | null;
  /** The token's chain. For cash, the network on which it arrives, once one is chosen. */
  chain: string | null;
  /** The person's own wallet on `chain`. */
  senderAddress: string | null;
  /** Whether the person may change the token. */
  enableTokenSelection: boolean;
}

interface RecipientState {
  recipient: SendRecipient | null;
  // The same once more, field by field, for those who follow only one.
  recipientAddress: string | null;
  recipientLabel: string | null;
  recipientStatus: RecipientStatus;
  recipientChain: string | null;
  recipientKind: RecipientKind | null;
  contractCheck: ContractRecipientCheck;
  /** Set once the chains have said that the recipient's wallet is a contract. */
  contractWallet: ContractWallet | null;
  /** Cash only: a network has been chosen for this recipient. */
  deliveryNetworkConfirmed: boolean;
  /** The person has read that the address only looks like one they know. */
  lookalikeAcknowledged: boolean;
}

interface AmountState {
  /** As it was typed. */
  amountStr: string;
  isMaxAmount: boolean;
  memo: string;
  /** In the chain's own coin. */
  feeNative: number;
  feeNativeFormatted: string | null;
  isFeeLoading: boolean;
}

interface PreparedTransferState {
  isSolanaTransferPreparing: boolean;
  /** Sends exactly what was prepared, so it goes with every change of the amount, the recipient or the token. */
  preparedSolanaTransfer: SolanaTransferReview | null;
  solanaTransferPreparationError: string | null;
}

interface OutcomeState {
  sendStatus: SendStatus;
  sendError: string | null;
  sendOperationId: string | null;
  sendOperationState: string | null;
  sendOperationSafeToRetry: boolean | null;
  sendOperationTransactionHash: string | null;
  sendRelayRequestId: string | null;
  /** What the result shows: the transaction's hash, or the request id of a cash send. */
  sendTransactionHash: string | null;
}

export interface SendFlowState
  extends SendSession,
    RecipientState,
    AmountState,
    PreparedTransferState,
    OutcomeState {
  step: SendStep;
  /** What stands in the recipient's field. */
  recipientInput: string;
}

export const NO_RECIPIENT: RecipientState = {
  recipient: null,
  recipientAddress: null,
  recipientLabel: null,
  recipientStatus: RECIPIENT_STATUS.IDLE,
  recipientChain: null,
  recipientKind: null,
  contractCheck: NO_CONTRACT_RECIPIENT,
  contractWallet: null,
  deliveryNetworkConfirmed: false,
  lookalikeAcknowledged: false,
};

export const NO_AMOUNT: AmountState = {
  amountStr: '',
  isMaxAmount: false,
  memo: '',
  feeNative: 0,
  feeNativeFormatted: null,
  isFeeLoading: false,
};

export const NOTHING_PREPARED: PreparedTransferState = {
  isSolanaTransferPreparing: false,
  preparedSolanaTransfer: null,
  solanaTransferPreparationError: null,
};

export const NOT_SENT: OutcomeState = {
  sendStatus: SEND_STATUS.IDLE,
  sendError: null,
  sendOperationId: null,
  sendOperationState: null,
  sendOperationSafeToRetry: null,
  sendOperationTransactionHash: null,
  sendRelayRequestId: null,
  sendTransactionHash: null,
};

export const NO_SESSION: SendFlowState = {
  step: SEND_STEP.RECIPIENT,
  source: SEND_SOURCE.CASH,
  token: null,
  chain: null,
  senderAddress: null,
  enableTokenSelection: true,
  recipientInput: '',
  ...NO_RECIPIENT,
  ...NO_AMOUNT,
  ...NOTHING_PREPARED,
  ...NOT_SENT,
};
