/*
 * Lets a signed-in person open a hosted checkout and follow the order that comes of it. Confirming
 * a one-time code yields a user token, which Transak's checkout demands; widget-url then answers
 * with a preview, a sale or a purchase; the order routes show, pay or cancel a purchase after it
 * was placed. Orders are searched for under the caller's id, and most lookups judge them by
 * asHeard, which can lag behind the payment itself.
 */
import type { Context, Hono } from 'hono';
import { bodyOf, digest, type Json, needText, Refusal } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { requireCaller } from '../../world/people/people.ts';
import {
  asHeard,
  cancelRampOrder,
  findRampOrder,
  letRampOrderGo,
  openRampCheckout,
  payRampOrder,
  placeRampOrder,
  type RampOrder,
  rampOrdersOf,
} from '../../world/ramp/rampOrders.ts';
import { openRampSale } from '../../world/ramp/rampSales.ts';
import { confirmCode, isConfirmed, sendCode } from './confirmations.ts';
import { orderRecord, previewRecord, saleSessionRecord, sessionRecord } from './records.ts';

/**
 * Worked out from the person's id, so it can be computed again for the comparison in widget-url
 * and need not be stored.
 */
const userToken = (personId: string) => digest('ramp user', personId);
/**
 * The provider is part of the digest, so a state token from send-otp for one provider does not fit
 * verify-otp for another.
 */
const otpState = (personId: string, provider: unknown) => digest('ramp state', personId, provider);

