import { isRecord } from '@/core/records';
import { translate } from '@/core/translate';
import { describePredictionExecution } from '../notices/executionStatus';
import { getErrorCode } from './errorReading';
import type { OrderSubmission } from './unifiedOrder';

/** A refusal in words for the person. What was really said is its cause. */
export function reword(refusal: unknown, message: string): Error {
  const status = isRecord(refusal) ? refusal.status : undefined;
  return Object.assign(new Error(message, { cause: refusal }), { code: getErrorCode(refusal), status });
}

/** The order has left and may exist: it is pending, not failed. Never send it again under another key. */
export class OrderSubmissionUnknownError extends Error implements OrderSubmission {
  override name = 'OrderSubmissionUnknownError';
  readonly orderId: string;
  readonly idempotencyKey: string;

  constructor(orderId: string, idempotencyKey: string) {
    super('Order submission response was not received. Checking its status.');
    this.orderId = orderId;
    this.idempotencyKey = idempotencyKey;
  }
}

/** Nothing was sent: the same order is out, and the person hasn't heard or read yet what became of it. */
export class OrderInProgressError extends Error {
  override name = 'OrderInProgressError';
  readonly detail: string | undefined;

  constructor({ hasJustEnded = false } = {}) {
    super(
      hasJustEnded
        ? translate(
            'trade.order.justEnded',
            'The same order has just ended. Slide again to place another one.',
          )
        : translate('trade.order.inProgress', 'Order already in progress. Please wait for it to complete.'),
    );
    this.detail = hasJustEnded ? undefined : describePredictionExecution(translate).checking.detail;
  }
}

/** Nothing was sent: the person has left before the order did. */
export class OrderNotWantedError extends Error {
  override name = 'OrderNotWantedError';
}

/** Nothing was sent, and the flow that makes the account ready has been opened. */
export class TradingSetupRequiredError extends Error {
  override name = 'TradingSetupRequiredError';
  /** Says what is missing. */
  readonly originalError: unknown;

  constructor(originalError: unknown) {
    super('Trading setup required');
    this.originalError = originalError;
  }
}

/** Nothing was sent, and the person has been told to move their cash out of their old Safe. */
export class PolymarketSafeMigrationRequiredError extends Error {
  override name = 'PolymarketSafeMigrationRequiredError';
}

/** Nothing was sent: the wallet has too little spendable cash for the buy, or, unless `isShort`, nobody could tell. */
export class BuyBalanceError extends Error {
  override name = 'BuyBalanceError';
  readonly isShort: boolean;

  constructor(message: string, isShort: boolean) {
    super(message);
    this.isShort = isShort;
  }
}
