import { isRecord, readText } from '@/core/records';
import { getResponseErrorMessage } from '@/core/sdk/BaseService';

/**
 * What a failure, or its text, says to the person. The backend's messages and the app's own are written for people.
 * What the platform, the network or a reader of answers says, such as "Failed to fetch", is not: then the caller has
 * the word.
 */
export function messageOf(error: unknown): string | undefined {
  if (isTechnicalFailure(error)) return undefined;
  const said = isRecord(error) ? readMessage(error) : readText(error);
  return said && !TECHNICAL.test(said) ? said : undefined;
}

/** No answer has come, or none that can be read, or the code itself has failed: whatever it says helps nobody. */
export function isTechnicalFailure(error: unknown): boolean {
  return isRecord(error) && (MADE_BY_CODE.has(error.name) || isUnanswered(error));
}

/** Whether one of our clients says that no answer has come, or none that can be read. */
export function isUnanswered(error: unknown): boolean {
  if (!isRecord(error)) return false;
  if (error.name === LATE_CODE_MISSING) return true;
  return UNANSWERED.has(isRecord(error.error) ? (error.error.code ?? error.code) : error.code);
}

function readMessage(error: Record<string, unknown>): string | undefined {
  // The SDK adds the path to what the backend says of a refused session.
  if (isRecord(error.responseBody)) return getResponseErrorMessage(error.responseBody);
  const inner = isRecord(error.error) ? readText(error.error.message) : undefined;
  return inner ?? getResponseErrorMessage(error);
}

const MADE_BY_CODE = new Set<unknown>([
  'TypeError',
  'RangeError',
  'ReferenceError',
  'SyntaxError',
  'AbortError',
  'TimeoutError',
  'NotAllowedError',
  'ValiError',
]);

/** In a browser, parts of the app are still to be fetched when they are first needed. */
const LATE_CODE_MISSING = 'AsyncRequireError';

const UNANSWERED = new Set<unknown>([
  'NETWORK_ERROR',
  'NETWORK_UNAVAILABLE',
  'TIMEOUT',
  'REQUEST_ABORTED',
  'INVALID_RESPONSE',
]);

/** What our clients say where an answer brought no words of its own, and HTTP's names for a status. */
const TECHNICAL =
  /\brequest (?:failed|timeout|was unsuccessful)|\baborted\b|no transaction hash$|^(?:network request timed out|invalid [\w ]*response|failed to fetch|load failed|unauthorized|forbidden|not found|bad request|bad gateway|too many requests|internal(?: server)? error|service unavailable|gateway time-?out)$/i;
