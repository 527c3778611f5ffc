import { generatePrivateKey, privateKeyToAccount } from 'viem/accounts';
import { viewAccount } from '../../../../sandbox/world/hyperliquid/arrange.ts';
import { agentTypedData } from '../../../../sandbox/world/hyperliquid/signing.ts';
import { addressesOf, debit, predictionCash } from '../../../../sandbox/world/money/holdings.ts';
import { steerMoney } from '../../../../sandbox/world/money/steering.ts';
import { connectTrader, type Trader } from '../trader.fixture';
import type { PredictionPurchasePreparation, PredictionPurchaseRequest } from './purchaseRecords';

let trader: Trader;
beforeEach(() => {
  trader = connectTrader();
});
afterEach(() => trader.sandbox.disconnect());

const agent = privateKeyToAccount(generatePrivateKey());

function wish(change: Partial<PredictionPurchaseRequest> = {}): PredictionPurchaseRequest {
  const market = trader.market(change.platform);
  return {
    purchaseId: 'purchase-0001',
    marketId: market.id,
    platform: 'polymarket',
    amountUsd: '25',
    maxOrderPrice: '0.99',
    ...(change.platform === 'hyperliquid' ? {} : { outcomeTokenId: market.tokenIds[0] }),
    ...change,
  };
}

/** Signs everything that a preparation asks for, as the app's wallets do. */
async function signed({ purchaseId, preparationId, authorizations }: PredictionPurchasePreparation) {
  const signatures = authorizations.map(async (entry) => {
    const { authorizationId } = entry;
    if (entry.kind === 'hip4_target_order') {
      const { actionHash } = entry.action as unknown as { actionHash: string };
      const typedData = agentTypedData(actionHash) as unknown as Parameters<typeof agent.signTypedData>[0];
      return { authorizationId, signature: await agent.signTypedData(typedData) };
    }
    const typedData = entry.kind === 'hip4_send_asset' ? entry.action.typedData : entry.typedData;
    return { authorizationId, signature: await trader.sign(typedData) };
  });
  return { purchaseId, preparationId, authorizations: await Promise.all(signatures) };
}

async function follow(purchaseId: string): Promise<string[]> {
  const states: string[] = [];
  for (let look = 0; look < 12; look++) {
    const { state, revision } = await trader.client.getPredictionPurchase(purchaseId);
    expect(revision).toBeGreaterThan(0);
    if (states.at(-1) !== state) states.push(state);
    trader.pass(1500);
  }
  return states;
}

const available = async () => Number((await trader.client.getPredictionCash()).availableTotalUsd);

test('a purchase walks through its stages and becomes a position that its cash has paid for', async () => {
  const { client } = trader;
  const before = await available();
  const status = await client.executePredictionPurchase(
    await signed(await client.preparePredictionPurchase(wish())),
  );
  expect(status).toMatchObject({ state: 'accepted', active: true, revision: 1, nextAction: 'WAIT' });
  expect((await client.getActivePredictionPurchase())?.purchaseId).toBe('purchase-0001');
  expect(await follow('purchase-0001')).toEqual(['accepted', 'target_submitting', 'settling', 'filled']);
  expect(await client.getActivePredictionPurchase()).toBeUndefined();

  const { result } = await client.getPredictionPurchase('purchase-0001');
  const { venue } = addressesOf(trader.sandbox, trader.personId);
  const positions = await client.getPositions('polymarket', venue);
  expect(positions).toEqual([
    expect.objectContaining({ tokenId: wish().outcomeTokenId, size: Number(result?.filledShares) }),
  ]);
  expect(await available()).toBeCloseTo(before - Number(result?.filledNotionalUsd) - 0.2, 2);
});

