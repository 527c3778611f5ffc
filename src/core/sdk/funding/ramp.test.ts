/*
 * Exercises buying crypto with ordinary money through the ramp client, with sandbox accounts,
 * wallets and orders behind it. The earlier tests go through whole flows, where order matters: a
 * code is sent before it is read, a person is verified before checkout, and a payment is
 * authorized before it is made. The later ones feed prepared answers to the client, by spying on
 * its `get` and `post` or by adding a sandbox fault, to pin how damaged or refusing answers are
 * read.
 */
import { connectSdk } from '@sandbox/testing/connectedSdk';
import { addressesOf } from '@sandbox/world/money/holdings.ts';
import { payRampOrder, rampOrdersOf } from '@sandbox/world/ramp/rampOrders.ts';

/** The code that was sent last. */
const codeIn = (told: readonly string[]) => /: (\d{6})$/.exec(told.at(-1) ?? '')?.[1] ?? '';

const terms = {
  provider: 'moonpay',
  fiatCurrency: 'USD',
  fiatAmount: 50,
  cryptoCurrency: 'usdc_base',
  network: 'base',
  paymentMethod: 'credit_debit_card',
};
/**
 * Spells out `terms` as a query, key by key in the same order, so a change to one needs the same
 * change to the other.
 */
const TERMS_QUERY =
  'provider=moonpay&fiatCurrency=USD&fiatAmount=50&cryptoCurrency=usdc_base&network=base&paymentMethod=credit_debit_card';

/**
 * Adds to a connected sdk what a purchase needs: the person's EVM address as the wallet, and a way
 * to open funding intents. `createIntent` is a function rather than a ready intent because the
 * checkout test needs two separate ones.
 */
async function connectBuyer() {
  const connected = await connectSdk();
  const { sandbox, sdk, person } = connected;
  const walletAddress = addressesOf(sandbox, person.id).evm;
  const createIntent = () =>
    sdk.funding.createDepositIntent({
      destination: 'polymarket',
      assetKind: 'cash',
      purpose: 'fiat_checkout',
      assetSymbol: 'USDC',
      networkKey: 'base-usdc',
    });
  return { ...connected, ramp: sdk.ramp, walletAddress, createIntent };
}

test('catalogue, quotes and orders reach their routes', async () => {
  const { ramp, walletAddress, expectRequests } = await connectBuyer();
  // Two orders, because the list below confirms the payment of one and cancels the other. Neither
  // step then depends on the state that the other leaves behind.
  const order = await ramp.createOrder({ ...terms, walletAddress });
  const other = await ramp.createOrder({ ...terms, walletAddress, fiatAmount: 60 });
  const widget = {
    provider: 'moonpay',
    acceptedTerms: true,
    widgetParams: { ...terms, walletAddress, partnerOrderId: 'mine' },
  };
  const from = 'provider=moonpay&userAccessToken=token';
  // Each entry holds a call, the request line it must produce and, where there is one, the body.
  // Chains are joined by a comma, which the query encodes as %2C. Reading an order puts the user's
  // token in the query, while cancelling one sends it in the body of the DELETE.
  await expectRequests([
    [() => ramp.getConfig(), 'GET /ramp/config'],
    [() => ramp.getCountries('moonpay'), 'GET /ramp/countries?provider=moonpay'],
    [() => ramp.getFiatCurrencies('moonpay'), 'GET /ramp/fiat-currencies?provider=moonpay'],
    [() => ramp.getRegion(), 'GET /ramp/region'],
    [() => ramp.getCryptoCurrencies(), 'GET /ramp/crypto-currencies'],
    [
      () => ramp.getCryptoCurrencies({ chains: ['solana', 'base'], compact: true }),
      'GET /ramp/crypto-currencies?compact=true&chains=solana%2Cbase',
    ],
    [() => ramp.getPaymentMethods({ countryCode: 'US' }), 'GET /ramp/payment-methods?countryCode=US'],
    [() => ramp.getQuote(terms), `GET /ramp/quote?${TERMS_QUERY}`],
    [() => ramp.createOrder({ ...terms, walletAddress }), 'POST /ramp/orders', { ...terms, walletAddress }],
    [() => ramp.createWidgetUrl(widget), 'POST /ramp/orders/widget-url', widget],
    [() => ramp.getActiveOrders('token', 'moonpay'), `GET /ramp/orders/active?${from}`],
    [() => ramp.getOrderStatus(String(order.id), 'token', 'moonpay'), `GET /ramp/orders/${order.id}?${from}`],
    [
      () => ramp.getOrderByPartnerId(String(order.partnerOrderId), 'moonpay'),
      `GET /ramp/orders/by-partner/${order.partnerOrderId}?provider=moonpay`,
    ],
    [
      () => ramp.confirmPayment({ orderId: order.id }),
      'POST /ramp/orders/payment-confirmation',
      { orderId: order.id },
    ],
    [
      () => ramp.cancelOrder(String(other.id), 'changed my mind', 'token', 'moonpay'),
      `DELETE /ramp/orders/${other.id}`,
      { provider: 'moonpay', cancelReason: 'changed my mind', userAccessToken: 'token' },
    ],
    [
      () => ramp.getKycRequirement('q', 'token', 'moonpay'),
      'GET /ramp/kyc/requirement?provider=moonpay&quoteId=q&userAccessToken=token',
    ],
  ]);
});

