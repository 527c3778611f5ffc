import type {
  OutcomeSide,
  PredictionPurchaseAuthorization,
  PredictionPurchasePreparation,
  PurchasePlatform,
  WelcomePurchaseRequest,
} from '@/core/predictions/purchases/purchaseRecords';
import { isRecord, readText, type UnknownRecord } from '@/core/records';
import { serverNow } from '@/core/serverClock';
import { translate } from '@/core/translate';
import { sameEvmAddress } from '@/core/wallet/signing/sameEvmAddress';
import { reviewUnits } from '../cash/reviewMoney';

/** Nothing is signed but what the person chose, for their amount, from their own wallet. */

export const PURCHASE_BUSY_MESSAGE = 'A purchase is processing or needs a fresh review.';
export const PURCHASE_EXPIRED_MESSAGE = 'Purchase preparation expired. Review again.';
export const PURCHASE_ACCOUNT_MESSAGE = 'Purchase account changed or wallet locked. Review again.';

export interface PurchaseSelection {
  platform: PurchasePlatform;
  marketId: string;
  /** For HIP-4 and for the welcome purchase. */
  outcome?: OutcomeSide;
  /** For any other Polymarket purchase, and for the welcome purchase where it is known. */
  outcomeTokenId?: string;
  /** The exchange's own number of a HIP-4 outcome, by which an order names it. */
  hip4OutcomeId?: number;
  /** Makes it the sponsored first prediction. Further members go into its request. */
  welcome?: Pick<WelcomePurchaseRequest, 'accountId' | 'outcomeIndex'> & UnknownRecord;
}

class OutcomeMismatchError extends Error {
  override name = 'OutcomeMismatchError';
  readonly code = 'PREDICTION_OUTCOME_MISMATCH';
  constructor() {
    super(
      translate(
        'trade.recovery.mismatch',
        'The prepared outcome does not match your selection. Close and reopen the market.',
      ),
    );
  }
}

export function assertPurchaseSelection(
  preparation: PredictionPurchasePreparation,
  selection: PurchaseSelection,
): void {
  if (!isSelected(preparation, selection)) throw new OutcomeMismatchError();
}

function isSelected(
  { terms, authorizations }: PredictionPurchasePreparation,
  { platform, marketId, outcome, outcomeTokenId, welcome }: PurchaseSelection,
): boolean {
  if (terms.platform !== platform || terms.marketId !== marketId) return false;
  if (Boolean(terms.sponsorship) !== Boolean(welcome)) return false;
  if (platform === 'hyperliquid' || welcome) return terms.outcome === outcome;
  if (!outcomeTokenId || terms.outcomeTokenId !== outcomeTokenId || !terms.outcomeLabel) return false;
  const [order, ...more] = authorizations.filter((entry) => entry.kind === 'polymarket_target_order');
  if (!order || more.length > 0) return false;
  const signed = signedOrderOf(order);
  return (
    order.orderData.tokenId === outcomeTokenId &&
    signed?.tokenId === outcomeTokenId &&
    signed.signatureType === order.orderData.signatureType
  );
}

type OrderAuthorization = Extract<PredictionPurchaseAuthorization, { kind: 'polymarket_target_order' }>;

/** A deposit wallet signs the order inside an envelope; any other wallet signs it as it is. */
function signedOrderOf({ orderData, typedData }: OrderAuthorization): UnknownRecord | undefined {
  const { primaryType, message } = typedData;
  if (!isRecord(message)) return undefined;
  if (orderData.signatureType === 3) {
    const isEnvelope =
      primaryType === 'TypedDataSign' && !('tokenId' in message) && !('signatureType' in message);
    return isEnvelope && isRecord(message.contents) ? message.contents : undefined;
  }
  const isPlain =
    [0, 1, 2].includes(orderData.signatureType) && primaryType === 'Order' && !('contents' in message);
  return isPlain ? message : undefined;
}

export function assertPurchaseAmount(
  { terms }: PredictionPurchasePreparation,
  amountUsd: string | number | undefined,
): void {
  const asked = reviewUnits(amountUsd);
  if (asked === null || reviewUnits(terms.requestedNotionalUsd) !== asked) throw new OutcomeMismatchError();
}

/** `venueWallet` is the person's wallet on Polymarket, which their own wallet, the `owner`, signs for. */
export function assertPurchaseWallet(
  { terms, authorizations }: PredictionPurchasePreparation,
  owner: string,
  venueWallet: string | undefined,
): void {
  function isOwn(entry: PredictionPurchaseAuthorization): boolean {
    if (entry.kind === 'hip4_target_order') return sameEvmAddress(entry.action.ownerAddress, owner);
    if (entry.kind !== 'polymarket_target_order') return sameEvmAddress(entry.ownerAddress ?? owner, owner);
    // A welcome request names its account itself, and the client has compared the answer with that.
    if (terms.sponsorship) return true;
    const maker = readText(entry.orderData.maker);
    return sameEvmAddress(maker, venueWallet) || sameEvmAddress(maker, owner);
  }
  if (!authorizations.every(isOwn)) throw new Error(PURCHASE_ACCOUNT_MESSAGE);
}

/** Milliseconds for which the preparation can still be executed. */
export const timeLeftOf = ({ expiresAt, executionExpiresAt }: PredictionPurchasePreparation): number =>
  Math.min(Date.parse(expiresAt), Date.parse(executionExpiresAt)) - serverNow();
