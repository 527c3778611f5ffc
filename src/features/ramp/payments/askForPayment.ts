import type { RampService } from '@/core/sdk/funding/RampService';
import type { RampOrder } from '@/core/sdk/funding/rampRecords';
import { NuvraError } from '@/core/sdk/NuvraError';
import { findRampStatus, readOrderStatus } from '../status/providerWords';
import { isTerminalRampStatus } from '../status/transactionStatus';
import type { OpenPayment } from './openPayments';

/**
 * What became of a payment. "ordered": the provider has it. "ended": it was refused, given up or given back. "unpaid":
 * nobody knows of one, though a very new one may be told of a little later.
 */
export type PaymentFate =
  { kind: 'ordered' | 'ended'; order: RampOrder } | { kind: 'unpaid'; order?: undefined };

export const UNPAID: PaymentFate = { kind: 'unpaid' };

/**
 * Asks the backend once. Undefined while nobody can tell: only "not found" and an empty answer say that there is no order,
 * and neither a refusal nor what can't be read does.
 */
export async function askForPayment(
  ramp: RampService | undefined,
  payment: OpenPayment,
): Promise<PaymentFate | undefined> {
  try {
    const order = await requestOrder(ramp, payment);
    return order && readFate(order, payment);
  } catch (error) {
    return error instanceof NuvraError && error.status === 404 ? UNPAID : undefined;
  }
}

function requestOrder(ramp: RampService | undefined, payment: OpenPayment): Promise<RampOrder> | undefined {
  const { details, coinbaseOrderId, moonPayIntentId, moonPayOrderId } = payment;
  if (coinbaseOrderId) return ramp?.getCoinbaseHeadlessOrder(coinbaseOrderId);
  if (moonPayIntentId) return ramp?.getMoonPayFundingOrder(moonPayIntentId, moonPayOrderId);
  return ramp?.getOrderByPartnerId(details.partnerOrderId, details.provider);
}

function readFate(order: RampOrder, payment: OpenPayment): PaymentFate | undefined {
  const { details, coinbaseOrderId, page, openedAt } = payment;
  if (!order.id && !order.status) return UNPAID;
  // A deposit may have an order from an earlier try, and answers with that one until it knows of this payment.
  const isAnother = order.partnerOrderId && order.partnerOrderId !== details.partnerOrderId;
  if (isAnother && !coinbaseOrderId) return UNPAID;
  // Coinbase's order is there before it is paid. Any other is there because somebody has ordered.
  if (!order.status) return coinbaseOrderId ? undefined : { kind: 'ordered', order };
  const status = readOrderStatus(order, details.provider, openedAt);
  if (isTerminalRampStatus(status) && status !== 'completed') return { kind: 'ended', order };
  // Words that the app does not know prove no payment.
  const known = findRampStatus(order.status, details.provider) ?? '';
  if (coinbaseOrderId && !['processing', 'completed'].includes(known)) return UNPAID;
  // A provider may list a page that was only opened.
  return page && order.status.toLowerCase() === 'created' ? UNPAID : { kind: 'ordered', order };
}
