/*
 * Exercises the ramp routes through sandbox.fetch, from request to ledger. Payments are made by
 * calling payRampOrder directly, in place of a provider's page. Each test gets a new sandbox, a
 * new person and a stopped clock; raising now and calling sandbox.tick() lets time pass. steer
 * sets how payments, quotes or the country behave, and has to come before the step it should
 * affect.
 */
import { createSandbox, type Sandbox } from '../../sandbox.ts';
import { services } from '../../services.ts';
import { readyPerson } from '../../testing/readyPerson.ts';
import { balanceOf } from '../../world/chains/ledger.ts';
import { issueAccessToken, type Person } from '../../world/people/people.ts';
import { xpLogsOf } from '../../world/people/xpLedger.ts';
import { payRampOrder, rampOrderById } from '../../world/ramp/rampOrders.ts';

const USDC = '0x833589fcd6edb6e08f4c7c32d4f71b54bda02913';
/**
 * Forty hex digits after 0x make a well-formed address. It starts out empty, so a balance there
 * comes from the purchase.
 */
const SOMEWHERE = `0x${'a1'.repeat(20)}`;

let sandbox: Sandbox;
let person: Person;
let now: number;
beforeEach(() => {
  now = Date.now();
  // The mock reads the variable at each call, so raising now moves the clock without waiting. It
  // is in place before the sandbox is created, so the sandbox starts on the same clock.
  jest.spyOn(Date, 'now').mockImplementation(() => now);
  sandbox = createSandbox(services);
  person = readyPerson(sandbox, 'ada@example.com');
});
afterEach(() => jest.restoreAllMocks());

/**
 * A body makes the request a POST. The token is issued anew for each request, so a clock that was
 * moved on does not leave a test with an old one.
 */
async function ask(path: string, body?: object) {
  const answer = await sandbox.fetch(`http://localhost:8787${path}`, {
    method: body ? 'POST' : 'GET',
    headers: { authorization: `Bearer ${issueAccessToken(sandbox, person)}` },
    ...(body && { body: JSON.stringify(body) }),
  });
  return { status: answer.status, body: await answer.json() };
}
const steer = (wishes: object) => ask('/sandbox/ramp', { email: person.email, ...wishes });

const terms = {
  cryptoCurrency: 'USDC',
  network: 'base',
  fiatCurrency: 'USD',
  fiatAmount: '50',
  paymentMethod: 'card',
};
/**
 * Without changes, two calls send identical requests, which the test of repeated checkouts relies
 * on.
 */
const checkout = (changes: object = {}) =>
  ask('/api/ramp/orders/widget-url', {
    provider: 'coinbase',
    acceptedTerms: true,
    widgetParams: { ...terms, walletAddress: SOMEWHERE, partnerOrderId: 'mine', ...changes },
  });
const quote = (changes: object = {}) =>
  ask(`/api/ramp/quote?${new URLSearchParams({ provider: 'coinbase', ...terms, ...changes })}`);
/**
 * Returns the order from the sandbox's state and not the reply, so a test can pay it and compare
 * it by identity.
 */
const orderOf = ({ body }: Awaited<ReturnType<typeof ask>>) => {
  const order = rampOrderById(sandbox, body.data.orderId);
  if (!order) throw new Error('No order');
  return order;
};

test('a purchase arrives once, at the address that the checkout named', async () => {
  const order = orderOf(await checkout());
  // An open page is no order yet.
  expect((await ask('/api/ramp/orders/by-partner/mine')).status).toBe(404);
  // The second payment is answered like the first; the balance and the XP log below show that it
  // had no further effect.
  expect([payRampOrder(sandbox, order), payRampOrder(sandbox, order)]).toEqual(['paid', 'paid']);
  expect((await ask('/api/ramp/orders/by-partner/mine')).body.data.status).toBe(
    'ONRAMP_ORDER_STATUS_PROCESSING',
  );
  // Two steps and two ticks give a second delivery the chance to happen, which the balance would
  // reveal.
  for (const seconds of [6, 6]) {
    now += seconds * 1000;
    sandbox.tick();
  }
  expect((await ask(`/api/ramp/orders/${order.id}`)).body.data.status).toBe('ONRAMP_ORDER_STATUS_COMPLETED');
  // USDC has six decimals, so this is 48.55, or 1.45 less than the 50 dollars asked for. Delivered
  // twice, it would be 97_100_000n.
  expect(balanceOf(sandbox, 'base', SOMEWHERE, USDC)).toBe(48_550_000n);

  const promised = (await ask('/api/rewards/xp-quote?action=onramp&usdAmount=50')).body.data.xp;
  const earned = xpLogsOf(sandbox, person.id).filter(({ action }) => action === 'onramp');
  // Comparing the whole list also proves that there is one entry and no duplicate.
  expect(earned.map(({ xp }) => xp)).toEqual([promised]);
});

