import { type UserProfile, useAuthStore } from '@/core/auth/authStore';
import { delay } from '@/core/chains/delay';
import { noteOrderFill, noteRestingOrder, noteTrade } from '@/core/positions/freshTrades';
import { awaitFill, listFill } from '@/core/positions/listedFills';
import { isRecord } from '@/core/records';
import { collectErrorText, findRefused } from '@/core/refusals';
import { isRefusalStatus } from '@/core/sdk/NuvraError';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { serverNow } from '@/core/serverClock';
import { noteOwner, OwnerChangedError, type WorkOwner } from '@/core/session/owner';
import { translate } from '@/core/translate';
import { waitAtMost } from '@/platform/timeLimit';
import { createIdempotencyKey } from '../idempotency';
import { MANAGED_ACCOUNT_ID } from '../linked/linkedAccountStore';
import { assertPredictionPurchaseAllowed } from '../selfExclusion';
import {
  getErrorCode,
  isAmbiguousSubmitTransportError,
  isPlatformCredsMissing,
  saysTooLittleHeld,
} from './errorReading';
import { OrderNotWantedError, OrderSubmissionUnknownError, reword } from './orderErrors';
import { fillsAtOnce } from './placed/fillsAtOnce';
import { dropOpenOrder, followOpenOrder } from './placed/followOrders';
import { keepOpenOrder, type SentOrder } from './placed/openOrders';
import { hasFigures } from './placed/orderStanding';
import { readPlacedOrder } from './placed/readPlacedOrder';
import { allowRepeat } from './placed/repeatedOrder';
import {
  getOrderOutcome,
  type OrderSubmission,
  readSubmitAnswer,
  type UnifiedOrderRequest,
  type UnifiedOrderResult,
} from './unifiedOrder';

const SUBMIT_TIMEOUT_MS = 30_000;
/** By then the venue lists an order that it has taken. */
const LISTED_WITHIN_MS = 3000;
/** Mostly the shares were counted while the order was prepared. No order waits longer for a slow node. */
const COUNTING_MS = 500;

/** One order on its way, whichever account it is for. */
export interface OrderRun {
  platform: string;
  request: UnifiedOrderRequest;
  sdk: NuvraSDK | null;
  /** The profile that the screen held at the tap. */
  user: UserProfile | null;
  owner: WorkOwner;
  /** Asked for while the order is prepared, so that it need not wait for that. */
  sharesBefore?: Promise<number | undefined>;
  /**
   * Throws when somebody else is signed in by now, when nobody waits for the order any more, or when it is a buy and the
   * person has excluded themselves.
   */
  guard(): void;
  /** Waits for a step before the submit, then asks the guard. */
  after<Result>(step: Promise<Result> | Result): Promise<Result>;
}

export function startOrderRun(start: Pick<OrderRun, 'platform' | 'request' | 'sdk' | 'user'>): OrderRun {
  const { platform, request, user } = start;
  const owner = noteOwner();
  function guard(): void {
    owner.assertCurrent();
    const current = useAuthStore.getState().user;
    if (user && String(user.id) !== String(current?.id)) throw new OwnerChangedError();
    if (request.isWanted?.() === false) throw new OrderNotWantedError();
    if (platform !== 'polymarket' || request.side !== 0) return;
    assertPredictionPurchaseAllowed(user);
    assertPredictionPurchaseAllowed(current);
  }
  return {
    ...start,
    owner,
    guard,
    async after(step) {
      const result = await owner.settle(Promise.resolve(step));
      guard();
      return result;
    },
  };
}

/** The order with its outcome's place in the market, as far as that can be found out. */
export async function withOutcomeIndex(run: OrderRun): Promise<OrderRun> {
  const { request, after } = run;
  if (request.outcomeIndex !== undefined || !request.findOutcomeIndex) return run;
  return { ...run, request: { ...request, outcomeIndex: await after(request.findOutcomeIndex()) } };
}

/** What an order is known by while its answer is out. */
export function termsOf({ platform, request }: OrderRun, accountId: string) {
  const { marketId, outcomeTokenId: tokenId, side, size, price, strategy, isPriceSuggested } = request;
  const terms = { accountId, platform, marketId, tokenId, side, size, price, strategy };
  const isAtMarket = strategy === 'LIMIT' && (isPriceSuggested || fillsAtOnce(terms));
  return { ...terms, isAtMarket };
}

interface Submission extends OrderSubmission {
  accountId: string;
  /** Milliseconds, by the server's clock: later the order is refused. */
  expiresAt?: number;
}

/**
 * Sends the signed order, once. It is written down before, and followed afterwards until its fate is known, unless the
 * answer says it. Only the sale of shares that the venue doesn't know of yet is sent again.
 */
