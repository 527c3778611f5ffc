import { isRecord } from '@/core/records';
import { PredictionsApiError } from '../transport/errors';
import {
  isAbsentOr,
  isBaseUnits,
  isDate,
  isDecimal,
  isFilled,
  isIdentifier,
  isOneOf,
  isPositiveWhole,
  isText,
} from '../transport/textForms';
import {
  type CashOutAuthorization,
  type CashOutEnvelope,
  type CashOutStatus,
  cashOutNextActions,
  cashOutStages,
  cashOutStates,
} from './cashOutRecords';

/** Strict readers: a record that passes is handed on as received, anything else is refused whole. */

function invalidCashOut(): PredictionsApiError {
  return new PredictionsApiError({
    message: 'Invalid cash-out response',
    status: 502,
    statusText: 'Invalid Response',
    code: 'INVALID_RESPONSE',
    responseObserved: true,
  });
}

export function parseCashOutStatus(value: unknown): CashOutStatus {
  if (!isCashOutStatus(value)) throw invalidCashOut();
  return value;
}

function isCashOutStatus(value: unknown): value is CashOutStatus {
  if (
    !isRecord(value) ||
    value.version !== 'cash-out-v1' ||
    !isIdentifier(value.cashOutId) ||
    !isOneOf(value.state, cashOutStates) ||
    !isOneOf(value.stage, cashOutStages) ||
    typeof value.active !== 'boolean' ||
    typeof value.clientDismissed !== 'boolean' ||
    !isPositiveWhole(value.revision) ||
    !isDate(value.createdAt) ||
    !isDate(value.updatedAt) ||
    !isOneOf(value.nextAction, cashOutNextActions) ||
    !isRequest(value.request) ||
    !areLegs(value.legs)
  ) {
    return false;
  }
  const { state, stage, active, nextAction, legs } = value;
  if (state !== 'owed' && stage !== state) return false;
  if (!active && (state === 'owed' || state === 'sent')) return false;
  if (active && nextAction === 'NONE') return false;
  // "Sent" is only believed with the payout partner's own order to prove it.
  const payout = isRecord(legs) ? legs.payout : undefined;
  return state !== 'sent' || (isRecord(payout) && isFilled(payout.providerOrderId));
}

function isRequest(value: unknown): boolean {
  return (
    isRecord(value) &&
    isBaseUnits(value.amount) &&
    isOneOf(value.source, ['cash', 'wallet_usdc']) &&
    isFilled(value.recipientAddress)
  );
}

function areLegs(value: unknown): boolean {
  if (!isRecord(value)) return false;
  return (
    isAbsentOr(value.consolidation, isConsolidation) &&
    isAbsentOr(value.transfer, isTransfer) &&
    isAbsentOr(value.payout, isPayout)
  );
}

function isConsolidation(leg: unknown): boolean {
  return (
    isRecord(leg) &&
    isText(leg.relayRequestId) &&
    isBaseUnits(leg.sourceDebitRaw) &&
    isDecimal(leg.minimumCreditUsd) &&
    isDate(leg.quoteExpiresAt) &&
    [leg.submittedAt, leg.creditedAt, leg.failedAt].every((date) => isAbsentOr(date, isDate))
  );
}

function isTransfer(leg: unknown): boolean {
  return (
    isRecord(leg) &&
    isFilled(leg.bridgeDepositAddress) &&
    isBaseUnits(leg.amount) &&
    isText(leg.quoteEconomicsFingerprint) &&
    isAbsentOr(leg.creditedAt, isDate) &&
    isAbsentOr(leg.creditedUsdc, isBaseUnits)
  );
}

function isPayout(leg: unknown): boolean {
  return isRecord(leg) && isFilled(leg.partnerOrderId) && isAbsentOr(leg.depositAmount, isDecimal);
}

export function parseCashOutAuthorization(value: unknown): CashOutAuthorization | undefined {
  if (value === undefined || value === null) return undefined;
  if (!isCashOutAuthorization(value)) throw invalidCashOut();
  return value;
}

const USD_SEND = 'HyperliquidTransaction:UsdSend';

function isCashOutAuthorization(value: unknown): value is CashOutAuthorization {
  if (!isRecord(value) || !isFilled(value.authorizationId)) return false;
  if (value.kind === 'polymarket_source_transfer') {
    const { exactTransfer } = value;
    return (
      isRecord(value.typedData) &&
      isFilled(value.ownerAddress) &&
      isFilled(value.depositWalletAddress) &&
      isText(value.nonce) &&
      isText(value.deadline) &&
      isRecord(exactTransfer) &&
      isBaseUnits(exactTransfer.amount) &&
      isFilled(exactTransfer.toAddress)
    );
  }
  return (
    value.kind === 'hip4_send_asset' &&
    isRecord(value.action) &&
    isPositiveWhole(value.nonce) &&
    value.eip712PrimaryType === USD_SEND &&
    isRecord(value.eip712Types) &&
    Array.isArray(value.eip712Types[USD_SEND])
  );
}

export function parseCashOutEnvelope(value: unknown): CashOutEnvelope {
  if (!isRecord(value)) throw invalidCashOut();
  return {
    cashOut: parseCashOutStatus(value.cashOut),
    authorization: parseCashOutAuthorization(value.authorization),
  };
}