test('the same checkout is handed out again, and another one is refused', async () => {
  const first = await checkout();
  expect(await checkout()).toMatchObject({
    body: { idempotentReplay: true, data: { orderId: first.body.data.orderId } },
  });
  // The first checkout for 50 is still open, so one for 60 conflicts with it.
  expect(await checkout({ fiatAmount: 60 })).toMatchObject({
    status: 409,
    body: { error: { code: 'CHECKOUT_OPEN' } },
  });
});

test('providers quote under their own codes, and where they sell', async () => {
  expect((await quote()).status).toBe(200);
  // MoonPay does not know plain USDC on base; the next line asks under its own code and succeeds.
  expect((await quote({ provider: 'moonpay' })).body.error.code).toBe('RAMP_NOT_SUPPORTED');
  expect((await quote({ provider: 'moonpay', cryptoCurrency: 'USDC_BASE' })).status).toBe(200);
  expect((await quote({ fiatAmount: '5' })).body.error.details.minimumAmount).toBe(10);
  // The steering stays until it is changed, so the next quote is refused for DE although the same
  // one passed above.
  await steer({ country: 'DE' });
  expect((await quote()).body.error.code).toBe('PAYMENT_METHOD_NOT_SUPPORTED');
  await steer({ country: 'AQ' });
  expect((await ask('/api/ramp/payment-methods')).body.data.paymentMethods).toEqual([]);
});

// The middle column has one expected answer per attempt to pay, so its length sets how often the
// test pays.
test.each([
  ['declined', ['declined'], 'ONRAMP_ORDER_STATUS_FAILED'],
  ['refused', ['declined'], 'ONRAMP_ORDER_STATUS_FAILED'],
  ['challenged', ['challenged', 'paid'], 'ONRAMP_ORDER_STATUS_COMPLETED'],
  ['refunded', ['paid'], 'refunded'],
])('a payment that is %s', async (payment, answers, status) => {
  await steer({ payment });
  const order = orderOf(await checkout());
  // The first attempt goes without proof and later ones with it: 'challenged' is answered at index
  // 0, and 'paid' at index 1.
  expect(answers.map((_, tries) => payRampOrder(sandbox, order, { isProven: tries > 0 }))).toEqual(answers);
  now += 6000;
  sandbox.tick();
  expect((await ask(`/api/ramp/orders/${order.id}`)).body.data.status).toBe(status);
  // Tokens arrive in the challenged case alone; the refunded payment was accepted but leaves the
  // address empty.
  expect(balanceOf(sandbox, 'base', SOMEWHERE, USDC) > 0n).toBe(payment === 'challenged');
});

test('the backend may hear of a payment late: until then it takes its checkout for unpaid', async () => {
  await steer({ heardAfterMs: 30_000 });
  const order = orderOf(await checkout());
  payRampOrder(sandbox, order);
  const status = async () => (await ask('/api/ramp/orders/by-partner/mine')).status;
  // One second short of the 30 that the steering sets.
  now += 29_000;
  sandbox.tick();
  expect([await status(), payRampOrder(sandbox, order)]).toEqual([404, 'paid']);
  // As the backend still takes the order for open, the same terms return this very order.
  expect(orderOf(await checkout())).toBe(order);
  // Reaches exactly 30 seconds, which is enough. No tick is called before the next request, so the
  // news does not depend on one.
  now += 1000;
  expect(await status()).toBe(200);
  // The order has left the open state, so the same terms no longer count as a replay.
  expect((await checkout()).status).toBe(409);
  // Hearing of the payment is not delivery: the tokens follow after the next six seconds and a
  // tick.
  expect(balanceOf(sandbox, 'base', SOMEWHERE, USDC)).toBe(0n);
  now += 6000;
  sandbox.tick();
  expect((await ask('/api/ramp/orders/by-partner/mine')).body.data.status).toBe(
    'ONRAMP_ORDER_STATUS_COMPLETED',
  );
});

test('quotes can be costly or short-lived', async () => {
  await steer({ quotes: 'costly' });
  // A quarter of the 50 dollars.
  expect((await quote()).body.data.breakdown.totalFees.amount).toBe('12.50');
  await steer({ quotes: 'short-lived' });
  // The clock stands still, so the difference is the lifetime of the quote: less than ten seconds.
  expect(Date.parse((await quote()).body.data.breakdown.expiresAt) - now).toBeLessThan(10_000);
});

// The last number is one digit short; the other two differ in punctuation and country code.
test.each([
  ['(415) 555-1234', 200],
  ['+14155551234', 200],
  ['415 555 123', 400],
])('MoonPay reads %s as a phone number of the United States: %i', async (value, status) => {
  expect((await ask('/api/ramp/moonpay/guest/send-otp', { channel: 'sms', value })).status).toBe(status);
});
