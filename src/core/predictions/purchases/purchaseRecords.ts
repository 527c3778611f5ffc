/*
 * Types the records that a purchase exchanges with the backend: the request, the preparation to be
 * signed, the execution with its signatures, and the status that follows. purchaseId and
 * preparationId link these steps, and authorizationId pairs a signature with what was prepared.
 * Amounts in the answers are decimal strings, which keeps their digits as written. The one runtime
 * value is the list of states, which the status reader checks against.
 */
import type { UnknownRecord } from '@/core/records';

/** A purchase that the backend carries out in one go, from preparation to the final fill. */

export type PurchasePlatform = 'polymarket' | 'hyperliquid';
export type OutcomeSide = 'YES' | 'NO';

export interface PredictionPurchaseRequest {
  /** A fresh UUID for each preparation. */
  purchaseId: string;
  socialAttribution?: object;
  marketId: string;
  platform: PurchasePlatform;
  /** Polymarket only. */
  outcomeTokenId?: string;
  /** Hyperliquid only. */
  outcome?: OutcomeSide;
  amountUsd: string | number;
  maxOrderPrice?: string | number;
  agentAddress?: string;
  allowHip4Setup?: boolean;
}

/** The sponsored first prediction; further members of the welcome selection pass through. */
export interface WelcomePurchaseRequest {
  purchaseId: string;
  marketId: string;
  /** "managed:" and the lower-case owner address. */
  accountId: string;
  /** 0 for YES. */
  outcomeIndex: number;
  [member: string]: unknown;
}

export interface ExecutePurchaseRequest {
  purchaseId: string;
  preparationId: string;
  /**
   * The reader refuses a preparation with a repeated authorizationId, so the id is enough to find
   * what a signature belongs to.
   */
  authorizations: { authorizationId: string; signature: unknown }[];
}

/**
 * Test kind before reading further: orderHash exists only for Polymarket and cloid only for
 * Hyperliquid. The reader compares that value with the order to be signed.
 */
type PurchaseTarget =
  | { kind: 'hip4_ioc'; cloid: string; shares: string }
  | {
      kind: 'polymarket_fak' | 'polymarket_fok';
      orderHash: string;
      collateralUsd: string;
      sharesAtLimit: string;
    };

type CashPocketName = 'hyperliquid_owner_usdc' | 'polymarket_managed_pusd';

/**
 * Money moved between the platforms to pay for the order. For example, 1.03 is debited for a
 * credit of at least 1, with 0.03 in fees and no impact.
 */
export interface PurchaseFunding {
  sourcePocket: CashPocketName;
  targetPocket: CashPocketName;
  debitUsd: string;
  minimumCreditUsd: string;
  explicitFeesUsd: string;
  impactUsd: string;
}

interface PurchaseSponsorship {
  kind: 'first_prediction';
  userPaymentUsd: '0';
  grantOperationId: string;
  controlledTest?: true;
  budgetUsd?: '1.10';
}

export interface PredictionPurchaseTerms {
  platform: PurchasePlatform;
  marketId: string;
  outcome: OutcomeSide;
  /**
   * Optional because a status may come without it; in a Polymarket preparation the reader demands
   * it, along with a label that is not blank.
   */
  outcomeTokenId?: string;
  outcomeLabel?: string;
  requestedNotionalUsd: string;
  expectedShares: string;
  maximumPrice: string;
  venueFeeReserveUsd: string;
  /**
   * The member itself must be there: null is accepted, undefined is refused.
   */
  estimatedVenueFeeUsd: string | null;
  feeBasis: 'currently_fee_free' | 'published_curve';
  target: PurchaseTarget;
  /**
   * Null for a purchase without a transfer. When it is set, the preparation must hold one more
   * authorization, for the source.
   */
  funding: PurchaseFunding | null;
  sponsorship?: PurchaseSponsorship;
}

/** EIP-712 data as a wallet signs it. */
export interface TypedDataRecord {
  domain?: UnknownRecord;
  types?: Record<string, { name: string; type: string }[]>;
  primaryType?: string;
  message?: UnknownRecord;
  [member: string]: unknown;
}

