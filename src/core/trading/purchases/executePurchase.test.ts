import { steerMoney } from '@sandbox/world/money/steering.ts';
import { startFastClock } from '@test/clock';
import { refuseRepetitions } from '@test/repeatRequests';
import type { PredictionPurchasePreparation } from '@/core/predictions/purchases/purchaseRecords';
import { connectTrader, type Trader } from '@/core/predictions/trader.fixture';
import { executePurchase, type PurchaseExecutionRequest } from './executePurchase';
import { assertPurchaseSelection } from './purchaseChecks';

let trader: Trader;
let now: jest.SpyInstance;

beforeEach(() => {
  trader = connectTrader();
  now = jest.spyOn(Date, 'now').mockImplementation(() => trader.sandbox.now());
});
afterEach(() => {
  now.mockRestore();
  return trader.sandbox.disconnect();
});

/** $90 is more than one pocket holds, so there are two signatures. */
async function prepare(purchaseId = 'purchase-0001') {
  const { conditionId: marketId, tokenIds } = trader.market();
  const selection = { platform: 'polymarket', marketId, outcomeTokenId: tokenIds[0] } as const;
  const preparation = await trader.client.preparePredictionPurchase({
    ...selection,
    purchaseId,
    amountUsd: '90',
    maxOrderPrice: '0.99',
  });
  return {
    selection,
    preparation,
    account: 'ada',
    owner: trader.wallet.address,
    client: trader.client,
    isActive: () => true,
    signHip4Source: jest.fn((typedData) => trader.sign(typedData)),
    signPolymarketTarget: jest.fn(() => trader.sign(orderOf(preparation).typedData)),
    signPolymarketSource: jest.fn(),
    signHip4Target: jest.fn(),
    onPhase: jest.fn(),
    persist: jest.fn(),
    observe: jest.fn(),
    reject: jest.fn(),
  } satisfies PurchaseExecutionRequest;
}

function orderOf({ authorizations }: PredictionPurchasePreparation) {
  const order = authorizations.find((entry) => entry.kind === 'polymarket_target_order');
  if (!order) throw new Error('No order');
  return order;
}

test('the same purchase joins the run, and another one is refused', async () => {
  const [request, other] = [await prepare(), await prepare('purchase-0002')];
  const runs = [executePurchase(request), executePurchase(request)];
  await expect(executePurchase(other)).rejects.toThrow('A purchase is processing or needs a fresh review.');
  const [first, second] = await Promise.all(runs);
  expect(first).toMatchObject({ purchaseId: 'purchase-0001', state: 'accepted' });
  expect(second).toBe(first);
  expect(request.onPhase.mock.calls.flat()).toEqual(['signing', 'submitting', undefined]);
  expect(other.onPhase).not.toHaveBeenCalled();
});

test('a preparation that expires during the first signature asks for no second', async () => {
  steerMoney(trader.sandbox, { preparationMs: 5000 });
  const request = await prepare();
  request.signHip4Source.mockImplementation((typedData) => {
    trader.pass(5000);
    return trader.sign(typedData);
  });
  await expect(executePurchase(request)).rejects.toThrow('Purchase preparation expired. Review again.');
  expect(request.signPolymarketTarget).not.toHaveBeenCalled();
  expect(request.persist).not.toHaveBeenCalled();
});

test('an attempt that cannot be saved is not sent', async () => {
  const request = await prepare();
  request.persist.mockImplementation(() => {
    throw new Error('Full');
  });
  await expect(executePurchase(request)).rejects.toThrow('Full');
  expect(await trader.client.getActivePredictionPurchase()).toBeUndefined();
});

test.each([
  [409, 'PURCHASE_CASH_CHANGED', true],
  [503, 'UPSTREAM_UNAVAILABLE', false],
  [400, 'SOMETHING_NEW', false],
])('after %i %s with nothing to read back, the attempt is dropped: %s', async (status, code, isDropped) => {
  startFastClock();
  const request = await prepare();
  trader.sandbox.faults.add({ kind: 'error', path: /execute$/, status, body: { error: { code } } });
  await expect(executePurchase(request)).rejects.toMatchObject({ code });
  expect(request.reject.mock.calls).toEqual(isDropped ? [['purchase-0001']] : []);
});

test.each([
  ['is told of late', { kind: 'error', status: 404 }],
  ['can’t be asked for at once', { kind: 'unreachable' }],
] as const)('a purchase whose repeat is refused is found, also when it %s', async (_, fault) => {
  startFastClock();
  const request = await prepare();
  const { faults } = trader.sandbox;
  faults.add({ ...fault, method: 'GET', path: /purchases\/purchase-0001$/, times: 2 });
  refuseRepetitions(/execute$/, 409, 'Your cash has changed', 'PURCHASE_CASH_CHANGED');
  expect(await executePurchase(request)).toMatchObject({ purchaseId: 'purchase-0001' });
  expect(request.reject).not.toHaveBeenCalled();
  jest.restoreAllMocks();
});

test('the token that counts is the one inside what gets signed', async () => {
  const { preparation, selection } = await prepare();
  expect(() => assertPurchaseSelection(preparation, selection)).not.toThrow();
  const welcome = { accountId: 'managed:0x1', outcomeIndex: 0 };
  expect(() => assertPurchaseSelection(preparation, { ...selection, outcome: 'YES', welcome })).toThrow();
  Object.assign(orderOf(preparation).typedData.message?.contents ?? {}, { tokenId: '1' });
  expect(() => assertPurchaseSelection(preparation, selection)).toThrow('does not match your selection');
});
