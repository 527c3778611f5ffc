import * as v from 'valibot';
import type { UnknownRecord } from '@/core/records';
import { anyRecord, FilledText } from '@/core/schemas';

/** What the backend answers about linked accounts. */

/** Absent and null both read as absent. */
const maybe = <Value>(schema: v.GenericSchema<unknown, Value>) =>
  v.optional(
    v.pipe(
      v.nullable(schema),
      v.transform((value) => value ?? undefined),
    ),
  );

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
  /** Where the cash is. */
  funderAddress: v.nullish(v.string(), ''),
  /** The key that signs for the account. Without it, no device can. */
  signerAddress: maybe(v.string()),
  signatureType: maybe(v.union([v.number(), v.string()])),
  walletType: v.nullish(v.string(), ''),
  /** "verified" once the person has proved that the signer is theirs. */
  ownershipStatus: v.nullish(v.string(), ''),
  /** "ready" once the account is authenticated with the venue. */
  providerAuthentication: v.nullish(v.string(), ''),
  canSign: v.nullish(v.boolean(), false),
  /** The backend's label. Screens show `getLinkedAccountDisplayLabel`. */
  label: v.nullish(v.string(), ''),
});
export type LinkedPredictionAccount = v.InferOutput<typeof Account>;

export const AccountList = v.object({ accounts: v.array(Account) });

const Candidate = v.looseObject({
  accountAddress: FilledText,
  signerAddress: maybe(v.string()),
  /** "eligible" when the app can sign for it. */
  signingEligibility: maybe(v.string()),
});
export type LinkedAccountCandidate = v.InferOutput<typeof Candidate>;

export const Discovery = v.looseObject({
  candidates: v.array(Candidate),
  ownershipProof: maybe(v.looseObject({ typedData: TypedData })),
});
export type LinkedAccountDiscovery = v.InferOutput<typeof Discovery>;

export const Challenge = v.looseObject({ challengeId: FilledText, typedData: TypedData });
export type ProviderAuthenticationChallenge = v.InferOutput<typeof Challenge>;

export const ApprovalStatus = v.looseObject({ ready: v.boolean() });
export type LinkedApprovalStatus = v.InferOutput<typeof ApprovalStatus>;

/** `hashToSign` is hexadecimal; its bytes are signed as a personal message. */
const toSign = { typedData: maybe(TypedData), hashToSign: maybe(v.string()) };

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
  expiresAt: v.nullish(v.string(), ''),
  typedData: TypedData,
  /** As the backend will use them. */
  account: v.pick(Account, ['accountId', 'signerAddress', 'funderAddress', 'signatureType']),
});
export type LinkedOrderPreparation = v.InferOutput<typeof OrderPreparation>;

export const OrderSubmission = v.looseObject({
  orderId: maybe(v.string()),
  orderHash: maybe(v.string()),
  status: v.string(),
  fillReceipt: maybe(anyRecord()),
});
export type LinkedOrderSubmission = v.InferOutput<typeof OrderSubmission>;

export const OrderList = v.looseObject({ orders: v.array(anyRecord()) });

export const TransferPreparation = v.looseObject({
  preparationId: FilledText,
  expiresAt: v.nullish(v.string(), ''),
  signingPayload: v.object({ signatureMode: v.string(), ...toSign }),
});
export type PredictionTransferPreparation = v.InferOutput<typeof TransferPreparation>;

/** "confirmed", "failed", "support_required", or another status while it is still moving. */
export const Transfer = v.looseObject({ transferId: FilledText, status: FilledText });
export type PredictionTransfer = v.InferOutput<typeof Transfer>;
