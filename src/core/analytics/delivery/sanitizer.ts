import { isRecord, type UnknownRecord } from '@/core/records';
import { redactSecretText } from '../redactSecrets';

const DEEPEST_LEVEL = 3;
const MOST_ITEMS = 30;
const MOST_ENTRIES = 60;
const LONGEST_TEXT = 160;
const REDACTED = '[redacted]';

/** Keys that name something personal or secret, as whole names in snake case. */
const droppedKeys = new Set(
  (
    'email phone name first_name last_name username password otp code pin mnemonic seed seed_phrase private_key ' +
    'secret authorization access_token refresh_token id_token token address wallet_address recipient ' +
    'recipient_address sender_address query search_query prompt message error error_message stack url uri body ' +
    'content text user_id profile_id post_id room_id ' +
    'seed_words recovery_phrase passphrase ticket cookie credentials signature'
  ).split(' '),
);
const droppedKeyEnding =
  /(^|_)(address|private_key|seed_phrase|access_token|refresh_token|email|secret|secret_key|api_key|auth_token|session_token|passphrase|mnemonic|password|ticket)$/;

const codeLike = /^[\w.:-]{1,80}$/;
const crashReportId = /^[\da-f]{32}$/i;

/** Personal rather than secret; a text with one of these is replaced as a whole. */
const personalForms = [
  // A Solana address.
  /^[1-9A-HJ-NP-Za-km-z]{32,44}$/,
  /\b[^\s@]+@[^\s@]+\.[^\s@]+\b/,
  /\b0x[\da-fA-F]{40}\b/,
];

/** A short identifier such as "insufficient_balance", as opposed to a sentence. */
export function isCodeLike(text: string): boolean {
  return codeLike.test(text);
}

function looksPrivate(text: string): boolean {
  // Only the beginning of a text ever leaves; what starts in it also ends in this much.
  const beginning = text.slice(0, 2000);
  return personalForms.some((form) => form.test(beginning)) || redactSecretText(beginning) !== beginning;
}

/**
 * What may leave the device of an event's properties: nothing personal, no credentials, no wallet
 * addresses, no free text. The input is not changed.
 */
export function sanitizeAnalyticsProperties(properties: Readonly<UnknownRecord>): UnknownRecord {
  return sanitizeRecord(properties, 0);
}

function sanitize(value: unknown, level: number, key?: string): unknown {
  if (level > DEEPEST_LEVEL) return undefined;
  if (value === null || typeof value === 'boolean') return value;
  if (typeof value === 'number') return Number.isFinite(value) ? value : undefined;
  if (typeof value === 'string') return sanitizeText(value, key);
  if (Array.isArray(value)) {
    return value.slice(0, MOST_ITEMS).map((item) => sanitize(item, level + 1) ?? null);
  }
  return isRecord(value) ? sanitizeRecord(value, level) : undefined;
}

function sanitizeRecord(record: Readonly<UnknownRecord>, level: number): UnknownRecord {
  return Object.fromEntries(
    Object.entries(record)
      .filter(([key, value]) => maySend(key, value))
      .slice(0, MOST_ENTRIES)
      .map(([key, value]) => [key, sanitize(value, level + 1, key)] as const)
      .filter(([, value]) => value !== undefined),
  );
}

function maySend(key: string, value: unknown): boolean {
  if (key === 'reason' && typeof value === 'string') return isCodeLike(value);
  const snakeCase = key.replace(/[A-Z]/g, (capital) => `_${capital.toLowerCase()}`);
  // The second form catches names in capitals, such as PIN.
  return (
    !droppedKeys.has(snakeCase) && !droppedKeys.has(key.toLowerCase()) && !droppedKeyEnding.test(snakeCase)
  );
}

function sanitizeText(text: string, key: string | undefined): string {
  if (key === 'sentry_event_id' && crashReportId.test(text)) return text;
  return looksPrivate(text) ? REDACTED : text.slice(0, LONGEST_TEXT);
}
