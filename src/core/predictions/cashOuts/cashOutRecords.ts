import type { TypedDataRecord } from '../purchases/purchaseRecords';

/** Money on its way from prediction cash or a wallet to a bank account. */

export const cashOutStates = ['owed', 'sent', 'settled', 'failed'] as const;
export const cashOutStages = [
  'consolidating',
  'awaiting_transfer_signature',
  'converting',
  'choose_payout',
  'finish_sending',
  'sent',
  'settled',
  'failed',
] as const;
export const cashOutNextActions = [
  'SIGN_CONSOLIDATION',
  'SIGN_TRANSFER',
  'WAIT',
  'CHOOSE_PAYOUT',
  'SEND_DEPOSIT',
  'NONE',
] as const;

export type CashOutState = (typeof cashOutStates)[number];
export type CashOutStage = (typeof cashOutStages)[number];
export type CashOutNextAction = (typeof cashOutNextActions)[number];
export type CashOutSource = 'cash' | 'wallet_usdc';

export interface CashOutStatus {
  version: 'cash-out-v1';
  /** Chosen by the app when it creates the record. */
  cashOutId: string;
  state: CashOutState;
  stage: CashOutStage;
  /** Still running. */
  active: boolean;
  clientDismissed: boolean;
  /** A higher revision is newer. */
  revision: number;
  createdAt: string;
  updatedAt: string;
  nextAction: CashOutNextAction;
  /** `amount` in USDC base units. */
  request: { amount: string; source: CashOutSource; recipientAddress: string };
  legs: CashOutLegs;
}

export interface CashOutLegs {
  consolidation?: {
    relayRequestId: string;
    sourceDebitRaw: string;
    minimumCreditUsd: string;
    quoteExpiresAt: string;
    submittedAt?: string;
    creditedAt?: string;
    failedAt?: string;
  };
  transfer?: {
    bridgeDepositAddress: string;
    amount: string;
    quoteEconomicsFingerprint: string;
    creditedAt?: string;
    creditedUsdc?: string;
    sourceTxHash?: string;
  };
  payout?: {
    partnerOrderId: string;
    depositAmount?: string;
    /** The payout partner's own order id. */
    providerOrderId?: string;
    depositAddress?: string;
    depositTxHash?: string;
  };
}

export type CashOutAuthorization =
  | {
      kind: 'polymarket_source_transfer';
      authorizationId: string;
      typedData: TypedDataRecord;
      ownerAddress: string;
      depositWalletAddress: string;
      nonce: string;
      deadline: string;
      exactTransfer: { amount: string; toAddress: string };
    }
  | {
      kind: 'hip4_send_asset';
      authorizationId: string;
      action: Record<string, unknown>;
      nonce: number;
      eip712PrimaryType: 'HyperliquidTransaction:UsdSend';
      eip712Types: Record<string, { name: string; type: string }[]>;
    };

export interface CashOutEnvelope {
  cashOut: CashOutStatus;
  /** Absent when no signature is needed now. */
  authorization: CashOutAuthorization | undefined;
}

export interface CreateCashOutRequest {
  cashOutId: string;
  amount: string;
  source: CashOutSource;
  fiatCurrency: string;
  payoutMethodId?: string;
}

export interface CashOutAuthorizationRequest {
  kind: CashOutAuthorization['kind'];
  authorizationId: string;
  signature: unknown;
}
