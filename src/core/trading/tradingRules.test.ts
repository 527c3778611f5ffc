import { allEvents, isTrading } from '@sandbox/world/markets/world.ts';
import { placeOrder } from '@sandbox/world/venue/venueAccount.ts';
import { anything } from '@test/anything';
import { startTestApp } from '@test/testApp';
import { createIdempotencyKey, isValidIdempotencyKey } from './idempotency';
import { createPredictionsSDKBridge } from './platformService';
import { isPredictionSelfExcluded } from './selfExclusion';
import { signTypedDataPayload } from './signTypedDataPayload';

test('an idempotency key is a cleaned, cut prefix and a fresh UUID', () => {
  const prefixOf = (prefix: string) => createIdempotencyKey(prefix).slice(0, -36);
  expect(['', 'a b/é', 'x'.repeat(100)].map(prefixOf)).toEqual([':', 'a-b--:', `${'x'.repeat(40)}:`]);
  expect(createIdempotencyKey('same')).not.toBe(createIdempotencyKey('same'));
  const keys = [...[7, 8, 128, 129].map((length) => 'k'.repeat(length)), 'with a space'];
  expect(keys.map(isValidIdempotencyKey)).toEqual([false, true, true, false, false]);
});

test.each([
  [{ scope: 'polymarket', reason: 'self_exclusion' }, true],
  [{ scope: 'polymarket', reason: 'region' }, false],
  [{ scope: 'hyperliquid', reason: 'self_exclusion' }, false],
  [null, false],
])('the restriction %j is a self-exclusion: %s', (tradingRestriction, expected) => {
  expect(isPredictionSelfExcluded({ tradingRestriction })).toBe(expected);
});

test('whole numbers in typed data become big integers, by their type', async () => {
  const fields = (types: Record<string, string>) =>
    Object.entries(types).map(([name, type]) => ({ name, type }));
  const types = {
    Batch: fields({
      amount: 'uint256',
      side: 'uint8',
      odd: 'uint256',
      delta: 'int256',
      note: 'string',
      calls: 'Call[]',
    }),
    Call: fields({ values: 'uint256[2]', absent: 'uint256' }),
  };
  const message = {
    amount: '1000000',
    side: 0,
    odd: '-5',
    delta: '-5',
    note: '12',
    calls: [{ values: ['1', '2'] }],
  };
  const account = { signTypedData: async (data: unknown) => data };
  const payload = { domain: { name: 'Venue', chainId: '137' }, types, primaryType: 'Batch', message };
  expect(await signTypedDataPayload(account, payload, anything)).toStrictEqual({
    ...payload,
    domain: { name: 'Venue', chainId: 137n },
    message: { ...message, amount: 1_000_000n, delta: -5n, calls: [{ values: [1n, 2n] }] },
  });
  expect(message.amount).toBe('1000000');
});

test('the bridge cancels a single order, and marks a receipt that it has read back', async () => {
  const { sandbox, person } = await startTestApp();
  const market = allEvents(sandbox)
    .filter(({ platform }) => platform === 'polymarket')
    .flatMap(({ markets }) => markets)
    .find((one) => isTrading(sandbox, one));
  const bid = { tokenId: market?.tokenIds[0] ?? '', side: 'BUY', price: 0.0001, shares: 10 } as const;
  const { id: orderId } = placeOrder(sandbox, person.id, bid, true);
  const bridge = createPredictionsSDKBridge('polymarket');
  await bridge.cancelOrders({ orderId });
  expect(await bridge.getOrderStatus({ orderId })).toMatchObject({
    status: expect.stringMatching(/CANCELED$/),
    fillReceipt: { state: 'UNFILLED', source: 'ORDER_STATUS' },
  });
});