test('a provider learns who the person is by a code', async () => {
  const { ramp, sandbox, walletAddress, expectRequests } = await connectBuyer();
  const query = '?provider=transak';
  // Onboarding alone gives no token, since this person has not yet proved who they are by a code.
  expect(await ramp.onboard('transak')).toEqual({ userAccessToken: undefined });
  const stateToken = (await ramp.sendOtp('transak')).stateToken ?? '';
  // The code is taken from the last message the sandbox told the person, so it must be read after
  // `sendOtp` and before anything else sends a message. The state token from that same sending
  // goes back along with it.
  const code = { provider: 'transak', otp: codeIn(sandbox.told), stateToken };
  // A wrong code does not use up the right one: the same state token still verifies further down.
  await expect(ramp.verifyOtp({ ...code, otp: '1' })).rejects.toThrow('This code is not right.');
  const checkout = {
    provider: 'transak',
    acceptedTerms: true,
    widgetParams: { ...terms, cryptoCurrency: 'USDC', walletAddress },
  };
  // This has to come before `verifyOtp`. The same checkout succeeds afterwards, once it carries
  // the access token.
  await expect(ramp.createWidgetUrl(checkout)).rejects.toThrow('Transak does not know this person.');
  const { accessToken } = await ramp.verifyOtp(code);
  expect((await ramp.createWidgetUrl({ ...checkout, userAccessToken: accessToken })).provider).toBe(
    'transak',
  );
  await expectRequests([
    [() => ramp.onboard('transak'), `POST /ramp/auth/onboard${query}`],
    [() => ramp.sendOtp('transak'), `POST /ramp/auth/send-otp${query}`],
  ]);
});

test("MoonPay's checkout inside the app keeps one attempt, and is authorized before it is paid", async () => {
  const { ramp, sandbox, person, createIntent, expectRequests } = await connectBuyer();
  const intent = await createIntent();
  const checkoutPath = `/ramp/funding-intents/${intent.id}/checkout`;
  // The purchase is sent to the deposit address of the intent, not to the buyer's own wallet, so
  // that the crypto lands in the intent.
  const request = {
    ...terms,
    paymentMethod: 'card',
    fundingIntentId: intent.id,
    walletAddress: intent.depositAddress,
  };
  const session = await ramp.createMoonPaySession(request);
  const attemptId = String(session.fundingAttempt?.attemptId);
  // Naming the open attempt resumes it: the partner order id and the attempt are those of the
  // first session.
  const again = await ramp.createMoonPaySession({ ...request, attemptId });
  expect(again).toMatchObject({
    partnerOrderId: session.partnerOrderId,
    fundingAttempt: session.fundingAttempt,
  });
  // Without an attempt id and with 60 instead of 50, this is a different purchase for the same
  // intent. It is refused while the first attempt is open.
  await expect(ramp.createMoonPaySession({ ...request, fiatAmount: 60 })).rejects.toMatchObject({
    code: 'CHECKOUT_OPEN',
  });
  await expectRequests([
    [() => ramp.getFundingIntentCheckout(intent.id), `GET ${checkoutPath}`],
    [
      () => ramp.authorizeMoonPayFundingPayment(intent.id, attemptId),
      `POST /ramp/moonpay/funding/${intent.id}/execute`,
      { attemptId },
    ],
  ]);
  // Authorizing does not yet give an order that can be read. The 404 lasts until the order is paid
  // below, so this check must stay ahead of `payRampOrder`.
  await expect(ramp.getMoonPayFundingOrder(intent.id)).rejects.toMatchObject({ status: 404 });
  const [order] = rampOrdersOf(sandbox, person.id);
  if (order) payRampOrder(sandbox, order);
  await expectRequests([
    [() => ramp.getMoonPayFundingOrder(intent.id), `GET /ramp/moonpay/funding/${intent.id}/order`],
    [
      () => ramp.getMoonPayFundingOrder(intent.id, order?.id),
      `GET /ramp/moonpay/funding/${intent.id}/order?orderId=${order?.id}`,
    ],
  ]);
  // Paying makes the order readable, but does not complete it.
  expect(await ramp.getMoonPayFundingOrder(intent.id)).toMatchObject({ status: 'pending' });

  // Abandoning is tried on a fresh intent, because the attempt of the first one is already
  // authorized and paid.
  const second = await createIntent();
  const { fundingAttempt } = await ramp.createMoonPaySession({
    ...request,
    fundingIntentId: second.id,
    walletAddress: second.depositAddress,
  });
  const attempt = { attemptId: String(fundingAttempt?.attemptId) };
  await expectRequests([
    [
      () => ramp.abandonFundingIntentCheckout(second.id, attempt.attemptId),
      `DELETE /ramp/funding-intents/${second.id}/checkout`,
      attempt,
    ],
  ]);
});

