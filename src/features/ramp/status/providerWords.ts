import type { RampOrder, RampProviderId } from '@/core/sdk/funding/rampRecords';

export type RampStatus =
  | 'pending'
  | 'processing'
  | 'completed'
  | 'waitingPayment'
  | 'waitingAuthorization'
  | 'failed'
  | 'cancelled'
  | 'expired'
  | 'refunded';

/** In small letters, without the marks between them. */
type Words = Readonly<Record<string, RampStatus>>;

const WORDS: Words = {
  created: 'pending',
  pending: 'pending',
  processing: 'processing',
  completed: 'completed',
  waitingpayment: 'waitingPayment',
  waitingauthorization: 'waitingAuthorization',
  failed: 'failed',
  cancelled: 'cancelled',
  canceled: 'cancelled',
  expired: 'expired',
  refunded: 'refunded',
};

/** What each provider calls an order, where it says more or means something else. */
const OWN_WORDS: Partial<Record<RampProviderId, Words>> = {
  // It has been paid.
  moonpay: { pending: 'processing', waitingfordeposit: 'waitingPayment', frozen: 'processing' },
  transak: {
    awaitingpaymentfromuser: 'waitingPayment',
    paymentdonemarkedbyuser: 'processing',
    pendingdeliveryfromtransak: 'processing',
    onholdpendingdeliveryfromtransak: 'processing',
  },
  coinbase: {
    pendingauth: 'waitingAuthorization',
    pendingverification: 'waitingAuthorization',
    pendingpayment: 'waitingPayment',
    inprogress: 'processing',
    success: 'completed',
  },
  mercuryo: {
    new: 'pending',
    // It waits for the bank's question.
    pending: 'waitingAuthorization',
    // The code was wrong, and can be typed again.
    descriptorfailed: 'waitingAuthorization',
    paid: 'processing',
    // It waits for an identity check.
    orderscheduled: 'processing',
    orderfailed: 'failed',
  },
  // Those between them are on their way.
  onramp: {
    '0': 'waitingPayment',
    '4': 'completed',
    '5': 'completed',
    '15': 'completed',
    '16': 'completed',
    '-1': 'cancelled',
    '-2': 'cancelled',
    '-3': 'failed',
    '-4': 'failed',
  },
};

/** Coinbase puts the name of the list before its words. */
const PREFIX = /^onramp_(order|transaction)_status_/;

/** Nothing for a word that the app doesn't know. */
export function findRampStatus(
  providerStatus: string | undefined,
  provider?: RampProviderId,
): RampStatus | undefined {
  const word = providerStatus?.toLowerCase().replace(PREFIX, '').replace(/_/g, '') ?? '';
  const lists = [provider && OWN_WORDS[provider], WORDS];
  return lists.find((words) => words && Object.hasOwn(words, word))?.[word];
}

const MISFIT = 'timeout_bank_transfer';

/** A bank transfer that never came, or came with the wrong name or amount: then it goes back. MoonPay spells it in two ways. */
export const isMisfitTransfer = (reason = ''): boolean =>
  /bank transfer time(d )?-?out/i.test(reason) || reason.toLowerCase() === MISFIT;

/** Onramp has only numbers for that. */
export const readFailureReason = (
  { status, failureReason }: Pick<RampOrder, 'status' | 'failureReason'>,
  provider: RampProviderId,
): string | undefined =>
  provider === 'onramp' && /^-[34]$/.test(status ?? '') ? MISFIT : (failureReason ?? undefined);

const DAY_MS = 24 * 60 * 60 * 1000;

/**
 * How an order stands that was begun at `since`. A word that the app doesn't know says nothing about the end: the order keeps
 * being followed.
 */
export function readOrderStatus(
  { status }: Pick<RampOrder, 'status'>,
  provider: RampProviderId,
  since: number,
): RampStatus {
  const known = findRampStatus(status, provider) ?? 'processing';
  // Mercuryo may say no more than that, and has long delivered.
  const isLastWord = provider === 'mercuryo' && status?.toLowerCase() === 'paid';
  return isLastWord && Date.now() - since > DAY_MS ? 'completed' : known;
}
