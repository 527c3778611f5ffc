/*
 * Registers the routes under `/moonpay`: the JSON API that the app and its frames call, and the
 * frames' pages. API routes go through `answer`, which finds the caller by token, reads the body
 * and turns refusals into MoonPay's form of error. Quotes and orders come from `kitQuotes.ts`,
 * accounts, cards and proofs from `kitSessions.ts`. Connecting yields a new token, and paying
 * takes the signature of an earlier quote.
 */
import type { Context } from 'hono';
import { bodyOf, type Json, needText, Refusal } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { providerOrigin } from '../../../world/ramp/providerOrigin.ts';
import { declineRampOrder, payRampOrder, placeRampOrder } from '../../../world/ramp/rampOrders.ts';
import { framedPage } from '../framedPage.ts';
import { addCardPage, challengePage, connectPage, paymentPage } from './kitPages.ts';
import { orderToPay, quoteForKit } from './kitQuotes.ts';
import {
  cardsOf,
  connectAccount,
  connectionOf,
  type KitCaller,
  needKitCaller,
  proveGuest,
  storeCard,
} from './kitSessions.ts';

/** The bank says no to this one, whatever else is steered. */
const DECLINED_CARD = '4000000000000002';

/** MoonPay's checkout inside the app: the API that the app asks, and the frames that it shows. */
export function moonPayKit(sandbox: Sandbox): void {
  const { app } = sandbox;
  // The frames' pages are given out on this host alone. The API, the terms and the privacy policy
  // don't ask for it.
  const isMoonPay = (c: Context) => new URL(c.req.url).hostname === 'moonpay.localhost';

  /** An answer of the API. Refusals have a code and a message, and nothing around them. */
  const answer = (
    method: 'GET' | 'POST',
    path: string,
    work: (caller: KitCaller, body: Json, c: Context) => unknown,
  ) =>
    app.on(method, `/moonpay${path}`, async (c) => {
      try {
        // The caller is checked before the body is read. `work` is awaited inside the `try`, so
        // that a refusal from an asynchronous one is caught here, too.
        return c.json((await work(needKitCaller(sandbox, c), await bodyOf(c), c)) as Json);
      } catch (error) {
        // Other errors go on unchanged, so that a mistake in the code doesn't look like a refusal.
        if (!(error instanceof Refusal)) throw error;
        // A status without an entry in `CODES`, such as 404, keeps its number but gets the code
        // `internal_error`.
        const code = CODES[error.status] ?? 'internal_error';
        return Response.json({ code, message: error.message }, { status: error.status });
      }
    });

  answer('GET', '/connection', (caller) => connectionOf(sandbox, caller));
  answer('GET', '/payment-methods', ({ ownerId, isConnected }) => {
    if (!isConnected) throw new Refusal(403, 'forbidden', 'Connect a MoonPay account first.');
    return {
      paymentMethods: cardsOf(sandbox, ownerId).map((card) => ({ ...card, type: 'card', status: 'active' })),
      paymentMethodConfigs: ['apple_pay', 'google_pay', 'card'].map((type) => ({
        type,
        availability: { active: true },
        capabilities: { requiresWidget: false },
      })),
    };
  });
  answer('POST', '/quotes', (caller, request, c) =>
    quoteForKit(sandbox, caller, providerOrigin(c, 'moonpay'), request),
  );

  // What the frames ask for themselves.
  answer('POST', '/connect', (caller) => {
    // The account must exist first: `connectionOf` gives credentials only to people who have one,
    // and would otherwise answer `connectionRequired`.
    connectAccount(sandbox, caller);
    return connectionOf(sandbox, caller);
  });
  answer('POST', '/cards', ({ ownerId }, body) => storeCard(sandbox, ownerId, needText(body, 'number')));
  answer('POST', '/prove', ({ ownerId }) => {
    proveGuest(sandbox, ownerId);
    return { status: 'upgraded' };
  });
  answer('POST', '/pay', (caller, body) => {
    const order = orderToPay(
      sandbox,
      caller,
      needText(body, 'quote'),
      needText(body, 'externalTransactionId'),
    );
    // This is an ordinary answer, not a refusal, because the frame's `ask` would report a refusal
    // to the app as an error instead of waiting for a new quote.
    if (order === 'expired') return { outcome: 'expired' };
    const card = cardsOf(sandbox, caller.ownerId).find(({ id }) => id === body.card);
    // A stored card keeps only its last four digits, so '0002' is compared with the end of the
    // declined number. An order that has already failed isn't declined a second time here.
    if (card && DECLINED_CARD.endsWith(card.last4) && order.status !== 'failed') {
      placeRampOrder(order);
      declineRampOrder(order);
    }
    // Only a real `true` counts as proven, so the text 'true' doesn't. The outcome goes to the
    // frame as it is, and anything it has no case for leads to the challenge.
    const outcome = payRampOrder(sandbox, order, { isProven: body.isProven === true });
    return { outcome, reason: order.failureReason, transaction: { id: order.id } };
  });

  // The keys are the paths under `/moonpay/`, which is why 'add-card' is spelled with a hyphen.
  const pages = { connect: connectPage, 'add-card': addCardPage, challenge: challengePage };
  for (const [path, page] of Object.entries(pages)) {
    app.get(`/moonpay/${path}`, (c) => (isMoonPay(c) ? framedPage(c, page) : c.notFound()));
  }
  app.get('/moonpay/pay/:method', (c) => {
    const page = paymentPage(c.req.param('method'));
    return isMoonPay(c) && page ? framedPage(c, page) : c.notFound();
  });
  app.get('/moonpay/terms', (c) => c.html('<!doctype html><title>Terms</title><h1>MoonPay’s terms</h1>'));
  app.get('/moonpay/privacy', (c) =>
    c.html('<!doctype html><title>Privacy</title><h1>MoonPay’s privacy policy</h1>'),
  );
}

const CODES: Record<number, string> = {
  400: 'bad_request',
  401: 'unauthorized',
  403: 'forbidden',
  422: 'unprocessable_entity',
};
