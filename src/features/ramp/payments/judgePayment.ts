import type { OpenPayment } from './openPayments';

/**
 * How things stand with a payment while nobody has found an order of it.
 * "checking": the provider's news is seconds away, if there is any.
 * "unheard": it may have been made, and only the person knows. Nobody pays until they say that they haven't.
 * "unlikely": people can pay again. The app goes on asking.
 * "over": no provider will tell of it any more.
 */
export type PaymentDoubt = 'checking' | 'unheard' | 'unlikely' | 'over';

export const NEWS_MS = 5000;
/** Where the provider's page has said that nothing was paid, and the backend knows of nothing. */
const REFUSED_MS = 30_000;
/** No provider keeps a checkout for longer once it has been left. */
const SESSION_MS = 45 * 60_000;

/** A clock that was set back makes nobody wait. */
function hasPassed(ms: number, since = 0): boolean {
  const passed = Date.now() - since;
  return passed < 0 || passed >= ms;
}

/**
 * The one rule for every provider and way to pay. `isAnswered`: whether the last look has found that there is no order;
 * undefined before anybody has looked.
 */
export function judgePayment(
  { page, searchedAt = Date.now(), refusedAt, releasedAt }: OpenPayment,
  isAnswered: boolean | undefined,
): PaymentDoubt {
  if (isAnswered && Date.now() - searchedAt > SESSION_MS) return 'over';
  if (releasedAt !== undefined) return 'unlikely';
  if (isAnswered === undefined || !hasPassed(NEWS_MS, searchedAt)) return 'checking';
  const isUnpaid = page === 'opened' || (refusedAt !== undefined && hasPassed(REFUSED_MS, refusedAt));
  return isAnswered && isUnpaid ? 'unlikely' : 'unheard';
}
