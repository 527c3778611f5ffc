import { connectSdk } from '@sandbox/testing/connectedSdk';
import { payInto } from '@sandbox/world/money/depositIntents.ts';

const request = {
  destination: 'polymarket',
  assetKind: 'cash',
  purpose: 'onchain_transfer',
  assetSymbol: 'USDC',
  networkKey: 'base-usdc',
};
/** The code that was sent last. */
const codeIn = (told: readonly string[]) => /: (\d{6})$/.exec(told.at(-1) ?? '')?.[1];

test('every deposit operation reaches its route', async () => {
  const { sdk, expectRequests } = await connectSdk();
  const { funding } = sdk;
  const { id } = await funding.createDepositIntent(request);
  const path = '/v1/funding/deposit-intents';
  await expectRequests([
    [() => funding.getDepositOptions(), 'GET /v1/funding/deposit-options'],
    [() => funding.createDepositIntent(request), `POST ${path}`, request],
    [() => funding.createDepositIntent(request, 'key'), `POST ${path}`, request, 'X-Idempotency-Key: key'],
    [() => funding.getDepositIntent(id), `GET ${path}/${id}`],
    [() => funding.listDepositIntents({ limit: 5 }), `GET ${path}?limit=5`],
    [() => funding.getDepositIntentStatus(id), `GET ${path}/${id}/status`],
  ]);
});

test('a deposit is followed from its address to the cash account', async () => {
  let now = Date.UTC(2026, 0, 1);
  jest.spyOn(Date, 'now').mockImplementation(() => now);
  const { sdk, sandbox } = await connectSdk();
  const balance = async () => Number((await sdk.predictionMarkets.getProxyBalance()).balance);
  const before = await balance();
  const intent = await sdk.funding.createDepositIntent(request);
  expect((await sdk.funding.getDepositIntentStatus(intent.id)).status).toBe('waiting');
  await fetch(`http://localhost:8787/sandbox/deposits/${intent.depositAddress}`, {
    method: 'POST',
    body: '{"amount":"25"}',
  });
  expect(await sdk.funding.getDepositIntentStatus(intent.id)).toMatchObject({
    status: 'detected',
    transfers: [{ amount: '25000000', recordKind: 'transfer' }],
  });
  // Nobody has to ask for the deposit: it arrives by itself.
  now += 20_000;
  sandbox.tick();
  expect(await balance()).toBe(before + 25_000_000);
  expect((await sdk.funding.getDepositIntentStatus(intent.id)).status).toBe('completed');
  jest.restoreAllMocks();
});

test('the list holds what is asked for, newest first', async () => {
  let now = Date.UTC(2026, 0, 1);
  jest.spyOn(Date, 'now').mockImplementation(() => now);
  const { sdk, sandbox } = await connectSdk();
  const create = (changes: object) => {
    now += 1000;
    return sdk.funding.createDepositIntent({ ...request, ...changes });
  };
  const cash = await create({});
  await create({ destination: 'crypto' });
  const { id: watched } = await create({
    destination: 'crypto',
    assetSymbol: 'BTC',
    networkKey: 'bitcoin-btc',
  });
  const { id: again } = await create({});
  now += 1000;
  payInto(sandbox, cash.depositAddress, '25');
  const list = async (query: Record<string, string | number | boolean>) =>
    (await sdk.funding.listDepositIntents(query)).map(({ id, recordKind }) =>
      recordKind === 'transfer' ? 'receipt' : id,
    );
  expect(await list({ destination: 'polymarket' })).toEqual(['receipt', again, cash.id]);
  expect(await list({ destination: 'crypto', monitoringOnly: true })).toEqual([watched]);
  expect(await list({ limit: 2 })).toEqual(['receipt', again]);
  jest.restoreAllMocks();
});

test('a network with exact amounts gives no address without one, and takes no other', async () => {
  let now = Date.UTC(2026, 0, 1);
  jest.spyOn(Date, 'now').mockImplementation(() => now);
  const { sdk, sandbox } = await connectSdk();
  const create = (amountFormatted?: string) =>
    sdk.funding.createDepositIntent({
      ...request,
      assetSymbol: 'USDT',
      networkKey: 'bsc-usdt',
      amountFormatted,
    });
  for (const amount of [undefined, '0', '1e3', '5']) await expect(create(amount)).rejects.toThrow();
  const intents = [await create('50.50'), await create('60')] as const;
  expect(intents[0]).toMatchObject({ amount: '50500000000000000000', amountFormatted: '50.5' });
  for (const { depositAddress } of intents) payInto(sandbox, depositAddress, '60');
  now += 12_000;
  const statuses = await Promise.all(intents.map(({ id }) => sdk.funding.getDepositIntentStatus(id)));
  expect(statuses.map(({ status }) => status)).toEqual(['failed', 'completed']);
  jest.restoreAllMocks();
});