test('guests of MoonPay and Coinbase confirm their contact details first', async () => {
  const { ramp, sandbox, walletAddress, expectRequests } = await connectBuyer();
  // `as const` keeps the channel a literal type; otherwise it would widen to any string.
  const guest = { channel: 'sms', value: '+15550100000' } as const;
  const phone = { phoneNumber: '+15550100000' };
  const purchase = {
    platform: 'android',
    destinationAddress: walletAddress,
    destinationNetwork: 'base',
    paymentCurrency: 'USD',
    purchaseCurrency: 'USDC',
    paymentMethod: 'GUEST_CHECKOUT_GOOGLE_PAY',
    paymentAmount: 50,
    acceptedTerms: true,
  };
  // A session asked for without arguments still posts an empty object as its body.
  await expectRequests([
    [() => ramp.createMoonPaySession(), 'POST /ramp/moonpay/session', {}],
    [() => ramp.getMoonPayGuestEligibility(), 'GET /ramp/moonpay/guest'],
    [() => ramp.sendMoonPayGuestOtp(guest), 'POST /ramp/moonpay/guest/send-otp', guest],
  ]);
  // Read now, while the MoonPay code is still the last message. The next list ends by sending a
  // Coinbase code, which `codeIn` would find instead.
  const guestCode = { channel: 'sms', code: codeIn(sandbox.told) } as const;
  await expectRequests([
    [() => ramp.verifyMoonPayGuestOtp(guestCode), 'POST /ramp/moonpay/guest/verify-otp', guestCode],
    [() => ramp.getCoinbaseEligibility(terms), 'POST /ramp/coinbase/eligibility', terms],
    [() => ramp.getCoinbaseQuote(purchase), 'POST /ramp/coinbase/quote', purchase],
    [() => ramp.sendCoinbasePhoneOtp(phone), 'POST /ramp/coinbase/phone/send-otp', phone],
  ]);
  const phoneCode = { ...phone, code: codeIn(sandbox.told) };
  // A code that was only sent does not count. The same purchase goes through in the next list,
  // right after the phone is verified.
  await expect(ramp.createCoinbaseHeadlessOrder(purchase)).rejects.toMatchObject({
    code: 'PHONE_VERIFICATION_REQUIRED',
  });
  await expectRequests([
    [() => ramp.verifyCoinbasePhoneOtp(phoneCode), 'POST /ramp/coinbase/phone/verify-otp', phoneCode],
    [() => ramp.createCoinbaseHeadlessOrder(purchase), 'POST /ramp/coinbase/order', purchase],
  ]);
  // A lost answer is asked for again, and gives the same order.
  const order = await ramp.createCoinbaseHeadlessOrder(purchase);
  // The list above already placed this purchase, so the second call is answered as a replay.
  expect(order).toMatchObject({ idempotentReplay: true, checkoutKind: 'coinbase_headless' });
  await expectRequests([
    [() => ramp.getCoinbaseHeadlessOrder(String(order.orderId)), `GET /ramp/coinbase/order/${order.orderId}`],
  ]);
});