interface AuthorizationBase {
  authorizationId: string;
  preparationId: string;
  display: UnknownRecord;
}

/**
 * A preparation holds one target order, a transfer if the terms have funding, and on Hyperliquid
 * up to three set-up steps.
 */
export type PredictionPurchaseAuthorization = AuthorizationBase &
  (
    | {
        kind: 'polymarket_target_order';
        typedData: TypedDataRecord;
        /**
         * signatureType decides where the signed message keeps its token: inside contents for 3,
         * directly in the message for 0, 1 and 2.
         */
        orderData: { tokenId: string; signatureType: number; maker: string; [member: string]: unknown };
        orderType: 'FAK' | 'FOK';
        orderHash: string;
        pricePerShareWei: string;
      }
    | { kind: 'polymarket_source_transfer'; typedData: TypedDataRecord; ownerAddress?: string }
    | {
        kind: 'hip4_target_order';
        action: {
          network: 'mainnet';
          purpose: 'prediction_execution';
          /**
           * A tuple of one: the reader refuses a second order, and c has to equal the cloid of the
           * target.
           */
          action: { orders: [{ c: string; [member: string]: unknown }]; [member: string]: unknown };
          ownerAddress: string;
          intentId: string;
          /**
           * Set-up nonces are counted from this one: 100 here means 101, 102 and 103 for the three
           * steps.
           */
          nonce: number;
          expectedAgentAddress?: string;
        };
      }
    | {
        kind: 'hip4_send_asset';
        action: { typedData: TypedDataRecord; [member: string]: unknown };
        ownerAddress?: string;
      }
    | {
        kind: 'hip4_account_setup';
        step: Hip4SetupStep;
        ownerAddress: string;
        nonce: number;
        action: UnknownRecord;
        typedData: TypedDataRecord;
      }
  );

type Hip4SetupStep = 'approve_agent' | 'unified_account' | 'approve_builder_fee';

export interface PredictionPurchasePreparation {
  version: 'prediction-purchase-preparation-v1';
  purchaseId: string;
  preparationId: string;
  /** Can be executed only before both dates. */
  expiresAt: string;
  executionExpiresAt: string;
  terms: PredictionPurchaseTerms;
  authorizations: PredictionPurchaseAuthorization[];
}

/**
 * A constant and not just a type, so that the reader can test strings at run time and
 * PurchaseState follows from the same list. A state that is missing here gets the whole status
 * refused.
 */
export const PURCHASE_STATES = [
  'accepted',
  'source_submitting',
  'funding',
  'target_submitting',
  'target_unknown',
  'settling',
  'filled',
  'partially_filled',
  'unfilled',
  'needs_requote',
  'refunded',
  'manual_review',
  'failed',
] as const;
export type PurchaseState = (typeof PURCHASE_STATES)[number];
/**
 * A purchase in one of these states must carry a confirmed result of the same state.
 */
type PurchaseFillState = 'filled' | 'partially_filled' | 'unfilled';

export interface PredictionPurchaseResult {
  state: PurchaseFillState;
  filledShares: string;
  filledNotionalUsd: string;
  averagePrice: string | null;
  orderId: string | null;
  settlement: 'pending' | 'confirmed';
}

export interface PredictionPurchaseStatus {
  version: 'prediction-purchase-v1';
  purchaseId: string;
  preparationId: string;
  state: PurchaseState;
  /** Still running. */
  active: boolean;
  /** A higher revision is newer. */
  revision: number;
  createdAt: string;
  updatedAt: string;
  executionExpiresAt: string;
  nextAction: 'WAIT' | 'REVIEW_AGAIN' | 'CONTACT_SUPPORT' | 'NONE';
  terms: PredictionPurchaseTerms;
  /**
   * Absent while there is none; the reader turns null into a missing member. A settling purchase
   * already has one, with its settlement pending.
   */
  result?: PredictionPurchaseResult;
}
