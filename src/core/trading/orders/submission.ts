import { type UserProfile, useAuthStore } from '@/core/auth/authStore';
import { t } from '@/core/markets/translate';
import { isRecord, type UnknownRecord } from '@/core/records';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { noteOwner, OwnerChangedError, type WorkOwner } from '@/core/session/owner';
import { assertPredictionPurchaseAllowed } from '../selfExclusion';
import { isAmbiguousSubmitTransportError } from './errorReading';
import { OrderSubmissionUnknownError } from './orderErrors';
import {
  type OrderSubmission,
  readSubmitAnswer,
  type UnifiedOrderRequest,
  type UnifiedOrderResult,
} from './unifiedOrder';

const SUBMIT_TIMEOUT_MS = 30_000;

/** One order on its way, whichever account it is for. */
export interface OrderRun {
  platform: string;
  request: UnifiedOrderRequest;
  sdk: NuvraSDK | null;
  /** The profile that the screen held at the tap. */
  user: UserProfile | null;
  owner: WorkOwner;
  /** Throws when somebody else is signed in by now, or when it is a buy and the person has excluded themselves. */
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

/** The backend picks the token by the outcome's index, so what it prepared may not be what the person chose. */
export function assertChosenOutcome(
  { message }: { message?: UnknownRecord },
  request: UnifiedOrderRequest,
): void {
  // A deposit wallet signs the order inside a wrapper.
  const order = isRecord(message?.contents) ? message.contents : message;
  const isChosen = String(order?.tokenId) === request.outcomeTokenId && Number(order?.side) === request.side;
  if (!isChosen) {
    throw new Error(t('trade.order.otherOutcome', 'The prepared order does not match the selected outcome.'));
  }
}

/**
 * Sends the signed order, once. Unless it is answered or clearly refused in time, the outcome is unknown; the request
 * is not cancelled, and a later answer is dropped.
 */
export async function submitWithTimeout(
  run: OrderRun,
  { orderId, idempotencyKey }: OrderSubmission,
  send: () => Promise<unknown>,
): Promise<UnifiedOrderResult> {
  run.guard();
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
