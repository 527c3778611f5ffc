/*
 * Serves the steps of a guest purchase: eligibility lists what is still to be done, two routes
 * confirm a phone number, quote prices the purchase and order opens it. The confirmed phone is
 * kept per person and links these requests, since eligibility reports it and order insists on it.
 * termsOf translates the request before the shared quote and checkout functions see it, and the
 * quote reply is translated back into Coinbase's names.
 */
import type { Context, Hono } from 'hono';
import { bodyOf, type Json, needText, Refusal } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { requireCaller } from '../../world/people/people.ts';
import { LIMITS } from '../../world/ramp/rampCatalogue.ts';
import { findRampOrder, openRampCheckout } from '../../world/ramp/rampOrders.ts';
import { quoteRampPurchase, totalOf } from '../../world/ramp/rampQuotes.ts';
import { confirmCode, isConfirmed, sendCode } from './confirmations.ts';
import { orderRecord, sessionRecord } from './records.ts';

/**
 * An inclusive limit in both places that check it: 500 passes, 500.01 does not.
 */
const GUEST_MAX = 500;
/**
 * The code and its confirmation are filed under this text, so sending, confirming and both checks
 * must use the same one.
 */
const PHONE = 'coinbase phone';
const FEE_TYPES = {
  provider: 'FEE_TYPE_EXCHANGE',
  network: 'FEE_TYPE_NETWORK',
  partner: 'FEE_TYPE_PARTNER',
} as const;

/** Coinbase's checkout for guests, which the app drives itself. */
export function coinbaseRoutes(sandbox: Sandbox, routes: Hono): void {
  const data = (c: Context, value: unknown) => c.json({ success: true, data: value });

  routes.post('/ramp/coinbase/eligibility', async (c) => {
    const person = requireCaller(sandbox, c);
    const { fiatCurrency: currency, fiatAmount } = await bodyOf(c);
    // A missing amount becomes NaN, for which both comparisons are false, so the client is told to
    // adjust it.
    const isInLimits = Number(fiatAmount) >= LIMITS.min && Number(fiatAmount) <= GUEST_MAX;
    return data(c, {
      requiredSteps: [
        ...(isConfirmed(sandbox, person.id, PHONE) ? [] : ['phone_verification']),
        ...(isInLimits ? [] : ['adjust_amount']),
      ],
      amountLimits: { currency, min: LIMITS.min, max: GUEST_MAX, userRemaining: null },
      limits: [{ remaining: GUEST_MAX, limit: GUEST_MAX, currency }],
    });
  });
  routes.post('/ramp/coinbase/quote', async (c) => {
    const person = requireCaller(sandbox, c);
    const quote = quoteRampPurchase(sandbox, person.id, termsOf(await bodyOf(c)));
    const { fiatAmount, fiatCurrency, fees, cryptoAmount, method, currency } = quote;
    // The part of the payment that is exchanged. If 1.45 is kept of 50, the subtotal is 48.55, and
    // for 48.55 tokens the exchange rate below is 1.000000, in fiat per token.
    const subtotal = fiatAmount - fees.kept;
    return data(c, {
      paymentCurrency: fiatCurrency,
      purchaseCurrency: currency.token.symbol,
      paymentTotal: totalOf(quote).toFixed(2),
      paymentSubtotal: subtotal.toFixed(2),
      purchaseAmount: cryptoAmount,
      fees: fees.listed.map(({ type, ...amount }) => ({ type: FEE_TYPES[type], ...amount })),
      exchangeRate: (subtotal / Number(cryptoAmount)).toFixed(6),
      paymentMethod: method.id.toUpperCase(),
      raw: { quoteId: quote.id },
    });
  });
  routes.post('/ramp/coinbase/phone/send-otp', async (c) => {
    const person = requireCaller(sandbox, c);
    const phone = needText(await bodyOf(c), 'phoneNumber');
    // Takes +1 and exactly ten digits, without spaces or brackets: +14155551234 passes, (415)
    // 555-1234 does not.
    if (!/^\+1\d{10}$/.test(phone)) throw new Refusal(400, 'INVALID_PHONE', 'Enter a US phone number.');
    sendCode(sandbox, person.id, PHONE, phone);
    return data(c, { sent: true });
  });
  routes.post('/ramp/coinbase/phone/verify-otp', async (c) => {
    const person = requireCaller(sandbox, c);
    // Throws on a wrong code, so the reply below is reached after a match only.
    confirmCode(sandbox, person.id, PHONE, (await bodyOf(c)).code);
    return data(c, { verified: true });
  });
  routes.post('/ramp/coinbase/order', async (c) => {
    const person = requireCaller(sandbox, c);
    const body = await bodyOf(c);
    // Phone, terms and amount are checked in this order, ahead of openRampCheckout, so a request
    // refused here leaves no open checkout behind that would block the next one.
    if (!isConfirmed(sandbox, person.id, PHONE)) {
      throw new Refusal(403, 'PHONE_VERIFICATION_REQUIRED', 'Confirm your phone number first.');
    }
    if (body.acceptedTerms !== true) {
      throw new Refusal(400, 'TERMS_NOT_ACCEPTED', "Coinbase's terms have not been accepted.");
    }
    if (Number(body.paymentAmount) > GUEST_MAX) {
      throw new Refusal(422, 'AMOUNT_TOO_LARGE', `Coinbase takes up to ${GUEST_MAX} from guests.`);
    }
    // The address and the intent are not part of a price, so they are added here and not in
    // termsOf, which the quote route shares.
    const { order, isReplay } = openRampCheckout(sandbox, person.id, {
      ...termsOf(body),
      walletAddress: body.destinationAddress,
      fundingIntentId: body.fundingIntentId,
    });
    return c.json(sessionRecord(sandbox, c, order, isReplay));
  });
  routes.get('/ramp/coinbase/order/:id', (c) => {
    // There is no filter on the status, so an order whose checkout is still open is found too.
    const order = findRampOrder(sandbox, requireCaller(sandbox, c).id, ({ id }) => id === c.req.param('id'));
    return data(c, orderRecord(sandbox, order));
  });
}

/** Coinbase has names of its own for the terms of a purchase. */
const termsOf = (body: Json) => ({
  provider: 'coinbase',
  cryptoCurrency: body.purchaseCurrency,
  network: body.destinationNetwork,
  fiatCurrency: body.paymentCurrency,
  fiatAmount: body.paymentAmount,
  paymentMethod: body.paymentMethod,
});
