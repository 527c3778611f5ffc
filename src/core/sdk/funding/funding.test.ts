/*
 * Drives the funding client against the sandbox backend, from opening a deposit intent to the
 * money arriving or being refused. The first test pins the HTTP request behind each operation; the
 * others follow what happens to intents over time. Those replace `Date.now` with a function that
 * reads a local `now`, so adding to that variable is what moves the clock.
 */
import { connectSdk } from '@sandbox/testing/connectedSdk';
import { payInto } from '@sandbox/world/money/depositIntents.ts';

const request = {
  destination: 'polymarket',
  assetKind: 'cash',
  purpose: 'onchain_transfer',
  assetSymbol: 'USDC',
  networkKey: 'base-usdc',
};

test('every deposit operation reaches its route', async () => {
  const { sdk, expectRequests } = await connectSdk();
  const { funding } = sdk;
  // The reading calls below need the id of an intent that exists, so one is made before any
  // request is checked.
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
  // The clock moves first, so the tick runs at the later time. The balance is read before the
  // status, which shows that the credit does not wait for a status request. USDC has six decimals:
  // 25 becomes 25,000,000 units.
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
    // Each intent gets its own second, which makes "newest first" a definite order.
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
  // The payment came at second 5, `again` at 4 and `cash` at 1. The two crypto intents, from
  // seconds 2 and 3, are filtered out.
  expect(await list({ destination: 'polymarket' })).toEqual(['receipt', again, cash.id]);
  expect(await list({ destination: 'crypto', monitoringOnly: true })).toEqual([watched]);
  // The limit counts receipts and intents together.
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
  // The token amount has 18 decimals here, so 50.5 is 505 followed by 17 zeros. The formatted
  // amount loses its trailing zero.
  expect(intents[0]).toMatchObject({ amount: '50500000000000000000', amountFormatted: '50.5' });
  // Both addresses receive 60. That matches only the second intent, so the first, which asked for
  // 50.5, fails.
  for (const { depositAddress } of intents) payInto(sandbox, depositAddress, '60');
  now += 12_000;
  const statuses = await Promise.all(intents.map(({ id }) => sdk.funding.getDepositIntentStatus(id)));
  expect(statuses.map(({ status }) => status)).toEqual(['failed', 'completed']);
  jest.restoreAllMocks();
});
