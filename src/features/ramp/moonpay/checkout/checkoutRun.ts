import { createStore, type StoreApi } from 'zustand/vanilla';
import type { RampService } from '@/core/sdk/funding/RampService';
import type { MoonPaySession } from '@/core/sdk/funding/rampRecords';
import { noteOwner, type WorkOwner } from '@/core/session/owner';
import type { Payment } from '../../payments/payment';
import type { MoonPayQuote, MoonPayStoredCard } from '../kit/kitRecords';
import type { MoonPayClient } from '../kit/moonPayClient';
import type { MoonPayHeadlessBuyPayload } from '../moonPayBuyPayload';
import { getPaymentKind, type MoonPayPaymentKind } from '../paymentKind';
import type { MoonPayPaymentResult } from '../paymentResult';

type CheckoutStep =
  | 'start'
  | 'loading-methods'
  | 'connect'
  | 'add-card'
  | 'quote'
  | 'challenge'
  | 'checking-result'
  | 'fallbackWidget';

/** What stands in place of the step once the checkout has come to an end. */
interface CheckoutEnd {
  title?: string;
  message: string;
  /** Absent for a failure that is not about the payment itself. */
  kind?: MoonPayPaymentResult['kind'];
  /** The order that the payment has become. */
  orderId?: string;
}

/** What the person can do at the end: start over, ask what has become of the payment, or only leave. */
type CheckoutWayOut = 'restart' | 'check' | 'close';

/** What the checkout shows. */
export interface CheckoutState {
  step: CheckoutStep;
  statusText: string;
  /** The last offer that passed every check. */
  quote?: MoonPayQuote;
  /** Updates of the held offer that have failed in a row. */
  failedUpdates: number;
  isOfferExpired: boolean;
  storedCards: MoonPayStoredCard[];
  card?: MoonPayStoredCard;
  challengeUrl?: string;
  isAuthorizing: boolean;
  isAuthorized: boolean;
  /** The payment button has been pressed: from now on money may be on its way. */
  isExecuting: boolean;
  end?: CheckoutEnd & { wayOut: CheckoutWayOut };
}

/** The purchase as the checkout takes it: with its session, and the order id that this session settled. */
export type CheckoutPayload = MoonPayHeadlessBuyPayload & { session: MoonPaySession };

export interface CheckoutOptions {
  payload: CheckoutPayload;
  client: MoonPayClient;
  ramp?: RampService;
  /** The person pays as a guest, and can be asked to accept the terms once more. */
  canAcceptTerms: boolean;
  onTermsRequired: () => void;
}

/** One checkout from its first question to its end. Its marks are read before each step, and none is ever taken back. */
export interface CheckoutRun extends CheckoutOptions {
  readonly owner: WorkOwner;
  readonly paymentKind?: MoonPayPaymentKind;
  readonly store: StoreApi<CheckoutState>;
  /** The sheet has been closed: nothing may open any more. */
  isLeft: boolean;
  /**
   * Set before the payment is authorized. From then on there is no other checkout for this purchase: no hosted page, no
   * new session, no second authorization.
   */
  isCommitted: boolean;
  hasFallenBack: boolean;
  /** There is something to pay with on the screen, or was: it may have been paid. */
  payment?: Payment;
  /** The payment's frame tells the app what is done in it. Any other may take the payment without a word. */
  isFrameHeard: boolean;
  /** Grows with every look-up: only the last one goes on. */
  lookUps: number;
  isGuest: boolean;
  /** The payment's frame can't go on without a fresh offer. */
  isOfferAwaited: boolean;
  /** Grows with every step, so that what was asked before it is dropped. */
  round: number;
}

export function createRun(options: CheckoutOptions): CheckoutRun {
  return {
    ...options,
    isFrameHeard: false,
    lookUps: 0,
    owner: noteOwner(),
    paymentKind: getPaymentKind(options.payload.paymentMethod),
    store: createStore<CheckoutState>(() => ({
      step: 'start',
      statusText: '',
      failedUpdates: 0,
      isOfferExpired: false,
      storedCards: [],
      isAuthorizing: false,
      isAuthorized: false,
      isExecuting: false,
    })),
    isLeft: false,
    isCommitted: false,
    hasFallenBack: false,
    isGuest: false,
    isOfferAwaited: false,
    round: 0,
  };
}

export function goTo(run: CheckoutRun, step: CheckoutStep, changes: Partial<CheckoutState> = {}): void {
  run.round += 1;
  run.store.setState({ step, end: undefined, challengeUrl: undefined, ...changes });
}

export function endWith(run: CheckoutRun, end: CheckoutEnd): void {
  run.round += 1;
  run.store.setState({ end: { ...end, wayOut: wayOutOf(run, end) } });
}

function wayOutOf(run: CheckoutRun, { kind }: CheckoutEnd): CheckoutWayOut {
  if (kind === 'pending' || kind === 'confirmed') return 'close';
  if (kind === 'unknown' || (run.payment && mayHavePaid(run))) return 'check';
  return run.isCommitted || run.hasFallenBack ? 'close' : 'restart';
}

/** Whether money may have moved, or still may: then only the order itself can say how things stand. */
export const mayHavePaid = ({ isCommitted, store }: CheckoutRun): boolean =>
  isCommitted || store.getState().isExecuting;

/** The work of a closed sheet, or of a person who has left, changes and opens nothing. */
export const isCheckoutOver = ({ isLeft, owner }: CheckoutRun): boolean => isLeft || !owner.isCurrent();
