import type { Context } from 'hono';
import { backend, bodyOf, createRepeats, digest, type Json, needText, Refusal } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { requireCaller } from '../../world/people/people.ts';
import {
  buyable,
  COUNTRIES,
  chainsOf,
  currencyOf,
  FIAT_RATES,
  isProvider,
  LIMITS,
  methodsOf,
  PROVIDERS,
} from './rampCatalogue.ts';
import {
  cancel,
  deliverPaidOrders,
  findOrder,
  type Order,
  openOrder,
  orderById,
  orderRecord,
  ordersOf,
  pay,
  quoteFor,
  quoteRecord,
} from './rampOrders.ts';

const sessions = defineState(() => ({
  /** One-time codes that were sent, by person and purpose. */
  codes: new Map<string, string>(),
  verified: new Set<string>(),
  checkouts: createRepeats<Order>(),
}));

export function ramp(sandbox: Sandbox): void {
  sandbox.onTick(1000, () => deliverPaidOrders(sandbox));
  const sendCode = (personId: string, purpose: string, to: string) => {
    const code = String(
      sandbox.chance(`code/${personId}/${purpose}/${sandbox.now()}`).between(100_000, 999_999),
    );
    sessions(sandbox).codes.set(`${personId}/${purpose}`, code);
    sandbox.tell(`Code for ${to} (${purpose}): ${code}`);
  };
  const checkCode = (personId: string, purpose: string, code: unknown) => {
    const name = `${personId}/${purpose}`;
    if (sessions(sandbox).codes.get(name) !== code)
      throw new Refusal(400, 'INVALID_CODE', 'This code is not right.');
    sessions(sandbox).codes.delete(name);
    sessions(sandbox).verified.add(name);
  };
  const isVerified = (personId: string, purpose: string) =>
    sessions(sandbox).verified.has(`${personId}/${purpose}`);
  const providersAsked = (c: Context) => {
    const provider = c.req.query('provider');
    if (provider && !isProvider(provider))
      throw new Refusal(400, 'UNKNOWN_PROVIDER', 'This provider is not known.');
    return PROVIDERS.filter((one) => !provider || one === provider);
  };

  /** The checkout of an intent that is still open is handed out again rather than doubled. */
  const checkout = (c: Context, ownerId: string, request: Json): Response => {
    const intentId = request.fundingIntentId;
    const open = ordersOf(sandbox, ownerId).find(
      (order) => intentId && order.fundingIntentId === intentId && !order.cancelledAt && !order.paidAt,
    );
    const key = c.req.header('x-idempotency-key');
    const { made, isReplay } = open
      ? { made: open, isReplay: true }
      : sessions(sandbox).checkouts.once(ownerId, key, request, () => openOrder(sandbox, ownerId, request));
    return c.json({ ...session(c, made), ...(intentId !== undefined && { idempotentReplay: isReplay }) });
  };
  const session = (c: Context, order: Order): Json => ({
    success: true,
    data: {
      provider: order.provider,
      widgetUrl: `${new URL(c.req.url).origin}/checkout/${order.id}`,
      redirectUrl: `${new URL(c.req.url).origin}/ramp/return`,
      orderId: order.id,
      partnerOrderId: order.partnerOrderId,
      paymentMethod: order.quote.paymentMethod,
    },
    ...(order.fundingIntentId && {
      fundingAttempt: {
        attemptId: order.attemptId,
        fundingIntentId: order.fundingIntentId,
        provider: order.provider,
      },
    }),
  });

  checkoutPage(sandbox);
  backend(sandbox, (routes) => {
    const data = (c: Context, value: unknown) => c.json({ success: true, data: value });

    routes.get('/ramp/config', (c) =>
      data(c, {
        provider: 'moonpay',
        providers: PROVIDERS.map((provider) => ({
          provider,
          enabled: true,
          supportedChains: chainsOf(provider),
          branding: { logoUrl: null, version: 1 },
        })),
      }),
    );
    routes.get('/ramp/countries', (c) => data(c, { countries: COUNTRIES }));
    routes.get('/ramp/fiat-currencies', (c) =>
      data(c, {
        currencies: Object.keys(FIAT_RATES).map((symbol) => ({
          symbol,
          supportedCountries: COUNTRIES.filter(({ currency }) => currency === symbol).map(({ code }) => code),
        })),
      }),
    );
    routes.get('/ramp/region', (c) => {
      const { countryCode = 'US', stateCode } = c.req.query();
      const isAsked = c.req.query('countryCode') !== undefined;
      const requiresState = countryCode === 'US' && !stateCode;
      return data(c, {
        countryCode,
        stateCode: stateCode ?? null,
        source: isAsked ? 'query' : 'ip',
        requiresState,
      });
    });
    routes.get('/ramp/crypto-currencies', (c) => {
      const chains = c.req.query('chains')?.split(',');
      const currencies = providersAsked(c).flatMap((provider) =>
        buyable(provider)
          .filter((token) => !chains || chains.includes(token.chainID))
          .map((token) => currencyOf(provider, token)),
      );
      return data(c, { currencies });
    });
    routes.get('/ramp/payment-methods', (c) =>
      data(c, { paymentMethods: providersAsked(c).flatMap(methodsOf) }),
    );
    routes.get('/ramp/quote', (c) => data(c, quoteRecord(quoteFor(sandbox, c.req.query()))));

    routes.post('/ramp/auth/onboard', (c) => {
      const person = requireCaller(sandbox, c);
      const isKnown = isVerified(person.id, `ramp ${c.req.query('provider')}`);
      return data(c, isKnown ? { userAccessToken: digest('ramp user', person.id) } : {});
    });
    routes.post('/ramp/auth/send-otp', (c) => {
      const person = requireCaller(sandbox, c);
      sendCode(person.id, `ramp ${c.req.query('provider')}`, person.email);
      return data(c, { stateToken: digest('ramp state', person.id) });
    });
    routes.post('/ramp/auth/verify-otp', async (c) => {
      const person = requireCaller(sandbox, c);
      const { provider, otp, stateToken } = await bodyOf(c);
      if (stateToken !== digest('ramp state', person.id))
        throw new Refusal(400, 'INVALID_CODE', 'This code is not right.');
      checkCode(person.id, `ramp ${provider}`, otp);
      return data(c, { accessToken: digest('ramp user', person.id) });
    });
    routes.get('/ramp/kyc/requirement', (c) => {
      requireCaller(sandbox, c);
      return data(c, { required: false, level: 'simple' });
    });

    routes.post('/ramp/orders/widget-url', async (c) =>
      checkout(c, requireCaller(sandbox, c).id, await bodyOf(c)),
    );
    routes.post('/ramp/orders/payment-confirmation', async (c) => {
      const person = requireCaller(sandbox, c);
      const orderId = needText(await bodyOf(c), 'orderId');
      const order = findOrder(sandbox, person.id, ({ id }) => id === orderId);
      pay(sandbox, order);
      return data(c, orderRecord(sandbox, order));
    });
    routes.get('/ramp/orders/active', (c) => {
      const orders = ordersOf(sandbox, requireCaller(sandbox, c).id).map((order) =>
        orderRecord(sandbox, order),
      );
      return data(c, {
        orders: orders.filter(({ status }) => status === 'pending' || status === 'processing'),
      });
    });
    routes.get('/ramp/orders/by-partner/:id', (c) => {
      const partnerOrderId = c.req.param('id');
      const order = findOrder(
        sandbox,
        requireCaller(sandbox, c).id,
        (one) => one.partnerOrderId === partnerOrderId,
      );
      return data(c, orderRecord(sandbox, order));
    });
    routes.post('/ramp/orders', async (c) => {
      const person = requireCaller(sandbox, c);
      return data(c, orderRecord(sandbox, openOrder(sandbox, person.id, await bodyOf(c))));
    });
    routes.get('/ramp/orders/:id', (c) => {
      const order = findOrder(sandbox, requireCaller(sandbox, c).id, ({ id }) => id === c.req.param('id'));
      return data(c, orderRecord(sandbox, order));
    });
    routes.delete('/ramp/orders/:id', (c) => {
      const order = findOrder(sandbox, requireCaller(sandbox, c).id, ({ id }) => id === c.req.param('id'));
      cancel(sandbox, order);
      return data(c, orderRecord(sandbox, order));
    });

    const attempt = (c: Context, attemptId?: unknown): Order =>
      findOrder(
        sandbox,
        requireCaller(sandbox, c).id,
        (order) =>
          order.fundingIntentId === c.req.param('intent') &&
          (attemptId === undefined || order.attemptId === attemptId),
      );
    routes.get('/ramp/funding-intents/:intent/checkout', (c) => {
      const person = requireCaller(sandbox, c);
      const fundingIntentId = c.req.param('intent');
      return checkout(c, person.id, { fundingIntentId });
    });
    routes.delete('/ramp/funding-intents/:intent/checkout', async (c) => {
      const order = attempt(c, needText(await bodyOf(c), 'attemptId'));
      cancel(sandbox, order);
      return data(c, { abandoned: true, attemptId: order.attemptId });
    });

    routes.post('/ramp/moonpay/session', async (c) => {
      const person = requireCaller(sandbox, c);
      const body = await bodyOf(c);
      const { origin } = new URL(c.req.url);
      const order = body.fundingIntentId
        ? openOrder(sandbox, person.id, { ...body, provider: 'moonpay' })
        : undefined;
      return data(c, {
        sessionToken: digest('moonpay session', person.id, sandbox.now()),
        apiBaseUrl: `${origin}/moonpay`,
        frameBaseUrl: `${origin}/moonpay`,
        ...(order && {
          partnerOrderId: order.partnerOrderId,
          fundingAttempt: { attemptId: order.attemptId },
        }),
      });
    });
    routes.get('/ramp/moonpay/guest', (c) => {
      const person = requireCaller(sandbox, c);
      return data(c, {
        enabled: true,
        emailVerified: isVerified(person.id, 'moonpay email'),
        phoneVerified: isVerified(person.id, 'moonpay sms'),
        termsText: 'I agree to the terms of the payment provider.',
        termsUrl: 'http://localhost:8787/terms',
        privacyUrl: 'http://localhost:8787/privacy',
        termsVersion: '1',
      });
    });
    routes.post('/ramp/moonpay/guest/send-otp', async (c) => {
      const person = requireCaller(sandbox, c);
      const body = await bodyOf(c);
      sendCode(person.id, `moonpay ${needText(body, 'channel')}`, needText(body, 'value'));
      return data(c, { sent: true });
    });
    routes.post('/ramp/moonpay/guest/verify-otp', async (c) => {
      const person = requireCaller(sandbox, c);
      const { channel, code } = await bodyOf(c);
      checkCode(person.id, `moonpay ${channel}`, code);
      return data(c, { verified: true });
    });
    routes.post('/ramp/moonpay/funding/:intent/execute', async (c) => {
      const order = attempt(c, needText(await bodyOf(c), 'attemptId'));
      pay(sandbox, order);
      return data(c, { partnerOrderId: order.partnerOrderId });
    });
    routes.get('/ramp/moonpay/funding/:intent/order', (c) => data(c, orderRecord(sandbox, attempt(c))));

    routes.post('/ramp/coinbase/eligibility', async (c) => {
      const person = requireCaller(sandbox, c);
      const { fiatCurrency = 'USD' } = await bodyOf(c);
      return data(c, {
        requiredSteps: isVerified(person.id, 'coinbase phone') ? [] : ['phone_verification'],
        amountLimits: { currency: fiatCurrency, min: LIMITS.min, max: 500, userRemaining: 500 },
        limits: [{ remaining: 500, limit: 500, currency: fiatCurrency }],
      });
    });
    routes.post('/ramp/coinbase/quote', async (c) => {
      requireCaller(sandbox, c);
      const quote = quoteFor(sandbox, { ...(await bodyOf(c)), provider: 'coinbase' });
      return data(c, {
        paymentCurrency: quote.fiatCurrency,
        purchaseCurrency: quote.token.symbol,
        paymentTotal: quote.fiatAmount.toFixed(2),
        paymentSubtotal: (quote.fiatAmount - quote.fee).toFixed(2),
        purchaseAmount: quote.cryptoAmount,
        fees: [{ type: 'FEE_TYPE_EXCHANGE', amount: quote.fee.toFixed(2), currency: quote.fiatCurrency }],
        exchangeRate: '1',
        paymentMethod: quote.paymentMethod,
        raw: { quoteId: quote.id },
      });
    });
    routes.post('/ramp/coinbase/phone/send-otp', async (c) => {
      const person = requireCaller(sandbox, c);
      const phone = needText(await bodyOf(c), 'phoneNumber');
      if (!/^\+1\d{10}$/.test(phone)) throw new Refusal(400, 'INVALID_PHONE', 'Enter a US phone number.');
      sendCode(person.id, 'coinbase phone', phone);
      return data(c, { sent: true });
    });
    routes.post('/ramp/coinbase/phone/verify-otp', async (c) => {
      const person = requireCaller(sandbox, c);
      checkCode(person.id, 'coinbase phone', (await bodyOf(c)).code);
      return data(c, { verified: true });
    });
    routes.post('/ramp/coinbase/order', async (c) => {
      const person = requireCaller(sandbox, c);
      if (!isVerified(person.id, 'coinbase phone')) {
        throw new Refusal(403, 'PHONE_VERIFICATION_REQUIRED', 'Confirm your phone number first.');
      }
      return checkout(c, person.id, { ...(await bodyOf(c)), provider: 'coinbase' });
    });
    routes.get('/ramp/coinbase/order/:id', (c) => {
      const order = findOrder(sandbox, requireCaller(sandbox, c).id, ({ id }) => id === c.req.param('id'));
      return data(c, orderRecord(sandbox, order));
    });
  });
}