test('cash moves over from the other venue first when this one has too little', async () => {
  const { client } = trader;
  const preparation = await client.preparePredictionPurchase(wish({ amountUsd: '90' }));
  expect(preparation.authorizations.map(({ kind }) => kind)).toEqual([
    'hip4_send_asset',
    'polymarket_target_order',
  ]);
  await client.executePredictionPurchase(await signed(preparation));
  expect(await follow('purchase-0001')).toEqual([
    'accepted',
    'source_submitting',
    'funding',
    'target_submitting',
    'settling',
    'filled',
  ]);
});

test('the first purchase on Hyperliquid sets the account up, if that was allowed', async () => {
  const { client } = trader;
  const request = wish({
    platform: 'hyperliquid',
    outcome: 'NO',
    agentAddress: agent.address,
    amountUsd: 10,
  });
  await expect(client.preparePredictionPurchase(request)).rejects.toMatchObject({
    status: 409,
    code: 'PURCHASE_SIGNER_NOT_READY',
  });
  const preparation = await client.preparePredictionPurchase({ ...request, allowHip4Setup: true });
  expect(preparation.authorizations).toHaveLength(4);
  await client.executePredictionPurchase(await signed(preparation));
  expect((await follow('purchase-0001')).at(-1)).toBe('filled');

  const { result } = await client.getPredictionPurchase('purchase-0001');
  const account = viewAccount(trader.sandbox, addressesOf(trader.sandbox, trader.personId).evm);
  expect(account).toMatchObject({
    agents: [{ address: agent.address.toLowerCase() }],
    abstraction: 'unifiedAccount',
    builderFee: 50,
  });
  expect(Object.entries(account.tokens)).toEqual([[expect.stringMatching(/^\+\d+1$/), result?.filledShares]]);
  expect(40 - Number(account.spot)).toBeCloseTo(Number(result?.filledNotionalUsd), 6);
  expect(Number(result?.filledNotionalUsd)).toBeLessThanOrEqual(10);
});

test('the sponsored first prediction costs nothing and exists once', async () => {
  const { client, sandbox, personId } = trader;
  const before = await available();
  const request = {
    purchaseId: 'welcome-0001',
    marketId: trader.market().conditionId,
    accountId: `managed:${addressesOf(sandbox, personId).venue.toLowerCase()}`,
    outcomeIndex: 1,
  };
  const preparation = await client.prepareWelcomePredictionPurchase(request);
  expect(preparation.terms).toMatchObject({ outcome: 'NO', sponsorship: { userPaymentUsd: '0' } });
  await client.executePredictionPurchase(await signed(preparation));
  expect((await follow('welcome-0001')).at(-1)).toBe('filled');
  expect(await available()).toBe(before);
  await expect(
    client.prepareWelcomePredictionPurchase({ ...request, purchaseId: 'welcome-0002' }),
  ).rejects.toMatchObject({ code: 'WELCOME_UNAVAILABLE' });
});

test('a purchase whose execute answer is lost is read back, and was done once', async () => {
  const { client, sandbox } = trader;
  const execution = await signed(await client.preparePredictionPurchase(wish()));
  await expect(client.getPredictionPurchase('purchase-0001')).rejects.toMatchObject({ status: 404 });

  sandbox.faults.add({ kind: 'lose-answer', path: '/api/v1/predictions/purchases/execute' });
  await expect(client.executePredictionPurchase(execution)).rejects.toMatchObject({
    status: 0,
    code: 'NETWORK_UNAVAILABLE',
    responseObserved: false,
    message: 'Purchase response unavailable. Check the saved purchase status.',
  });
  expect(await client.getPredictionPurchase('purchase-0001')).toMatchObject({
    state: 'accepted',
    active: true,
  });
  expect((await follow('purchase-0001')).at(-1)).toBe('filled');
  expect(await client.getPositions('polymarket', '')).toHaveLength(1);
});

