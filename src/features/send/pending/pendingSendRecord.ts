import * as v from 'valibot';
import { parseJson } from '@/core/records';
import { FilledText, maybe } from '@/core/schemas';
import { APP_CHAIN } from '@/core/sdk/chains';
import { SEND_DESTINATION_BEHAVIOR, type SendDestinationBehavior } from '../sendTypes';

export const PENDING_SEND_OPERATION_KIND = {
  /** A transfer on the token's own chain. */
  DIRECT: 'direct',
  /** What goes over the Relay bridge. */
  RELAY: 'relay',
} as const;
export type PendingSendKind = (typeof PENDING_SEND_OPERATION_KIND)[keyof typeof PENDING_SEND_OPERATION_KIND];

export const PENDING_SEND_OPERATION_STATE = {
  /** Nothing has left the device. */
  PREPARING: 'PREPARING',
  SUBMITTED: 'SUBMITTED',
  /** Something may have left. */
  UNKNOWN: 'UNKNOWN',
} as const;
export type PendingSendState =
  (typeof PENDING_SEND_OPERATION_STATE)[keyof typeof PENDING_SEND_OPERATION_STATE];

/** What the person reads of a send: "25 USDC", "Maya". */
const SendLabel = v.object({ amount: FilledText, recipient: FilledText });
export type SendLabel = v.InferOutput<typeof SendLabel>;

const Time = v.pipe(v.number(), v.finite());
const identifier = v.optional(FilledText);

/** A send whose outcome nobody has proven. Times are in milliseconds, by the server's clock. */
export const PendingSendOperation = v.pipe(
  v.object({
    version: v.literal(1),
    accountScope: FilledText,
    fingerprint: FilledText,
    kind: v.enum(PENDING_SEND_OPERATION_KIND),
    state: v.enum(PENDING_SEND_OPERATION_STATE),
    safeToRetry: v.literal(false),
    createdAt: Time,
    updatedAt: Time,
    /** Known to nobody but the attempt that wrote the record. */
    attemptNonce: identifier,
    /** After this, an attempt that has sent nothing is taken for abandoned. */
    preparingExpiresAt: v.optional(Time),
    expiresAt: v.optional(Time),
    /** Of a transfer that the backend has prepared. */
    operationId: identifier,
    relayRequestId: identifier,
    /** Of a transfer that the backend pays for: until it is confirmed, it has no other name. */
    sponsorshipIntentId: identifier,
    /** Of the latest transaction. */
    txHash: identifier,
    /** Of that transaction, when the wallet itself sends it. */
    nonce: maybe(v.number()),
    label: maybe(SendLabel),
    /** The person has heard of an end that leaves the record where it is. */
    isTold: maybe(v.boolean()),
    /** The money has come back. It holds nothing up any more, and stays until the person puts it away. */
    hasReturned: maybe(v.boolean()),
    /** The bridge has lost it, and the person was told when they wanted to make the same send again. As above. */
    isLost: maybe(v.boolean()),
  }),
  v.check((record) => (record.attemptNonce === undefined) === (record.preparingExpiresAt === undefined)),
);
export type PendingSendOperation = v.InferOutput<typeof PendingSendOperation>;

/**
 * Whether its chain no longer tells what became of it. For sends of other kinds, `isTold` means that the backend or the
 * bridge has reported an end.
 */
export const isSendForgotten = ({ kind, operationId, isTold }: PendingSendOperation): boolean =>
  kind === PENDING_SEND_OPERATION_KIND.DIRECT && !operationId && isTold === true;

/** Proves that an attempt owns its record. Whoever claims the same send later gets another nonce. */
export interface PendingSendClaim {
  accountScope: string;
  fingerprint: string;
  attemptNonce: string;
}

export function getPendingSendOperationClaim({
  accountScope,
  fingerprint,
  attemptNonce,
}: PendingSendOperation): PendingSendClaim | undefined {
  return attemptNonce ? { accountScope, fingerprint, attemptNonce } : undefined;
}

/** Everything that makes two sends the same. */
export interface PendingSendTerms {
  /** For cash, the network on which it arrives. */
  chain: string;
  tokenAddress: string;
  senderAddress: string;
  recipientAddress: string;
  /** In base units. */
  amountRaw: string;
  /** "direct" for cash, too: "conversion" is what becomes the person's own cash. */
  destinationBehavior: SendDestinationBehavior;
}

const FINGERPRINT_PREFIX = 'send:v1:';

export function buildPendingSendFingerprint(terms: PendingSendTerms): string {
  const { chain, amountRaw, destinationBehavior } = terms;
  if (!/^[1-9]\d*$/.test(amountRaw)) {
    throw new Error('Cannot build a send fingerprint with an invalid amount.');
  }
  if (destinationBehavior === SEND_DESTINATION_BEHAVIOR.BLOCKED) {
    throw new Error('Cannot build a send fingerprint for a blocked destination.');
  }
  const readAddress = (text: string, name: string) => {
    const address = text.trim();
    if (!address) throw new Error(`Cannot build a send fingerprint without a ${name} address.`);
    return chain === APP_CHAIN.SOLANA ? address : address.toLowerCase();
  };
  const addresses = [
    readAddress(terms.tokenAddress, 'token'),
    readAddress(terms.senderAddress, 'sender'),
    readAddress(terms.recipientAddress, 'recipient'),
  ];
  return FINGERPRINT_PREFIX + JSON.stringify([chain, ...addresses, amountRaw, destinationBehavior]);
}

/** What a fingerprint says of its send; undefined for a text that is none. */
export function readFingerprint(
  fingerprint: string,
): { chain: string; sender: string; recipient: string; destinationBehavior: unknown } | undefined {
  if (!fingerprint.startsWith(FINGERPRINT_PREFIX)) return undefined;
  const terms = parseJson(fingerprint.slice(FINGERPRINT_PREFIX.length));
  if (!Array.isArray(terms) || typeof terms[0] !== 'string') return undefined;
  return {
    chain: terms[0].trim(),
    sender: String(terms[2]),
    recipient: String(terms[3]),
    destinationBehavior: terms.at(-1),
  };
}

/** The key under which the end of a send is told to its request (`frame/trackers`). */
export function buildPendingSendRequestCorrelation(claim: PendingSendClaim): string {
  const read = (text: string, name: string) => {
    const part = text.trim();
    if (!part) throw new Error(`Cannot correlate a pending Send without ${name}.`);
    return part;
  };
  const parts = [
    read(claim.accountScope, 'an account scope'),
    read(claim.fingerprint, 'a fingerprint'),
    read(claim.attemptNonce, 'an attempt nonce'),
  ];
  return `pending-send-request:v1:${JSON.stringify(parts)}`;
}