test('a checkout carries what its envelope says beside the data', async () => {
  const { sdk } = await connectSdk();
  // With `post` spied on, each queued answer reaches the client exactly as written here, without
  // the backend shaping it.
  const post = jest.spyOn(sdk.ramp, 'post');
  const data = { widgetUrl: 'u', fundingAttempt: { attemptId: 'inner' } };
  const outer = { fundingAttempt: { attemptId: 'outer' }, idempotentReplay: false };
  // Three cases: nothing beside the data, a null beside it, which leaves the inner attempt in
  // place, and real values beside it, which win over the inner ones. The false replay flag must
  // survive too, not be dropped as if it were missing.
  for (const [envelope, expected] of [
    [{ data }, data],
    [{ data, fundingAttempt: null }, data],
    [
      { data, ...outer },
      { widgetUrl: 'u', ...outer },
    ],
  ]) {
    post.mockResolvedValueOnce(envelope);
    expect(await sdk.ramp.createWidgetUrl({ provider: 'moonpay' })).toMatchObject(expected ?? {});
  }
  // A widget session cannot do without its URL, so empty data is an error rather than a session
  // with nothing to open.
  post.mockResolvedValueOnce({ data: {} });
  await expect(sdk.ramp.createWidgetUrl({ provider: 'moonpay' })).rejects.toMatchObject({
    code: 'INVALID_RESPONSE',
  });
});

test('what a provider leaves out is absent, and what it garbles is never taken for nothing', async () => {
  const { sdk } = await connectSdk();
  const get = jest.spyOn(sdk.ramp, 'get');
  const post = jest.spyOn(sdk.ramp, 'post');
  // A null limit is no limit, where 0 would forbid every purchase.
  post.mockResolvedValueOnce({
    data: { requiredSteps: null, amountLimits: { min: '10', max: null, userRemaining: '' }, limits: null },
  });
  // The text "10" becomes the number 10. The empty text must become absent, because `Number('')`
  // would make it 0, a limit that is used up.
  expect(await sdk.ramp.getCoinbaseEligibility({})).toMatchObject({
    requiredSteps: [],
    amountLimits: { min: 10, max: undefined, userRemaining: undefined },
    limits: [],
  });
  get.mockResolvedValueOnce({
    data: {
      paymentMethods: [{ id: 'card', limits: { min: '20', max: null }, provider: 'newcomer' }, { id: 7 }],
    },
  });
  // A provider that the app does not know is dropped from its method, but the method stays. The
  // second entry goes altogether, since its id is a number and not text.
  expect(await sdk.ramp.getPaymentMethods()).toMatchObject([
    { id: 'card', provider: undefined, limits: { min: 20, max: undefined } },
  ]);
  const breakdown = { pay: { amount: 50, currency: 'USD' }, fees: [{ label: 'Fee' }, 'odd'], expiresAt: 17 };
  get.mockResolvedValueOnce({ data: { provider: 'moonpay', quoteId: 'q', breakdown } });
  const quote = await sdk.ramp.getQuote({});
  expect(quote.breakdown).toMatchObject({ pay: { amount: '50' }, expiresAt: '17' });
  // Neither fee has a usable amount, yet both keep their place with an empty one. Dropping them
  // would make the quote look cheaper than it is.
  expect(quote.breakdown?.fees.map(({ amount }) => amount.amount)).toEqual(['', '']);
  // Every field of an order may be absent, so an answer without a proper object could pass for an
  // empty order. It must be refused by its shape.
  for (const answer of [{}, { data: null }, { data: [] }]) {
    get.mockResolvedValueOnce(answer);
    await expect(sdk.ramp.getOrderStatus('o')).rejects.toMatchObject({ code: 'INVALID_RESPONSE' });
  }
});

test('a refusal that comes as a success is one all the same, with its reason', async () => {
  const { sandbox, ramp } = await connectBuyer();
  const refused = { success: false, error: { message: 'Too many codes. Try again later.' } };
  // The fault answers with HTTP 200, so only `success: false` in the body tells of the refusal. It
  // is repeated without end because all five calls below have to meet it.
  sandbox.faults.add({ kind: 'error', path: '/api/ramp/', status: 200, body: refused, times: Infinity });
  for (const change of [
    () => ramp.sendMoonPayGuestOtp({ channel: 'email', value: 'ada@example.com' }),
    () => ramp.verifyMoonPayGuestOtp({ channel: 'email', code: '123456' }),
    () => ramp.sendCoinbasePhoneOtp({ phoneNumber: '+14155551234' }),
    () => ramp.verifyCoinbasePhoneOtp({ phoneNumber: '+14155551234', code: '123456' }),
    () => ramp.abandonFundingIntentCheckout('intent', 'attempt'),
  ]) {
    // The error carries status 400 in place of the 200 that arrived, along with the message from
    // the body.
    await expect(change()).rejects.toMatchObject({ message: refused.error.message, status: 400 });
  }
});
