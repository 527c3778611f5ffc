import { PredictionsApiError } from '@/core/predictions/transport/errors';
import { isRecord } from '@/core/records';
import { collectErrorText, provesNothingMoved } from '@/core/refusals';

/** Failures of an order come as errors, as the backend's plain records, or nested in either. */

const asText = (value: unknown): string | undefined => (typeof value === 'string' ? value : undefined);
const containsAny = (text: string, phrases: readonly string[]) =>
  phrases.some((phrase) => text.toLowerCase().includes(phrase));

export function getErrorCode(error: unknown): string | undefined {
  if (!isRecord(error)) return undefined;
  return asText(error.code) ?? (isRecord(error.error) ? asText(error.error.code) : undefined);
}

export const isPlatformCredsMissing = (error: unknown): boolean =>
  getErrorCode(error) === 'PLATFORM_CREDS_MISSING' ||
  (error instanceof PredictionsApiError && error.status === 403);

export function getDisplayErrorMessage(error: unknown): string {
  const { message, error: inner } = isRecord(error) ? error : { message: undefined, error: undefined };
  const texts = [message, inner, isRecord(inner) ? inner.message : undefined, collectErrorText(error)];
  return texts.map((text) => asText(text)?.trim()).find(Boolean) ?? 'Failed to place order.';
}

const isLocalBalanceVerificationError = (text: string): boolean =>
  containsAny(text, ['unable to verify your pusd balance']);

/** Whether an order was refused because the account has too little cash, or too few shares, as far as the venue can see. */
export const saysTooLittleHeld = (text: string): boolean =>
  containsAny(text, ['insufficient balance', 'not enough balance']);

const EXPECTED_FAILURES = [
  'insufficient usdt',
  'insufficient usdc',
  'no match',
  'not matched',
  'insufficient liquidity',
  'cannot fill',
];

/** What the market or the balance brings about, and no fault of ours. */
export function isExpectedOrderFailure(text: string): boolean {
  const isTooSmall = containsAny(text, ['size']) && containsAny(text, ['lower than the minimum', 'min size']);
  if (isTooSmall || saysTooLittleHeld(text)) return true;
  return isLocalBalanceVerificationError(text) || containsAny(text, EXPECTED_FAILURES);
}

/** The venue takes no more orders from this person's old Safe. */
export function isMakerAddressBlockedForDepositFlow(error: unknown): boolean {
  const text = collectErrorText(error).toLowerCase();
  return text.includes('maker address not allowed') && text.includes('deposit wallet');
}

const TRANSPORT_CODES = [
  'UPSTREAM_ERROR',
  'NETWORK_ERROR',
  'ERR_NETWORK',
  'TIMEOUT',
  'ECONNABORTED',
  'ECONNRESET',
];
const TRANSPORT_PHRASES = ['network connection', 'network request failed', 'timed out', 'timeout'];

/** Whether the venue never answered. The backend may pass that on under any status. */
export const isTransportFailure = (error: unknown): boolean =>
  TRANSPORT_CODES.includes(getErrorCode(error)?.toUpperCase() ?? '') ||
  containsAny(getDisplayErrorMessage(error), TRANSPORT_PHRASES);

/** These leave no doubt, whatever the status. */
const CLEAR_REFUSALS = ['ORDER_REJECTED_RETRYABLE', 'APPROVALS_REQUIRED', 'SETUP_REQUIRED'];

/** Whether an order whose submit failed like this may exist all the same. Only a clear refusal says that it doesn't. */
export function isAmbiguousSubmitTransportError(error: unknown): boolean {
  if (CLEAR_REFUSALS.includes(getErrorCode(error)?.toUpperCase() ?? '')) return false;
  return !provesNothingMoved(error) || isTransportFailure(error);
}
