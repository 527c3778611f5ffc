import * as v from 'valibot';
import { FilledText, maybe } from '@/core/schemas';
import type { RampProviderId } from '@/core/sdk/funding/rampRecords';
import { createFastPendingMoneyStore } from '@/core/stores/pendingMoney';
import type { RampTransactionDetails } from '../buy/buyFlowTypes';

/** A payment that may have been made: the person could see something to pay with. */
export interface OpenPayment {
  /** The purchase. Its `partnerOrderId` is the payment's id. */
  details: RampTransactionDetails;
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
  /** Milliseconds since the epoch. */
  openedAt: number;
}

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
  coinbaseOrderId: maybe(FilledText),
  moonPayIntentId: maybe(FilledText),
  page: maybe(v.picklist(['opened', 'loaded'])),
  refusedAt: maybe(v.number()),
  releasedAt: maybe(v.number()),
  searchedAt: maybe(v.number()),
  moonPayOrderId: maybe(FilledText),
  followedAs: maybe(FilledText),
  openedAt: v.number(),
});

/** A bank transfer may take days. What has not ended by then is no longer shown after a start. */
const LONGEST_KEPT_MS = 3 * 24 * 60 * 60 * 1000;

const stored = createFastPendingMoneyStore<OpenPayment[], string | null>({
  name: 'card payments',
  key: (personId) => `nuvra-card-payments:${personId}`,
  schema: v.array(OpenPaymentSchema),
  // It would keep the person from ever paying again. The damage is reported, and the provider knows of its order.
  whenDamaged: [],
});

export const readOpenPayments = (personId: string | null): OpenPayment[] =>
  (stored.read(personId) ?? []).filter(({ openedAt }) => Date.now() - openedAt < LONGEST_KEPT_MS);

/** Throws when the device cannot keep it. Then there must be nothing to pay with. */
export function saveOpenPayment(personId: string | null, payment: OpenPayment): void {
  stored.write(personId, [...without(personId, payment), payment]);
}

export function forgetOpenPayment(personId: string | null, payment: OpenPayment): void {
  const rest = without(personId, payment);
  if (rest.length > 0) stored.write(personId, rest);
  else stored.remove(personId);
}

const without = (personId: string | null, { details }: OpenPayment): OpenPayment[] =>
  readOpenPayments(personId).filter((one) => one.details.partnerOrderId !== details.partnerOrderId);
