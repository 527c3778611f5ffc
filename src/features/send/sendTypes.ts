/** The words that all of a send shares: its steps, its store, its pending records and its reports. */

/** Two sources of money: a token of the wallet, on its own chain, and prediction cash, which arrives as USDC. */
export const SEND_SOURCE = { CASH: 'cash', TOKEN: 'token' } as const;
export type SendSource = (typeof SEND_SOURCE)[keyof typeof SEND_SOURCE];

export const SEND_STEP = {
  ASSET: 'asset',
  /** The first one: back leads out of the flow. */
  RECIPIENT: 'recipient',
  AMOUNT: 'amount',
  REVIEW: 'review',
  RESULT: 'result',
} as const;
export type SendStep = (typeof SEND_STEP)[keyof typeof SEND_STEP];

export const SEND_STATUS = {
  IDLE: 'IDLE',
  PENDING: 'PENDING',
  SUCCESS: 'SUCCESS',
  FAILED: 'FAILED',
  /** Something may be on its way, and nobody knows yet: sending again is locked. */
  SUBMISSION_UNKNOWN: 'SUBMISSION_UNKNOWN',
} as const;
export type SendStatus = (typeof SEND_STATUS)[keyof typeof SEND_STATUS];

export const RECIPIENT_STATUS = {
  IDLE: 'idle',
  /** A username is being typed; its look-up starts after a pause. */
  TYPING: 'typing',
  RESOLVING: 'resolving',
  VALID_ADDRESS: 'valid_address',
  RESOLVED_USERNAME: 'resolved_username',
  RESOLVED_ENS: 'resolved_ens',
  RESOLVED_SOL_DOMAIN: 'resolved_sol_domain',
  /** No address that this send can use. */
  INVALID: 'invalid',
  NOT_FOUND: 'not_found',
} as const;
export type RecipientStatus = (typeof RECIPIENT_STATUS)[keyof typeof RECIPIENT_STATUS];

export const RECIPIENT_KIND = {
  /** Typed, or one of the recents. */
  DIRECT: 'direct',
  USERNAME: 'username',
  CONTACT: 'contact',
  /** The person's own account on the prediction venue. */
  PREDICTION_MARKETS: 'prediction_markets',
} as const;
export type RecipientKind = (typeof RECIPIENT_KIND)[keyof typeof RECIPIENT_KIND];

export const SEND_DESTINATION_BEHAVIOR = {
  BLOCKED: 'blocked',
  DIRECT: 'direct',
  /** The recipient gets another token than the one that is sent. */
  CONVERSION: 'conversion',
} as const;
export type SendDestinationBehavior =
  (typeof SEND_DESTINATION_BEHAVIOR)[keyof typeof SEND_DESTINATION_BEHAVIOR];

export const SEND_DESTINATION_CLASS = {
  ORDINARY: 'ordinary',
  PREDICTION_MARKETS: 'prediction_markets',
} as const;
export type SendDestinationClass = (typeof SEND_DESTINATION_CLASS)[keyof typeof SEND_DESTINATION_CLASS];

/** Which addresses a chain understands: "eip155" are all EVM chains. */
export type AddressFamily = 'eip155' | 'solana';

/** A recipient's address in each family; a username may have both. */
export type DestinationAddresses = Readonly<Partial<Record<AddressFamily, string>>>;

/** Whom the money goes to. */
export interface SendRecipient {
  address: string;
  /** "Prediction Markets", "maya.nuvra", or the name of a contact or recent. */
  label: string | null;
  status: RecipientStatus;
  /** The chain that the address is meant for in this send. */
  chain: string;
  kind: RecipientKind;
  destinationAddresses: DestinationAddresses;
}
