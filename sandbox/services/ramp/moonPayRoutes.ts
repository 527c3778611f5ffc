/*
 * Backs a checkout that runs inside the app. A guest first confirms an e-mail address and a phone
 * number; session then issues a token and, if a funding intent is named, opens an order that still
 * needs authorization. execute authorizes that attempt, and the order route reports it once it is
 * no longer open. Intent and attemptId together name the payment across these requests, while
 * confirmations and orders are kept in the sandbox.
 */
import type { Context, Hono } from 'hono';
import { bodyOf, needText, Refusal } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { requireCaller } from '../../world/people/people.ts';
import { openMoonPaySession } from '../../world/ramp/moonPaySessions.ts';
import { providerOrigin } from '../../world/ramp/providerOrigin.ts';
import {
  asHeard,
  authorizeRampOrder,
  findRampOrder,
  openRampCheckout,
  type RampOrder,
} from '../../world/ramp/rampOrders.ts';
import { confirmCode, isConfirmed, sendCode } from './confirmations.ts';
import { orderRecord } from './records.ts';

/**
 * The guest route hands this out and session demands it back unchanged, so a new value here
 * refuses guests who accepted the former terms.
 */
const TERMS_VERSION = '2026-01';

/** MoonPay's checkout inside the app: sessions, guests, and payments into a funding intent. */
export function moonPayRoutes(sandbox: Sandbox, routes: Hono): void {
  const data = (c: Context, value: unknown) => c.json({ success: true, data: value });
  // These purposes must match what the OTP routes build from the channel, "moonpay " followed by
  // "email" or "sms"; otherwise a confirmed guest would never become ready.
  const isGuestReady = (personId: string) =>
    ['moonpay email', 'moonpay sms'].every((purpose) => isConfirmed(sandbox, personId, purpose));

  routes.post('/ramp/moonpay/session', async (c) => {
    const person = requireCaller(sandbox, c);
    const { guestCheckout, termsAcceptedAt, termsVersion, attemptId, ...request } = await bodyOf(c);
    const isGuest = guestCheckout === true;
    // A guest needs both contacts confirmed, a time of acceptance and the current version of the
    // terms. Others skip this check.
    if (isGuest && !(isGuestReady(person.id) && termsAcceptedAt && termsVersion === TERMS_VERSION)) {
      throw new Refusal(403, 'GUEST_NOT_READY', 'Confirm your contact details and the terms first.');
    }
    let order: RampOrder | undefined;
    // Without an intent no order is opened, and the reply lacks partnerOrderId and fundingAttempt.
    if (request.fundingIntentId) {
      // The fixed fields follow the spread, so the request cannot override them.
      const terms = { ...request, provider: 'moonpay', needsAuthorization: true };
      ({ order } = openRampCheckout(sandbox, person.id, terms));
      // A client that resumes names its attempt. The comparison has to follow openRampCheckout,
      // because the order it returns holds the current attemptId; a client that sends none takes
      // whichever attempt it gets.
      if (attemptId !== undefined && attemptId !== order.attemptId) {
        throw new Refusal(409, 'ATTEMPT_ENDED', 'This payment has ended. Start again.');
      }
    }
    const origin = providerOrigin(c, 'moonpay');
    return data(c, {
      sessionToken: openMoonPaySession(sandbox, { ownerId: person.id, isGuest, ...(order && { order }) }),
      // A phone finds only this host by itself; web views know the others too.
      apiBaseUrl: `${new URL(c.req.url).origin}/moonpay`,
      frameBaseUrl: `${origin}/moonpay`,
      ...(order && {
        partnerOrderId: order.partnerOrderId,
        fundingAttempt: { attemptId: order.attemptId },
      }),
    });
  });

  routes.get('/ramp/moonpay/guest', (c) => {
    const person = requireCaller(sandbox, c);
    const origin = providerOrigin(c, 'moonpay');
    return data(c, {
      enabled: true,
      emailVerified: isConfirmed(sandbox, person.id, 'moonpay email'),
      phoneVerified: isConfirmed(sandbox, person.id, 'moonpay sms'),
      termsText: 'By continuing you agree to the terms of MoonPay, who takes the payment.',
      termsUrl: `${origin}/moonpay/terms`,
      privacyUrl: `${origin}/moonpay/privacy`,
      termsVersion: TERMS_VERSION,
    });
  });
  routes.post('/ramp/moonpay/guest/send-otp', async (c) => {
    const person = requireCaller(sandbox, c);
    const body = await bodyOf(c);
    const channel = needText(body, 'channel');
    const contact = needText(body, 'value').trim();
    // It comes as it was typed: "(415) 555-1234" is a phone number, too.
    const isContact =
      channel === 'sms'
        ? /^1?\d{10}$/.test(contact.replace(/[\s().+-]/g, ''))
        : /^\S+@\S+\.\S+$/.test(contact);
    // For a phone number, spaces, brackets, dots, plus signs and hyphens are dropped before
    // counting: "(415) 555-1234" leaves ten digits and passes, "+14155551234" leaves eleven with a
    // leading 1 and passes, "415 555 123" leaves nine and is refused.
    if (!isContact) {
      throw new Refusal(
        400,
        'INVALID_CONTACT',
        channel === 'sms' ? 'Enter a US phone number.' : 'Enter an e-mail address.',
      );
    }
    // The code goes to the contact as typed, apart from outer spaces; the stripped digits serve
    // the check alone.
    sendCode(sandbox, person.id, `moonpay ${channel}`, contact);
    return data(c, { sent: true });
  });
  routes.post('/ramp/moonpay/guest/verify-otp', async (c) => {
    const person = requireCaller(sandbox, c);
    const { channel, code } = await bodyOf(c);
    confirmCode(sandbox, person.id, `moonpay ${channel}`, code);
    return data(c, { verified: true });
  });

  // Ties a lookup to the caller and to the intent in the path, whatever further condition the
  // route adds.
  const attemptOf = (c: Context, matches: (order: RampOrder) => boolean) =>
    findRampOrder(
      sandbox,
      requireCaller(sandbox, c).id,
      (order) => order.fundingIntentId === c.req.param('intent') && matches(order),
    );
  routes.post('/ramp/moonpay/funding/:intent/execute', async (c) => {
    const attemptId = needText(await bodyOf(c), 'attemptId');
    const order = attemptOf(c, (one) => one.attemptId === attemptId);
    // Gives the authorization that the session route asked for with needsAuthorization when it
    // opened the order.
    authorizeRampOrder(order);
    return data(c, { partnerOrderId: order.partnerOrderId });
  });
  routes.get('/ramp/moonpay/funding/:intent/order', (c) => {
    const orderId = c.req.query('orderId');
    // An order that is open as far as the backend has heard is not found, so a client may have to
    // ask again after paying. Without orderId, another order of the same intent that has left the
    // open state fits as well.
    const order = attemptOf(
      c,
      (one) => asHeard(sandbox, one).status !== 'open' && (!orderId || one.id === orderId),
    );
    return data(c, orderRecord(sandbox, order));
  });
}
