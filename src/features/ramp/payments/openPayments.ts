import * as v from 'valibot';
import { FilledText, maybe } from '@/core/schemas';
import type { RampProviderId } from '@/core/sdk/funding/rampRecords';
import { noteOwner } from '@/core/session/owner';
import { createPersonStore } from '@/core/stores/createStore';
import { createFastPendingMoneyStore } from '@/core/stores/pendingMoney';
import type { RampTransactionDetails } from '../buy/buyFlowTypes';
import { isMisfitTransfer } from '../status/providerWords';
import { isDeclined } from './declinedPayments';

/** A payment that may have been made: the person could see something to pay with. */
export interface OpenPayment {
  /** The purchase. Its `partnerOrderId` is the payment's id. */
  details: RampTransactionDetails;
  /** The provider's id of the way to pay, and the country in which it was chosen: remembered once it has gone through. */
  methodId?: string;
  countryCode?: string;
  /** Where what is bought arrives. */
  walletAddress?: string;
  /** Coinbase's button has an order before anybody pays, and is asked about by its id. */
  coinbaseOrderId?: string;
  /** The Cash deposit that MoonPay's checkout inside the app pays into. */
  moonPayIntentId?: string;
  /** It is made on a page of the provider's own. Nobody can pay there before it has loaded. */
  page?: 'opened' | 'loaded';
  /** When its page last said that the payment had failed or was cancelled. */
  refusedAt?: number;
  /** Since then people can pay again, although no order was found: they said so, or nothing could have been paid. */
  releasedAt?: number;
  /** When somebody first asked what became of it. A restart does not make anybody wait anew. */
  searchedAt?: number;
  /** What MoonPay calls the order, once its frame has said so. */
  moonPayOrderId?: string;
  /** The order that came of it: from now on its status is shown. */
  followedAs?: string;
  /** The provider has last said that it waits for somebody to pay that order. */
  isUnpaid?: boolean;
  /**
   * How its order has ended. "completed": what was bought for Cash has left the provider, and no deposit is known yet. Any
   * other end is kept until the person has seen it.
   */
  end?: PaymentEnd;
  /** The deposit that it has become. From now on that one is named, and it can't be another payment's. */
  arrivedAs?: string;
  /** Milliseconds since the epoch. */
  openedAt: number;
}

const PaymentEnd = v.object({
  status: v.picklist(['completed', 'failed', 'cancelled', 'expired', 'refunded']),
  reason: maybe(v.string()),
});
export type PaymentEnd = v.InferOutput<typeof PaymentEnd>;

const OpenPaymentSchema = v.object({
  details: v.object({
    provider: v.pipe(
      FilledText,
      v.transform((id) => id as RampProviderId),
    ),
    token: v.string(),
    amount: v.string(),
    fiatAmount: v.number(),
    fiatCurrency: v.string(),
    partnerOrderId: FilledText,
  }),
  methodId: maybe(FilledText),
  countryCode: maybe(FilledText),
  walletAddress: maybe(FilledText),
  coinbaseOrderId: maybe(FilledText),
  moonPayIntentId: maybe(FilledText),
  page: maybe(v.picklist(['opened', 'loaded'])),
  refusedAt: maybe(v.number()),
  releasedAt: maybe(v.number()),
  searchedAt: maybe(v.number()),
  moonPayOrderId: maybe(FilledText),
  followedAs: maybe(FilledText),
  isUnpaid: maybe(v.boolean()),
  end: maybe(PaymentEnd),
  arrivedAs: maybe(FilledText),
  openedAt: v.number(),
});

const DAY_MS = 24 * 60 * 60 * 1000;
/** A bank transfer may take days. What takes longer is a matter for support. */
export const LONGEST_PAYMENT_MS = 3 * DAY_MS;
/** By then support has taken over, or nobody asks any more. */
const LONGEST_KEPT_MS = 30 * DAY_MS;

