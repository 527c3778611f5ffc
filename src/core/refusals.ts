import { delay } from './chains/delay';
import { isRecord } from './records';
import { isRefusalStatus } from './sdk/NuvraError';

/**
 * What services say of a request that they have had before. Networks send one that was cut off again by themselves, and
 * the second copy is refused because the first one has worked.
 */
const REPETITION = /already|duplicate|idempoten|nonce|known transaction/i;
/** This has been said of no request. */
const ENDED_MARKET = /\b(market|game|round)[ _]((has|is)[ _])?already/gi;
const CONFLICT = 409;

/**
 * Whether this answer to a request that moves money reads like a refusal. With any other answer, and without one, it may
 * have worked, and is looked up before anything is said or sent again. But a refusal is no proof either: it may be for a
 * copy of a request that has worked, whatever its reason. So where something can be looked up, `findRefused` decides, and
 * this only where nothing can. Services that refuse in words, with a status of success, name that in `isRefused`.
 */
export function provesNothingMoved(answer: unknown, isRefused?: boolean): boolean {
  const status = isRecord(answer) ? answer.status : undefined;
  if (!(isRefused ?? isRefusalStatus(status)) || status === CONFLICT) return false;
  return !REPETITION.test(collectErrorText(answer).replace(ENDED_MARKET, ''));
}

/** - `unknown`: nobody could say. It may have worked, is followed, and must not be done again. */
export type RefusedTrace<Found> =
  { kind: 'there'; found: Found } | { kind: 'not there' } | { kind: 'unknown' };

/** The pauses before each look, in parts of the time within which a service may list late. */
const PAUSES = [0, 0.25, 0.25, 0.5, 0.25, 0.25];
/** Somebody waits for this: after so long in vain it is followed instead. */
const MOST_TIME_MS = 20_000;

/**
 * Finds out whether something has worked that was refused. `look` gives what is there, or nothing where there is clearly
 * nothing; without an answer it fails. Only what is still missing after `lagMs` is not there: services list late.
 */
export async function findRefused<Found>(
  look: () => Promise<Found | undefined>,
  lagMs: number,
): Promise<RefusedTrace<Found>> {
  const since = Date.now();
  let waited = 0;
  for (const pause of PAUSES) {
    await delay(pause * lagMs);
    waited += pause;
    // A phone that has slept meanwhile has waited longer than it meant to.
    const isListed = waited >= 1 || Date.now() - since >= lagMs;
    const answer = await look().then(
      (found) => ({ found }),
      () => undefined,
    );
    if (answer?.found !== undefined) return { kind: 'there', found: answer.found };
    if (answer && isListed) return { kind: 'not there' };
    if (Date.now() - since > MOST_TIME_MS) break;
  }
  return { kind: 'unknown' };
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