/** The provider's own page, where people pay or leave. */
function checkoutPage(sandbox: Sandbox): void {
  sandbox.app.get('/checkout/:id', (c) => {
    const order = orderById(sandbox, c.req.param('id'));
    if (!order) return c.text('There is no such checkout.', 404);
    const { quote } = order;
    return c.html(`<!doctype html><meta name="viewport" content="width=device-width"><title>Checkout</title>
<style>body{font:17px/1.5 system-ui;margin:2rem auto;max-width:24rem;padding:0 1rem;color-scheme:light dark}button{font:inherit;width:100%;padding:.9rem;margin-top:.6rem}</style>
<h1>Pay ${quote.fiatAmount} ${quote.fiatCurrency}</h1><p>You get ${quote.cryptoAmount} ${quote.token.symbol}. No real money moves here.</p>
<form method="post"><button name="answer" value="pay">Pay</button><button name="answer" value="cancel">Cancel</button></form>`);
  });
  sandbox.app.post('/checkout/:id', async (c) => {
    const order = orderById(sandbox, c.req.param('id'));
    if (!order) return c.text('There is no such checkout.', 404);
    const isPaid = (await c.req.parseBody()).answer === 'pay';
    if (isPaid) pay(sandbox, order);
    else cancel(sandbox, order);
    const status = isPaid ? 'success' : 'cancelled';
    return c.redirect(
      `/ramp/return?status=${status}&orderId=${order.id}&partnerOrderId=${order.partnerOrderId}`,
    );
  });
  sandbox.app.get('/ramp/return', (c) =>
    c.html(
      '<!doctype html><title>Done</title><p style="font:17px system-ui;margin:2rem">You can go back to Nuvra.</p>',
    ),
  );
}
