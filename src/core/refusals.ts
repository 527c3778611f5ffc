import { isRecord } from './records';
import { isRefusalStatus } from './sdk/NuvraError';

/**
 * What services say of a request that they have had before. Networks send one that was cut off again by themselves, and
 * the second copy is refused because the first one has worked.
 */
const REPETITION = /already|duplicate|idempoten|nonce|known transaction/i;
const CONFLICT = 409;

/**
 * Whether this answer to a request that moves money proves that it has moved none. Everybody who sends money asks here:
 * with any other answer, and without one, it may have worked, and is looked up before anything is said or sent again.
 * Services that refuse in words, with a status of success, name that in `isRefused`.
 */
export function provesNothingMoved(answer: unknown, isRefused?: boolean): boolean {
  const status = isRecord(answer) ? answer.status : undefined;
  if (!(isRefused ?? isRefusalStatus(status)) || status === CONFLICT) return false;
  return !REPETITION.test(collectErrorText(answer));
}

const MAX_DEPTH = 4;
const asText = (value: unknown): string | undefined => (typeof value === 'string' ? value : undefined);
const joined = (texts: (string | undefined)[]) => texts.filter(Boolean).join(' ');

/** All that a failure says. They come as errors, as a backend's plain records, or nested in either. */
export function collectErrorText(value: unknown, depth = 0): string {
  if (depth > MAX_DEPTH) return '';
  if (['string', 'number', 'boolean'].includes(typeof value)) return String(value);
  if (!isRecord(value)) return '';
  return joined([
    ...['message', 'reason', 'code', 'upstream'].map((name) => asText(value[name])),
    ...['error', 'response', 'responseBody', 'data', 'body', 'details', 'cause'].map((name) =>
      collectErrorText(value[name], depth + 1),
    ),
  ]);
}
