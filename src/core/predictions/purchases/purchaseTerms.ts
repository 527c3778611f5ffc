import { isRecord, type UnknownRecord } from '@/core/records';
import { isDecimal, isHex, isIdentifier, isNullOr, isOneOf, isText, isTokenId } from '../transport/textForms';
import type { PredictionPurchaseTerms } from './purchaseRecords';

/** Whether the terms of a purchase agree with themselves, so that what is signed is what was shown. */
export function arePurchaseTerms(value: unknown): value is PredictionPurchaseTerms {
  if (!isRecord(value)) return false;
  const isPolymarket = value.platform === 'polymarket';
  return (
    (isPolymarket || value.platform === 'hyperliquid') &&
    isText(value.marketId) &&
    value.marketId !== '' &&
    isOneOf(value.outcome, ['YES', 'NO']) &&
    [value.requestedNotionalUsd, value.expectedShares, value.maximumPrice, value.venueFeeReserveUsd].every(
      isDecimal,
    ) &&
    isNullOr(value.estimatedVenueFeeUsd, isDecimal) &&
    isRecord(value.target) &&
    isOutcomeNamed(value, isPolymarket) &&
    isTarget(value.target, isPolymarket) &&
    isSponsorship(value, value.target, isPolymarket) &&
    value.feeBasis === (isPolymarket ? 'published_curve' : 'currently_fee_free') &&
    isNullOr(value.funding, (funding) => isFunding(funding, isPolymarket))
  );
}

const isLabel = (value: unknown) => isText(value) && value.trim() !== '';

/** Token id and label come together, and only from Polymarket. */
function isOutcomeNamed({ outcomeTokenId, outcomeLabel }: UnknownRecord, isPolymarket: boolean): boolean {
  if (outcomeTokenId === undefined && outcomeLabel === undefined) return true;
  return isPolymarket && isTokenId(outcomeTokenId) && isLabel(outcomeLabel);
}

function isTarget(target: UnknownRecord, isPolymarket: boolean): boolean {
  if (!isPolymarket) return target.kind === 'hip4_ioc' && isHex(target.cloid, 32) && isDecimal(target.shares);
  return (
    isOneOf(target.kind, ['polymarket_fak', 'polymarket_fok']) &&
    isHex(target.orderHash, 64) &&
    isDecimal(target.collateralUsd) &&
    isDecimal(target.sharesAtLimit)
  );
}

function isFunding(value: unknown, isPolymarket: boolean): boolean {
  if (!isRecord(value)) return false;
  const pockets = ['hyperliquid_owner_usdc', 'polymarket_managed_pusd'];
  const [source, target] = isPolymarket ? pockets : pockets.reverse();
  return (
    value.sourcePocket === source &&
    value.targetPocket === target &&
    [value.debitUsd, value.minimumCreditUsd, value.explicitFeesUsd, value.impactUsd].every(isDecimal)
  );
}

const UNITS_PER_DOLLAR = 100_000_000n;

/** A decimal text as a whole number of hundred-millionths. */
function unitsOf(decimal: string): bigint {
  const [whole = '0', fraction = ''] = decimal.split('.');
  return BigInt(whole) * UNITS_PER_DOLLAR + BigInt(fraction.padEnd(8, '0'));
}

const SPONSORED_MINIMUM = UNITS_PER_DOLLAR;
const SPONSORED_BUDGET = unitsOf('1.10');

/** The sponsored first prediction costs the person nothing and never more than its budget. */
function isSponsorship(terms: UnknownRecord, target: UnknownRecord, isPolymarket: boolean): boolean {
  const { sponsorship, funding, requestedNotionalUsd, venueFeeReserveUsd } = terms;
  if (sponsorship === undefined) return true;
  const isWellFormed =
    isPolymarket &&
    funding === null &&
    isRecord(sponsorship) &&
    sponsorship.kind === 'first_prediction' &&
    sponsorship.userPaymentUsd === '0' &&
    isIdentifier(sponsorship.grantOperationId) &&
    isOneOf(sponsorship.controlledTest, [undefined, true]) &&
    isOneOf(sponsorship.budgetUsd, [undefined, '1.10']);
  if (!isWellFormed) return false;
  if (sponsorship.budgetUsd === undefined) {
    return target.kind === 'polymarket_fok' && requestedNotionalUsd === '1';
  }
  const amounts = [target.collateralUsd, requestedNotionalUsd, venueFeeReserveUsd];
  if (target.kind !== 'polymarket_fak' || !amounts.every(isDecimal)) return false;
  const [collateral = 0n, requested = 0n, reserve = 0n] = amounts.map(unitsOf);
  return (
    collateral >= SPONSORED_MINIMUM && collateral === requested && collateral + reserve <= SPONSORED_BUDGET
  );
}