test('every purchase operation reaches its route', async () => {
  const { sdk, sandbox, expectRequests } = await connectSdk();
  const { ramp, funding } = sdk;
  const intent = await funding.createDepositIntent({ ...request, purpose: 'fiat_checkout' });
  const checkoutPath = `/ramp/funding-intents/${intent.id}/checkout`;
  const checkout = await ramp.getFundingIntentCheckout(intent.id);
  const { attemptId } = checkout.fundingAttempt as { attemptId: string };
  const quote = { provider: 'moonpay', fiatAmount: 50, cryptoCurrency: 'USDC', network: 'base' };
  const order = (await ramp.createOrder(quote)) as { id: string; partnerOrderId: string };
  const other = (await ramp.createOrder(quote)) as { id: string };
  const { stateToken } = (await ramp.sendOtp('transak')) as { stateToken: string };
  const otp = { provider: 'transak', otp: codeIn(sandbox.told), stateToken };
  const from = 'provider=moonpay&userAccessToken=token';
  await expectRequests([
    [() => ramp.verifyOtp(otp), 'POST /ramp/auth/verify-otp', otp],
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
    [
      () => ramp.getQuote(quote),
      'GET /ramp/quote?provider=moonpay&fiatAmount=50&cryptoCurrency=USDC&network=base',
    ],
    [() => ramp.onboard('moonpay'), 'POST /ramp/auth/onboard?provider=moonpay'],
    [() => ramp.sendOtp('moonpay'), 'POST /ramp/auth/send-otp?provider=moonpay'],
    [
      () => ramp.getKycRequirement('q', 'token', 'moonpay'),
      'GET /ramp/kyc/requirement?provider=moonpay&quoteId=q&userAccessToken=token',
    ],
    [() => ramp.getActiveOrders('token', 'moonpay'), `GET /ramp/orders/active?${from}`],
    [() => ramp.createOrder(quote), 'POST /ramp/orders', quote],
    [() => ramp.createWidgetUrl(quote), 'POST /ramp/orders/widget-url', quote],
    [
      () => ramp.createCoinbaseWidgetUrl(quote),
      'POST /ramp/orders/widget-url',
      { ...quote, provider: 'coinbase' },
    ],
    [() => ramp.getOrderStatus(order.id, 'token', 'moonpay'), `GET /ramp/orders/${order.id}?${from}`],
    [
      () => ramp.getOrderByPartnerId(order.partnerOrderId, 'moonpay'),
      `GET /ramp/orders/by-partner/${order.partnerOrderId}?provider=moonpay`,
    ],
    [
      () => ramp.confirmPayment({ orderId: order.id }),
      'POST /ramp/orders/payment-confirmation',
      { orderId: order.id },
    ],
    [
      () => ramp.cancelOrder(other.id, 'changed my mind', 'token', 'moonpay'),
      `DELETE /ramp/orders/${other.id}`,
      { provider: 'moonpay', cancelReason: 'changed my mind', userAccessToken: 'token' },
    ],
    [() => ramp.getFundingIntentCheckout(intent.id), `GET ${checkoutPath}`],
    [
      () => ramp.authorizeMoonPayFundingPayment(intent.id, attemptId),
      `POST /ramp/moonpay/funding/${intent.id}/execute`,
      { attemptId },
    ],
    [() => ramp.getMoonPayFundingOrder(intent.id), `GET /ramp/moonpay/funding/${intent.id}/order`],
    [
      () => ramp.getMoonPayFundingOrder(intent.id, 'one'),
      `GET /ramp/moonpay/funding/${intent.id}/order?orderId=one`,
    ],
    [() => ramp.createMoonPaySession(), 'POST /ramp/moonpay/session', {}],
    [() => ramp.getMoonPayGuestEligibility(), 'GET /ramp/moonpay/guest'],
  ]);

  const second = await ramp.getFundingIntentCheckout(intent.id);
  const attempt = { attemptId: (second.fundingAttempt as { attemptId: string }).attemptId };
  expect(second.idempotentReplay).toBe(false);
  expect((await ramp.getFundingIntentCheckout(intent.id)).idempotentReplay).toBe(true);
  const guest = { channel: 'sms', value: '+15550100000' };
  const phone = { phoneNumber: '+15550100000' };
  const headless = { ...quote, paymentMethod: 'guest_checkout_google_pay' };
  await expectRequests([
    [
      () => ramp.abandonFundingIntentCheckout(intent.id, attempt.attemptId),
      `DELETE ${checkoutPath}`,
      attempt,
    ],
    [() => ramp.sendMoonPayGuestOtp(guest), 'POST /ramp/moonpay/guest/send-otp', guest],
  ]);
  const guestCode = { channel: 'sms', code: codeIn(sandbox.told) };
  await expectRequests([
    [() => ramp.verifyMoonPayGuestOtp(guestCode), 'POST /ramp/moonpay/guest/verify-otp', guestCode],
    [() => ramp.getCoinbaseEligibility(quote), 'POST /ramp/coinbase/eligibility', quote],
    [() => ramp.getCoinbaseQuote(quote), 'POST /ramp/coinbase/quote', quote],
    [() => ramp.sendCoinbasePhoneOtp(phone), 'POST /ramp/coinbase/phone/send-otp', phone],
  ]);
  const phoneCode = { ...phone, code: codeIn(sandbox.told) };
  await expectRequests([
    [() => ramp.verifyCoinbasePhoneOtp(phoneCode), 'POST /ramp/coinbase/phone/verify-otp', phoneCode],
    [() => ramp.createCoinbaseHeadlessOrder(headless), 'POST /ramp/coinbase/order', headless],
    [() => ramp.getCoinbaseHeadlessOrder(order.id), `GET /ramp/coinbase/order/${order.id}`],
  ]);
});

test('a checkout carries what its envelope says beside the data', async () => {
  const { sdk } = await connectSdk();
  const post = jest.spyOn(sdk.ramp, 'post');
  const data = { widgetUrl: 'u', fundingAttempt: 'inner' };
  for (const [envelope, expected] of [
    [{ data }, data],
    [{ data, fundingAttempt: null }, data],
    [
      { data, fundingAttempt: 'outer', idempotentReplay: false },
      { widgetUrl: 'u', fundingAttempt: 'outer', idempotentReplay: false },
    ],
  ]) {
    post.mockResolvedValueOnce(envelope);
    expect(await sdk.ramp.createWidgetUrl({})).toEqual(expected);
  }
});
