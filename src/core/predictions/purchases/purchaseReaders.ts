/*
 * Reads the backend's purchase answers from unknown values into typed records, or throws one
 * INVALID_RESPONSE error. For a preparation, the form of the record and its terms is checked
 * first, then whether the right set of authorizations is there, and last each authorization by
 * itself; set-up steps are held against the Hyperliquid order that they accompany. The later
 * checks rely on the earlier ones for narrowed types and present values, so their order matters. A
 * status has its amounts cut before it is checked, and its state, active flag and result must then
 * agree.
 */
import { isRecord, readRecord, type UnknownRecord } from '@/core/records';
import { PredictionsApiError } from '../transport/errors';
import {
  cutAmounts,
  isDate,
  isDecimal,
  isFilled,
  isHex,
  isIdentifier,
  isNullOr,
  isOneOf,
  isPositiveWhole,
  isText,
  isTokenId,
} from '../transport/textForms';
import {
  type PredictionPurchasePreparation,
  type PredictionPurchaseStatus,
  type PredictionPurchaseTerms,
  PURCHASE_STATES,
} from './purchaseRecords';
import { arePurchaseTerms } from './purchaseTerms';

/**
 * What a person is asked to sign is checked against the terms they were shown. A record that passes is handed
 * on as received; any broken rule refuses the whole answer.
 */

function invalidPurchase(): PredictionsApiError {
  // The same error whatever rule was broken, so a caller cannot tell from it which one it was.
  return new PredictionsApiError({
    message: 'Invalid purchase response',
    status: 502,
    statusText: 'Invalid Response',
    code: 'INVALID_RESPONSE',
    responseObserved: true,
  });
}

export function parsePredictionPurchasePreparation(value: unknown): PredictionPurchasePreparation {
  if (!isPreparation(value)) throw invalidPurchase();
  // The same object and not a copy, so members that no rule looks at are still there.
  return value;
}

function isPreparation(value: unknown): value is PredictionPurchasePreparation {
  // Members may be read only once value is known to be a record, so that test comes first. The
  // last one, every(isRecord), lets the code below destructure the entries.
  if (
    !isRecord(value) ||
    value.version !== 'prediction-purchase-preparation-v1' ||
    !isIdentifier(value.purchaseId) ||
    !isIdentifier(value.preparationId) ||
    !isDate(value.expiresAt) ||
    !isDate(value.executionExpiresAt) ||
    !arePurchaseTerms(value.terms) ||
    !Array.isArray(value.authorizations) ||
    !value.authorizations.every(isRecord)
  ) {
    return false;
  }
  const { terms } = value;
  const isPolymarket = terms.platform === 'polymarket';
  // Terms may lack a token in a status. Here a missing one has to be stopped, because it would
  // equal a token missing from the order when the two are compared later.
  if (isPolymarket && (!isTokenId(terms.outcomeTokenId) || !terms.outcomeLabel?.trim())) return false;
  // A target order is needed in any case. Funding adds a transfer from the other platform: a
  // funded Polymarket purchase expects polymarket_target_order and hip4_send_asset.
  const expected = [isPolymarket ? 'polymarket_target_order' : 'hip4_target_order'];
  if (terms.funding) expected.push(isPolymarket ? 'hip4_send_asset' : 'polymarket_source_transfer');

  const entries: UnknownRecord[] = value.authorizations;
  // Set-up is judged apart because it is optional and may take up to three steps, whereas the
  // other kinds must match the expected list exactly.
  const setup = entries.filter(({ kind }) => kind === 'hip4_account_setup');
  const others = entries.filter(({ kind }) => kind !== 'hip4_account_setup');
  const areDistinct = (items: unknown[]) => new Set(items).size === items.length;
  if (setup.length > 0 && (isPolymarket || setup.length > 3 || !areDistinct(setup.map(({ step }) => step)))) {
    return false;
  }
  // Equal length, expected kinds and no repeats together mean exactly one entry of each expected
  // kind, in whatever order. Two target orders in a funded purchase would pass the first two tests
  // and fail the third. The ids are compared across set-up too, since signatures are sent back by
  // authorizationId.
  if (
    others.length !== expected.length ||
    !others.every(({ kind }) => isOneOf(kind, expected)) ||
    !areDistinct(others.map(({ kind }) => kind)) ||
    !areDistinct(entries.map(({ authorizationId }) => authorizationId))
  ) {
    return false;
  }
  // Looked up before the loop, as set-up entries may stand ahead of the order. It stays undefined
  // for Polymarket.
  const targetAction = readRecord(others.find(({ kind }) => kind === 'hip4_target_order')?.action);
  return entries.every(
    (entry) =>
      isFilled(entry.authorizationId) &&
      isText(entry.preparationId) &&
      isRecord(entry.display) &&
      isAuthorization(entry, terms, targetAction),
  );
}

