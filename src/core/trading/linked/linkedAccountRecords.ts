import * as v from 'valibot';
import type { UnknownRecord } from '@/core/records';
import { AnyText, anyRecord, FilledText, Flag, validItems, whenGiven } from '@/core/schemas';

/** What the backend answers about linked accounts. */

/** EIP-712 data; `types` may include `EIP712Domain`. */
export interface LinkedTypedData {
  domain: UnknownRecord;
  types: Record<string, readonly { name: string; type: string }[]>;
  primaryType?: string;
  message: UnknownRecord;
}
const TypedData = anyRecord<LinkedTypedData>();

const Account = v.object({
  /** The key of the account everywhere: stores, selections, route parameters, query keys. */
  accountId: FilledText,
  /** Whose positions, orders and history are shown. */
  accountAddress: FilledText,
  /** Where the cash is; empty when nobody says. */
  funderAddress: AnyText,
  /** The key that signs for the account. Without it, no device can. */
  signerAddress: whenGiven(v.string()),
  signatureType: whenGiven(v.union([v.number(), v.string()])),
  walletType: AnyText,
  /** "verified" once the person has proved that the signer is theirs. */
  ownershipStatus: AnyText,
  /** "ready" once the account is authenticated with the venue. */
  providerAuthentication: AnyText,
  canSign: Flag,
  /** The backend's label. Screens show `getLinkedAccountDisplayLabel`. */
  label: AnyText,
});
export type LinkedPredictionAccount = v.InferOutput<typeof Account>;

/** An account that was left out would hand its trades to another one: then the list fails, and the last one stays. */
export const AccountList = v.object({ accounts: v.array(Account) });

const Candidate = v.looseObject({
  accountAddress: FilledText,
  signerAddress: whenGiven(v.string()),
  /** "eligible" when the app can sign for it. */
  signingEligibility: whenGiven(v.string()),
});
export type LinkedAccountCandidate = v.InferOutput<typeof Candidate>;

export const Discovery = v.looseObject({
  candidates: validItems(Candidate),
  ownershipProof: whenGiven(v.looseObject({ typedData: TypedData })),
});
export type LinkedAccountDiscovery = v.InferOutput<typeof Discovery>;

export const Challenge = v.looseObject({ challengeId: FilledText, typedData: TypedData });
export type ProviderAuthenticationChallenge = v.InferOutput<typeof Challenge>;

export const ApprovalStatus = v.looseObject({ ready: v.boolean() });
export type LinkedApprovalStatus = v.InferOutput<typeof ApprovalStatus>;

/** `hashToSign` is hexadecimal; its bytes are signed as a personal message. */
const toSign = {
  typedData: whenGiven(TypedData),
  hashToSign: whenGiven(v.string()),
  /** The transaction of which a Safe's owner signs the hash. */
  safeTransaction: whenGiven(v.unknown()),
  /** What a relay may do for the owner of a wallet that was made for an email address. */
  relayedTransaction: whenGiven(v.unknown()),
};

export const ApprovalPreparation = v.variant('ready', [
  v.object({ ready: v.literal(true) }),
  v.object({
    ready: v.literal(false),
    preparationId: FilledText,
    signingPayload: v.object({ mode: v.string(), ...toSign }),
  }),
]);
export type LinkedApprovalPreparation = v.InferOutput<typeof ApprovalPreparation>;

export const OrderPreparation = v.looseObject({
  preparationId: FilledText,
  orderHash: FilledText,
  expiresAt: AnyText,
  typedData: TypedData,
  /** As the backend will use them. */
  account: v.pick(Account, ['accountId', 'signerAddress', 'funderAddress', 'signatureType']),
});
export type LinkedOrderPreparation = v.InferOutput<typeof OrderPreparation>;

export const OrderSubmission = v.looseObject({
  orderId: whenGiven(v.string()),
  orderHash: whenGiven(v.string()),
  status: v.string(),
  fillReceipt: whenGiven(anyRecord()),
});
export type LinkedOrderSubmission = v.InferOutput<typeof OrderSubmission>;

export const OrderList = v.looseObject({ orders: v.array(v.unknown()) });

export const TransferPreparation = v.looseObject({
  preparationId: FilledText,
  expiresAt: AnyText,
  signingPayload: v.object({ signatureMode: v.string(), ...toSign }),
});
export type PredictionTransferPreparation = v.InferOutput<typeof TransferPreparation>;

/** "confirmed", "failed", "support_required", or another status while it is still moving. */
export const Transfer = v.looseObject({ transferId: FilledText, status: FilledText });
export type PredictionTransfer = v.InferOutput<typeof Transfer>;