test('pressed twice at once it is one purchase, and all its cash is free again at the end', async () => {
  const { client, sandbox } = trader;
  steerMoney(sandbox, { endsIn: 'needs_requote' });
  const before = await available();
  const execution = await signed(await client.preparePredictionPurchase(wish({ amountUsd: '90' })));
  const answers = await Promise.all([1, 2].map(() => client.executePredictionPurchase(execution)));
  expect(answers.map(({ revision }) => revision)).toEqual([1, 1]);
  await follow('purchase-0001');
  // The cash that came over from the other venue has paid its way.
  expect(await available()).toBeCloseTo(before - 0.03, 6);
});

test.each([
  ['polymarket', {}],
  ['hyperliquid', { outcome: 'YES', agentAddress: agent.address, allowHip4Setup: true }],
] as const)(
  'cash that is spent elsewhere meanwhile ends a purchase on %s, not the world',
  async (platform, more) => {
    const { client, sandbox, personId } = trader;
    await client.executePredictionPurchase(
      await signed(await client.preparePredictionPurchase(wish({ platform, amountUsd: '60', ...more }))),
    );
    debit(sandbox, personId, predictionCash(), 75_000_000n);
    expect((await follow('purchase-0001')).at(-1)).toBe('failed');
    expect(await client.getActivePredictionPurchase()).toBeUndefined();
  },
);

test('a purchase can get stuck, end otherwise, expire, or be signed wrongly', async () => {
  const { client, sandbox } = trader;
  steerMoney(sandbox, { stuckIn: 'settling' });
  const preparation = await client.preparePredictionPurchase(wish());
  const execution = await signed(preparation);
  const forged = { ...execution, authorizations: [{ ...execution.authorizations[0], signature: '0x00' }] };
  await expect(client.executePredictionPurchase(forged as typeof execution)).rejects.toMatchObject({
    code: 'PURCHASE_AUTHORIZATION_INVALID',
  });
  await client.executePredictionPurchase(execution);
  expect((await follow('purchase-0001')).at(-1)).toBe('settling');
  await expect(client.preparePredictionPurchase(wish({ purchaseId: 'purchase-0002' }))).rejects.toMatchObject(
    { code: 'PURCHASE_ACTIVE' },
  );

  steerMoney(sandbox, { stuckIn: null, endsIn: 'needs_requote' });
  trader.pass(5000);
  await client.executePredictionPurchase(
    await signed(await client.preparePredictionPurchase(wish({ purchaseId: 'purchase-0003' }))),
  );
  expect((await follow('purchase-0003')).at(-1)).toBe('needs_requote');
  expect(await client.getPredictionPurchase('purchase-0003')).toMatchObject({ nextAction: 'REVIEW_AGAIN' });

  const late = await signed(await client.preparePredictionPurchase(wish({ purchaseId: 'purchase-0004' })));
  trader.pass(61_000);
  await expect(client.executePredictionPurchase(late)).rejects.toMatchObject({
    status: 409,
    code: 'PURCHASE_PREPARATION_EXPIRED',
  });
});

test('answers about something else than was asked are refused', async () => {
  const { client, sandbox } = trader;
  const preparation = await client.preparePredictionPurchase(wish());
  const answerWith = (body: unknown) =>
    sandbox.faults.add({ kind: 'error', status: 200, path: '/api/v1/predictions/purchases', body });
  const invalid = {
    status: 502,
    code: 'INVALID_RESPONSE',
    message: 'Nuvra returned an invalid prediction execution response.',
  };
  const other = [
    wish({ purchaseId: 'purchase-0009' }),
    wish({ marketId: 'another' }),
    wish({ outcomeTokenId: trader.market().tokenIds[1] }),
    wish({ outcome: 'NO' }),
  ];
  for (const request of other) {
    answerWith(preparation);
    await expect(client.preparePredictionPurchase(request)).rejects.toMatchObject(invalid);
  }
  const status = await client.executePredictionPurchase(await signed(preparation));
  answerWith(status);
  await expect(client.getPredictionPurchase('purchase-0009')).rejects.toMatchObject(invalid);
  answerWith({});
  await expect(client.getActivePredictionPurchase()).rejects.toMatchObject(invalid);
});