/** Hosted checkouts and the orders that came of them, of every provider. */
export function checkoutRoutes(sandbox: Sandbox, routes: Hono): void {
  const data = (c: Context, value: unknown) => c.json({ success: true, data: value });
  /** An order that was placed. A page that is merely open is none. */
  const orderOf = (c: Context, matches: (order: RampOrder) => boolean) =>
    findRampOrder(
      sandbox,
      requireCaller(sandbox, c).id,
      (order) => asHeard(sandbox, order).status !== 'open' && matches(order),
    );
  const orderById = (c: Context) => orderOf(c, ({ id }) => id === c.req.param('id'));

  routes.post('/ramp/auth/onboard', (c) => {
    const person = requireCaller(sandbox, c);
    const isKnown = isConfirmed(sandbox, person.id, `ramp ${c.req.query('provider')}`);
    // A person without a confirmed code gets a success with an empty object; the absent token
    // tells the client that a code is needed.
    return data(c, isKnown ? { userAccessToken: userToken(person.id) } : {});
  });
  routes.post('/ramp/auth/send-otp', (c) => {
    const person = requireCaller(sandbox, c);
    const provider = c.req.query('provider');
    sendCode(sandbox, person.id, `ramp ${provider}`, person.email);
    return data(c, { stateToken: otpState(person.id, provider) });
  });
  routes.post('/ramp/auth/verify-otp', async (c) => {
    const person = requireCaller(sandbox, c);
    const { provider, otp, stateToken } = await bodyOf(c);
    // Checked before the code, so a wrong state token leaves the pending code usable.
    if (stateToken !== otpState(person.id, provider)) {
      throw new Refusal(400, 'INVALID_CODE', 'This code is not right.');
    }
    // The purpose must be spelled as in send-otp, since codes are filed under it. A wrong code
    // throws, so no token is handed out below.
    confirmCode(sandbox, person.id, `ramp ${provider}`, otp);
    return data(c, { accessToken: userToken(person.id) });
  });
  routes.get('/ramp/kyc/requirement', (c) => {
    requireCaller(sandbox, c);
    return data(c, { required: false, level: 'simple' });
  });

  routes.post('/ramp/orders/widget-url', async (c) => {
    const person = requireCaller(sandbox, c);
    const { acceptedTerms, userAccessToken, widgetParams, ...request } = await bodyOf(c);
    if (acceptedTerms !== true) {
      throw new Refusal(400, 'TERMS_NOT_ACCEPTED', "The provider's terms have not been accepted.");
    }
    if (request.provider === 'transak' && userAccessToken !== userToken(person.id)) {
      throw new Refusal(403, 'USER_TOKEN_REQUIRED', 'Transak does not know this person.');
    }
    // The outer fields are spread last and win: provider "coinbase" beside widgetParams beats
    // "moonpay" inside it.
    const asked = { ...(widgetParams as Json), ...request };
    // This branch and the sale branch return before openRampCheckout, so neither opens a purchase.
    if (asked.provider === 'mercuryo' && asked.sandboxPreview === true) {
      return c.json(previewRecord(sandbox, c, person.id));
    }
    if (asked.isBuyOrSell === 'SELL') {
      return c.json(saleSessionRecord(c, openRampSale(sandbox, person.id, asked)));
    }
    // Asking again with the same terms returns the open order with isReplay set. Other terms while
    // it is open are refused: 50 and then 60 gives a 409.
    const { order, isReplay } = openRampCheckout(sandbox, person.id, asked);
    return c.json(sessionRecord(sandbox, c, order, isReplay));
  });
  routes.get('/ramp/funding-intents/:intent/checkout', (c) => {
    const intentId = c.req.param('intent');
    // Finds the checkout to resume: not let go, and open or pending as far as the backend has
    // heard. One that is processing or finished does not match.
    const order = findRampOrder(
      sandbox,
      requireCaller(sandbox, c).id,
      (one) =>
        one.fundingIntentId === intentId &&
        !one.isLetGo &&
        ['open', 'pending'].includes(asHeard(sandbox, one).status),
    );
    // The last argument marks a replay, as this order existed before the request.
    return c.json(sessionRecord(sandbox, c, order, true));
  });
  routes.delete('/ramp/funding-intents/:intent/checkout', async (c) => {
    const person = requireCaller(sandbox, c);
    const attemptId = needText(await bodyOf(c), 'attemptId');
    // Both intent and attempt must match, so a late request about an ended attempt cannot let go
    // of a newer one for the same intent.
    const order = findRampOrder(
      sandbox,
      person.id,
      (one) => one.fundingIntentId === c.req.param('intent') && one.attemptId === attemptId,
    );
    letRampOrderGo(sandbox, order);
    return data(c, { abandoned: true, attemptId });
  });

  routes.post('/ramp/orders', async (c) => {
    const { order } = openRampCheckout(sandbox, requireCaller(sandbox, c).id, await bodyOf(c));
    // Here the order is placed at once, whereas widget-url leaves it open for the provider's page.
    placeRampOrder(order);
    return data(c, orderRecord(sandbox, order));
  });
  routes.post('/ramp/orders/payment-confirmation', async (c) => {
    const orderId = needText(await bodyOf(c), 'orderId');
    // orderOf passes over open checkouts, so a payment can be confirmed only for an order that was
    // placed.
    const order = orderOf(c, ({ id }) => id === orderId);
    payRampOrder(sandbox, order);
    return data(c, orderRecord(sandbox, order));
  });
  routes.get('/ramp/orders/active', (c) => {
    // Open checkouts are left out as well as finished orders; with nothing running the list is
    // empty.
    const running = rampOrdersOf(sandbox, requireCaller(sandbox, c).id).filter((order) =>
      ['pending', 'processing'].includes(asHeard(sandbox, order).status),
    );
    return data(c, { orders: running.map((order) => orderRecord(sandbox, order)) });
  });
  routes.get('/ramp/orders/by-partner/:id', (c) =>
    data(
      c,
      orderRecord(
        sandbox,
        orderOf(c, ({ partnerOrderId }) => partnerOrderId === c.req.param('id')),
      ),
    ),
  );
  routes.get('/ramp/orders/:id', (c) => data(c, orderRecord(sandbox, orderById(c))));
  routes.delete('/ramp/orders/:id', (c) => {
    const order = orderById(c);
    cancelRampOrder(order);
    return data(c, orderRecord(sandbox, order));
  });
}