export async function submitOrder(
  run: OrderRun,
  submission: Submission,
  send: (idempotencyKey: string) => Promise<unknown>,
): Promise<UnifiedOrderResult> {
  run.guard();
  const { owner } = run;
  const { strategy } = run.request;
  const { orderId, accountId } = submission;
  const sharesBefore = await run.after(run.sharesBefore && waitAtMost(COUNTING_MS, run.sharesBefore));
  const order = { orderId, ...termsOf(run, accountId), sentAt: serverNow(), sharesBefore };
  const personId = owner.subject ?? '';
  keepOpenOrder(personId, order);
  let isOpen = false;
  awaitFill(order);
  noteTrade(order.tokenId, { conditionId: run.request.conditionId });
  const submitOnce = (idempotencyKey: string) =>
    submitWithTimeout({ orderId, idempotencyKey }, () =>
      send(idempotencyKey).catch((refusal) => lookUpRefused(order, owner, refusal)),
    );
  try {
    const result = await submitOnce(submission.idempotencyKey).catch((refusal) =>
      sellOnceHeld(run, submission, refusal, (idempotencyKey) => {
        keepOpenOrder(personId, { ...order, sentAt: serverNow() });
        return submitOnce(idempotencyKey);
      }),
    );
    listFill(orderId, result.fillReceipt);
    noteOrderFill(order, result.fillReceipt);
    const outcome = getOrderOutcome(result, strategy);
    isOpen = outcome === 'pending';
    const canTradeLater = outcome === 'resting' || outcome === 'partially_filled';
    if (strategy === 'LIMIT' && canTradeLater && owner.isCurrent()) {
      const { tokenId, marketId, price } = order;
      const { conditionId = marketId === tokenId ? '' : marketId } = run.request;
      const filled = Number(result.fillReceipt?.filledShares ?? 0);
      noteRestingOrder(accountId, { id: result.orderId, tokenId, conditionId, price, filled });
    }
    // Of a linked account's trades, no channel tells how much they were. That they were made is known.
    if (accountId !== MANAGED_ACCOUNT_ID && outcome !== 'pending' && !hasFigures(result, outcome)) {
      isOpen = true;
      allowRepeat(orderId);
    }
    return result;
  } catch (error) {
    isOpen = error instanceof OrderSubmissionUnknownError;
    throw error;
  } finally {
    // Nobody tells the answer to whoever has left meanwhile, so that it is looked up once they are back.
    if (!isOpen && owner.isCurrent()) dropOpenOrder(personId, orderId);
    else if (noteOwner().subject === owner.subject) followOpenOrder(order);
  }
}

/** The venue hears of shares some seconds after they were bought. */
const HELD_WITHIN_MS = 25_000;
/** Most refusals are followed by a look for the order, which takes some seconds, too. */
const AGAIN_AFTER_MS = 1000;

/**
 * For an order that was refused because the account has too little. For a sale that may be a matter of seconds: the same
 * signed order, which can't trade twice, is sent again as long as somebody waits for it. Each time it has a new key,
 * since a backend may answer one that it knows as before.
 */
async function sellOnceHeld(
  { request: { side }, after }: OrderRun,
  { expiresAt = Number.POSITIVE_INFINITY }: Submission,
  refusal: unknown,
  submitAgain: (idempotencyKey: string) => Promise<UnifiedOrderResult>,
): Promise<UnifiedOrderResult> {
  const since = serverNow();
  let latest = refusal;
  while (saysTooLittleHeld(collectErrorText(latest))) {
    if (side === 0) {
      throw reword(latest, translate('trade.buy.shortOfCash', 'Not enough cash. Nothing was bought.'));
    }
    await after(delay(AGAIN_AFTER_MS));
    if (serverNow() - since > HELD_WITHIN_MS || serverNow() >= expiresAt) {
      const notYet = translate(
        'trade.order.notHeldYet',
        'These shares can’t be sold yet. Try again in a minute, or check your open orders.',
      );
      throw reword(latest, notYet);
    }
    try {
      return await submitAgain(createIdempotencyKey('order'));
    } catch (error) {
      latest = error;
    }
  }
  throw latest;
}

/**
 * Networks repeat a request that was cut off, and the repetition can be refused because the first one has traded: for its
 * number, or because the cash is spent. Gives the order if it has traded, or can.
 */
async function lookUpRefused(
  order: SentOrder,
  owner: WorkOwner,
  refusal: unknown,
): Promise<UnifiedOrderResult> {
  const isAnswer =
    (isRecord(refusal) && isRefusalStatus(refusal.status)) || !isAmbiguousSubmitTransportError(refusal);
  // Without its credentials an account has no orders, and can be given them at once.
  if (!isAnswer || !owner.isCurrent() || getErrorCode(refusal) === 'PLATFORM_CREDS_MISSING') throw refusal;
  const trace = await findRefused(async () => {
    const reading = await readPlacedOrder(order);
    if (reading.kind === 'found') return reading.answer;
    const isMissing = reading.kind === 'not_found' || reading.kind === 'refused';
    if (isMissing || (reading.kind === 'unclear' && isPlatformCredsMissing(refusal))) return undefined;
    throw new Error('Nobody can tell');
  }, LISTED_WITHIN_MS);
  // Like an answer that was lost.
  if (trace.kind === 'unknown') throw new Error('Nobody can tell', { cause: refusal });
  if (trace.kind === 'not there') throw refusal;
  const outcome = getOrderOutcome(trace.found, order.strategy);
  // Why nothing was traded is best told by the refusal.
  if (outcome === 'rejected' || outcome === 'unfilled') throw refusal;
  return trace.found;
}

/**
 * Unless the order is answered or clearly refused in time, the outcome is unknown; the request is not cancelled, and a
 * later answer is dropped.
 */
async function submitWithTimeout(
  { orderId, idempotencyKey }: OrderSubmission,
  send: () => Promise<unknown>,
): Promise<UnifiedOrderResult> {
  const unknown = new OrderSubmissionUnknownError(orderId, idempotencyKey);
  let timer: ReturnType<typeof setTimeout> | undefined;
  const timeLimit = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(unknown), SUBMIT_TIMEOUT_MS);
  });
  try {
    return readSubmitAnswer(await Promise.race([send(), timeLimit]), orderId);
  } catch (error) {
    throw isAmbiguousSubmitTransportError(error) ? unknown : error;
  } finally {
    clearTimeout(timer);
  }
}