/**
 * Picks the check by kind. For the two transfers it tests that typed data is there; target orders
 * are tied to the terms, and set-up to the action of the Hyperliquid order.
 */
function isAuthorization(
  entry: UnknownRecord,
  terms: PredictionPurchaseTerms,
  targetAction: UnknownRecord | undefined,
): boolean {
  switch (entry.kind) {
    case 'polymarket_source_transfer':
      return isRecord(entry.typedData);
    case 'hip4_send_asset':
      return isRecord(entry.action) && isRecord(entry.action.typedData);
    case 'polymarket_target_order':
      return isPolymarketOrder(entry, terms);
    case 'hip4_target_order':
      return isHip4Order(entry.action, terms);
    case 'hip4_account_setup':
      return targetAction !== undefined && isHip4Setup(entry, targetAction);
    default:
      return false;
  }
}

/**
 * Ties the order to the terms by type, hash and token. The target kind is tested first because a
 * hip4_ioc target has no orderHash to compare.
 */
function isPolymarketOrder(entry: UnknownRecord, terms: PredictionPurchaseTerms): boolean {
  const { typedData, orderData } = entry;
  const { target } = terms;
  return (
    target.kind !== 'hip4_ioc' &&
    isRecord(typedData) &&
    isRecord(orderData) &&
    entry.orderType === (target.kind === 'polymarket_fok' ? 'FOK' : 'FAK') &&
    isHex(entry.orderHash, 64) &&
    entry.orderHash === target.orderHash &&
    isText(entry.pricePerShareWei) &&
    orderData.tokenId === terms.outcomeTokenId &&
    signedOrderTokenMatches(orderData, typedData, terms.outcomeTokenId)
  );
}

/** The token inside the data that gets signed must be the one that the order names. */
function signedOrderTokenMatches(
  orderData: UnknownRecord,
  typedData: UnknownRecord,
  tokenId: unknown,
): boolean {
  const { message } = typedData;
  if (!isRecord(message)) return false;
  // With signature type 3 the order lies one level deeper, in contents. A tokenId or signatureType
  // beside it is refused, so that the two levels cannot name different tokens.
  if (orderData.signatureType === 3) {
    const { contents } = message;
    return (
      typedData.primaryType === 'TypedDataSign' &&
      isRecord(contents) &&
      !('tokenId' in message) &&
      !('signatureType' in message) &&
      contents.signatureType === 3 &&
      contents.tokenId === tokenId
    );
  }
  // For types 0 to 2 the message is the order itself, so a message that also has contents is
  // refused as a mix of both layouts.
  return (
    isOneOf(orderData.signatureType, [0, 1, 2]) &&
    typedData.primaryType === 'Order' &&
    !('contents' in message) &&
    message.signatureType === orderData.signatureType &&
    message.tokenId === tokenId
  );
}

/**
 * Requires exactly one order, so the action cannot carry a second one beside the order that cloid
 * names.
 */
function isHip4Order(action: unknown, { target }: PredictionPurchaseTerms): boolean {
  if (!isRecord(action) || action.network !== 'mainnet' || action.purpose !== 'prediction_execution')
    return false;
  const orders = readRecord(action.action)?.orders;
  return (
    target.kind === 'hip4_ioc' &&
    Array.isArray(orders) &&
    orders.length === 1 &&
    readRecord(orders[0])?.c === target.cloid
  );
}

