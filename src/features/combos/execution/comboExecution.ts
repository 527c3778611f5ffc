import * as v from 'valibot';
import type { TypedDataRecord } from '@/core/predictions/purchases/purchaseRecords';
import { anyRecord, DateText, FilledText, maybe } from '@/core/schemas';
import { serverNow } from '@/core/serverClock';
import { MillionthsText } from './millionths';

export type { ComboRfqRequest } from '@/core/predictions/trading/combos';

const Quote = v.object({
  /** What the wallet signs. */
  typedData: anyRecord<TypedDataRecord>(),
  expiresAt: DateText,
});
export type ComboQuote = v.InferOutput<typeof Quote>;

/** A combo's request for quote on its way: quoted, signed, matched and settled. */
export const Execution = v.looseObject({
  executionId: FilledText,
  /** One of the statuses below; the backend may have more. */
  status: FilledText,
  error: maybe(v.looseObject({ message: maybe(FilledText) })),
  /** Only while there is something to sign. */
  quote: maybe(Quote),
  /** Its picks, for whoever compares them with what was asked for. */
  legs: v.optional(v.unknown()),
  /** In dollars. */
  stakeUsd: maybe(MillionthsText),
  /** What it pays if every pick wins; of a sale, what the shares fetch. */
  payoutUsd: maybe(MillionthsText),
});
export type ComboExecution = v.InferOutput<typeof Execution>;

export const QUOTING_STATUSES: ReadonlySet<string> = new Set([
  'created',
  'connecting',
  'authenticating',
  'requesting_quote',
]);

/** There is a quote to sign. */
export const SIGNABLE_STATUSES: ReadonlySet<string> = new Set(['quote_ready', 'signature_requested']);

/** Nothing has been handed over, so it can still be cancelled. */
export const UNSIGNED_STATUSES: ReadonlySet<string> = new Set([...QUOTING_STATUSES, ...SIGNABLE_STATUSES]);

/** Ended, and nothing was bought or sold. */
export const UNFILLED_TERMINAL_STATUSES: ReadonlySet<string> = new Set([
  'failed',
  'rejected',
  'quote_expired',
  'signature_expired',
  'canceled',
  'unavailable',
]);

export const TERMINAL_STATUSES: ReadonlySet<string> = new Set(['confirmed', ...UNFILLED_TERMINAL_STATUSES]);

/** A signature has been handed over, or the execution has ended by confirmation or cancellation. */
export const LOCKED_AFTER_SUBMIT_STATUSES: ReadonlySet<string> = new Set([
  'signature_received',
  'accepting_quote',
  'acceptance_unknown',
  'matched',
  'mined',
  'confirmed',
  'canceled',
]);

type Expiry = Pick<ComboQuote, 'expiresAt'> | undefined;

/** Only a quote can be too old. A combo that is signed or matched stays, whatever the clock says. */
export const hasComboQuoteLapsed = (quote: Expiry, status: string | undefined, now = serverNow()): boolean =>
  SIGNABLE_STATUSES.has(status ?? '') && (!quote || Date.parse(quote.expiresAt) < now);

/** Signing and sending take a moment. */
const LEAST_TIME_TO_SIGN_MS = 2000;

/** For a quote that runs out before it can be signed: a press renews it. */
export const shouldRefreshComboQuote: typeof hasComboQuoteLapsed = (quote, status, now = serverNow()) =>
  hasComboQuoteLapsed(quote, status, now + LEAST_TIME_TO_SIGN_MS);

/** What a ticket says of a pending execution. One that nobody could read may have been accepted. */
export function getShownStatus(execution: ComboExecution | undefined, needsFreshQuote: boolean): string {
  if (!execution) return 'acceptance_unknown';
  return needsFreshQuote ? 'quote_expired' : execution.status;
}
