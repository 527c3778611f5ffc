import * as v from 'valibot';
import {
  anyRecord,
  BaseUnits,
  DateText,
  DecimalText,
  FilledText,
  Identifier,
  PositiveWhole,
  plainObject,
} from '@/core/schemas';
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
const cashOutNextActions = [
  'SIGN_CONSOLIDATION',
  'SIGN_TRANSFER',
  'WAIT',
  'CHOOSE_PAYOUT',
  'SEND_DEPOSIT',
  'NONE',
] as const;

/** The payout partner's and the chain's own references. An odd one must not hide a cash-out that is under way. */
const Reference = v.optional(v.custom<string>(() => true));

const LegsSchema = plainObject({
  consolidation: v.optional(
    v.object({
      relayRequestId: v.string(),
      sourceDebitRaw: BaseUnits,
      minimumCreditUsd: DecimalText,
      quoteExpiresAt: DateText,
      submittedAt: v.optional(DateText),
      creditedAt: v.optional(DateText),
      failedAt: v.optional(DateText),
    }),
  ),
  transfer: v.optional(
    v.object({
      bridgeDepositAddress: FilledText,
      amount: BaseUnits,
      quoteEconomicsFingerprint: v.string(),
      creditedAt: v.optional(DateText),
      creditedUsdc: v.optional(BaseUnits),
      sourceTxHash: Reference,
    }),
  ),
  payout: v.optional(
    v.object({
      partnerOrderId: FilledText,
      depositAmount: v.optional(DecimalText),
      /** The payout partner's own order id. */
      providerOrderId: Reference,
      depositAddress: Reference,
      depositTxHash: Reference,
    }),
  ),
});

export const CashOutStatusSchema = v.pipe(
  v.object({
    version: v.literal('cash-out-v1'),
    /** Chosen by the app when it creates the record. */
    cashOutId: Identifier,
    state: v.picklist(cashOutStates),
    stage: v.picklist(cashOutStages),
    /** Still running. */
    active: v.boolean(),
    clientDismissed: v.boolean(),
    /** A higher revision is newer. */
    revision: PositiveWhole,
    createdAt: DateText,
    updatedAt: DateText,
    nextAction: v.picklist(cashOutNextActions),
    /** `amount` in USDC base units. */
    request: v.object({
      amount: BaseUnits,
      source: v.picklist(['cash', 'wallet_usdc']),
      recipientAddress: FilledText,
    }),
    legs: LegsSchema,
  }),
  v.check(({ state, stage }) => state === 'owed' || stage === state),
  v.check(({ active, state, nextAction }) =>
    active ? nextAction !== 'NONE' : state === 'settled' || state === 'failed',
  ),
  // "Sent" is only believed with the payout partner's own order to prove it.
  v.check(({ state, legs }) => state !== 'sent' || v.is(FilledText, legs.payout?.providerOrderId)),
);

/** What the exchange has signed for a payment: the first only while the account's balances are not one. */
export const USD_SEND = 'HyperliquidTransaction:UsdSend';
export const SEND_ASSET = 'HyperliquidTransaction:SendAsset';

export const CashOutAuthorizationSchema = v.variant('kind', [
  v.object({
    kind: v.literal('polymarket_source_transfer'),
    authorizationId: FilledText,
    typedData: anyRecord<TypedDataRecord>(),
    ownerAddress: FilledText,
    depositWalletAddress: FilledText,
    nonce: v.string(),
    deadline: v.string(),
    exactTransfer: v.object({ amount: BaseUnits, toAddress: FilledText }),
  }),
  v.pipe(
    v.object({
      kind: v.literal('hip4_send_asset'),
      authorizationId: FilledText,
      action: anyRecord(),
      nonce: PositiveWhole,
      eip712PrimaryType: v.picklist([USD_SEND, SEND_ASSET]),
      eip712Types: anyRecord<Record<string, { name: string; type: string }[]>>(),
    }),
    v.check(({ eip712Types, eip712PrimaryType }) => Array.isArray(eip712Types[eip712PrimaryType])),
  ),
]);

export type CashOutStatus = v.InferOutput<typeof CashOutStatusSchema>;
export type CashOutAuthorization = v.InferOutput<typeof CashOutAuthorizationSchema>;
export type CashOutState = CashOutStatus['state'];
export type CashOutStage = CashOutStatus['stage'];
export type CashOutNextAction = CashOutStatus['nextAction'];
export type CashOutSource = CashOutStatus['request']['source'];
export type CashOutLegs = CashOutStatus['legs'];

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