/** Each set-up step with its distance from the order's nonce and what gets signed for it. */
const SETUP_STEPS = {
  approve_agent: [1, 'HyperliquidTransaction:ApproveAgent'],
  unified_account: [2, 'HyperliquidTransaction:UserSetAbstraction'],
  approve_builder_fee: [3, 'HyperliquidTransaction:ApproveBuilderFee'],
} as const;

/**
 * Accepts a step only for the same owner and preparation as the order. The nonce distance belongs
 * to the step and does not shift when another is left out: with an order nonce of 100,
 * approve_builder_fee needs 103 even if it is the sole step.
 */
function isHip4Setup(entry: UnknownRecord, target: UnknownRecord): boolean {
  const { step } = entry;
  // Spelled out so that step narrows to the keys of SETUP_STEPS; with an unknown step the lookup
  // below could yield undefined and the destructuring would throw.
  if (step !== 'approve_agent' && step !== 'unified_account' && step !== 'approve_builder_fee') return false;
  const [distance, primaryType] = SETUP_STEPS[step];
  return (
    isHex(entry.ownerAddress, 40) &&
    entry.ownerAddress === target.ownerAddress &&
    entry.preparationId === target.intentId &&
    isRecord(entry.action) &&
    isRecord(entry.typedData) &&
    typeof target.nonce === 'number' &&
    isPositiveWhole(entry.nonce) &&
    entry.nonce === target.nonce + distance &&
    entry.typedData.primaryType === primaryType
  );
}

/** An account is blocked until the status of its purchase can be read: how its amounts are written must not do that. */
export function parsePredictionPurchaseStatus(value: unknown): PredictionPurchaseStatus {
  // The empty fallback lets a value that is no record reach the check below instead of failing on
  // the destructuring.
  const { result, ...others } = readRecord(value) ?? {};
  // A null result is dropped, because the check accepts a missing result but not null. Cutting
  // comes before the check, so that surplus decimals do not refuse the status: 21.123456789 is
  // read as 21.12345678.
  const status = cutAmounts(result === null ? others : value);
  if (!isPurchaseStatus(status)) throw invalidPurchase();
  return status;
}

/**
 * These words serve for the purchase state and for the result state, so they have to stay part of
 * PURCHASE_STATES.
 */
const FILL_STATES = ['filled', 'partially_filled', 'unfilled'];

function isPurchaseStatus(value: unknown): value is PredictionPurchaseStatus {
  if (
    !isRecord(value) ||
    value.version !== 'prediction-purchase-v1' ||
    !isIdentifier(value.purchaseId) ||
    !isIdentifier(value.preparationId) ||
    !isOneOf(value.state, PURCHASE_STATES) ||
    typeof value.active !== 'boolean' ||
    !isPositiveWhole(value.revision) ||
    ![value.createdAt, value.updatedAt, value.executionExpiresAt].every(isDate) ||
    !isOneOf(value.nextAction, ['WAIT', 'REVIEW_AGAIN', 'CONTACT_SUPPORT', 'NONE']) ||
    !arePurchaseTerms(value.terms)
  ) {
    return false;
  }
  // A fill state needs an inactive purchase with a confirmed result in the same state; settling
  // needs an active one with a pending result. The remaining states are bound to neither, though a
  // result that is there must still be well formed.
  const { state, active, result } = value;
  if (result !== undefined && !isResult(result)) return false;
  const settlement = readRecord(result)?.settlement;
  if (isOneOf(state, FILL_STATES)) {
    return !active && settlement === 'confirmed' && readRecord(result)?.state === state;
  }
  return state !== 'settling' || (active && settlement === 'pending');
}

function isResult(result: unknown): boolean {
  return (
    isRecord(result) &&
    isOneOf(result.state, FILL_STATES) &&
    isDecimal(result.filledShares) &&
    isDecimal(result.filledNotionalUsd) &&
    isNullOr(result.averagePrice, isDecimal) &&
    isNullOr(result.orderId, isText) &&
    isOneOf(result.settlement, ['pending', 'confirmed'])
  );
}