const stored = createFastPendingMoneyStore<OpenPayment[], string | null>({
  name: 'card payments',
  key: (personId) => `nuvra-card-payments:${personId}`,
  schema: v.array(OpenPaymentSchema),
  // It would keep the person from ever paying again. The damage is reported, and the provider knows of its order.
  whenDamaged: [],
});

/** Money has left for certain only where there was an order. */
export const readOpenPayments = (personId: string | null): OpenPayment[] =>
  (stored.read(personId) ?? []).filter(
    ({ openedAt, followedAs, end }) =>
      Date.now() - openedAt < (followedAs || end ? LONGEST_KEPT_MS : LONGEST_PAYMENT_MS),
  );

/** The signed-in person's records, for screens. */
export const usePaymentRecords = createPersonStore<{ payments: readonly OpenPayment[] }>(() => ({
  payments: [],
}));

export function showPaymentRecords(personId: string | null): void {
  usePaymentRecords.setState({ payments: readOpenPayments(personId) });
}

/** Throws when the device cannot keep it. Then there must be nothing to pay with. */
export function saveOpenPayment(personId: string | null, payment: OpenPayment): void {
  stored.write(personId, [...without(personId, payment), payment]);
  showPaymentRecords(personId);
}

export function forgetOpenPayment(personId: string | null, payment: OpenPayment): void {
  const rest = without(personId, payment);
  if (rest.length > 0) stored.write(personId, rest);
  else stored.remove(personId);
  showPaymentRecords(personId);
}

/** Whether it buys Cash, and not something for the person's own wallet. */
export const paysForCash = ({ details, moonPayIntentId }: OpenPayment): boolean =>
  moonPayIntentId !== undefined || details.partnerOrderId.startsWith('fund-polymarket');

/** Whether nothing is left to say of it. An order that came to nothing can't have brought the deposit. */
export const hasBecomeDeposit = ({ arrivedAs, end }: OpenPayment): boolean =>
  arrivedAs !== undefined && (end === undefined || end.status === 'completed');

/**
 * Whether it came to nothing before its provider said that it was paid. Most cards that are refused end so, and a few that
 * were charged: that goes back by itself, as a bank transfer that doesn't fit.
 */
export function isUndone({ isUnpaid, coinbaseOrderId, followedAs, end }: OpenPayment): boolean {
  if (!end || end.status === 'completed' || end.status === 'refunded') return false;
  // Coinbase's button is followed as soon as its order is paid.
  const wasPaid = isUnpaid === undefined ? Boolean(coinbaseOrderId && followedAs) : !isUnpaid;
  return !wasPaid || isMisfitTransfer(end.reason);
}

/** Nothing has moved. "failed" alone doesn't say so: some providers have no other word. */
const cameToNothing = ({ isUnpaid }: OpenPayment, status: string, reason?: string): boolean =>
  isDeclined(status, reason) || (['cancelled', 'expired'].includes(status) && isUnpaid === true);

/** Its order has ended. What has reached the person's own wallet needs no record any more. */
export function closePayment(
  personId: string | null,
  payment: OpenPayment,
  status: string,
  reason?: string,
): void {
  const end = v.safeParse(PaymentEnd, { status, reason });
  const isOpen = status === 'completed' ? paysForCash(payment) : !cameToNothing(payment, status, reason);
  if (end.success && isOpen) saveOpenPayment(personId, { ...payment, end: end.output });
  else forgetOpenPayment(personId, payment);
}

/** What the person has seen needs no record any more. */
export function forgetSeenOrder(orderId: string): void {
  const { subject } = noteOwner();
  const seen = readOpenPayments(subject).find(
    ({ followedAs, end }) => end && end.status !== 'completed' && followedAs === orderId,
  );
  if (seen) forgetOpenPayment(subject, seen);
}

const without = (personId: string | null, { details }: OpenPayment): OpenPayment[] =>
  readOpenPayments(personId).filter((one) => one.details.partnerOrderId !== details.partnerOrderId);
