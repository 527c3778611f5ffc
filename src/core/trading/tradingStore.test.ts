import { queryClient } from '@/core/query';
import { clearAfterSignOut } from '@/core/signOut';
import { triggerPostTradeRefetch, triggerRedemptionRefetch } from './tradeRefetch';
import { generateOrderKey, getOrderStore, usePolymarketTradingStore } from './tradingStore';

const store = () => usePolymarketTradingStore.getState();
let refetches: (family?: string) => number;

beforeEach(() => {
  jest.useFakeTimers();
  const { mock } = jest.spyOn(queryClient, 'invalidateQueries').mockResolvedValue();
  refetches = (family = 'prediction-positions') =>
    mock.calls.filter(([filter]) => filter?.queryKey?.[0] === family).length;
});

afterEach(async () => {
  jest.restoreAllMocks();
  jest.useRealTimers();
  await clearAfterSignOut();
});

function redeem(key: string, tokenId: string): boolean {
  const idempotencyKey = store().getRedemptionIdempotencyKey(key);
  const position = { conditionId: `market ${key}`, tokenId, eventTitle: 'Rain', amount: 5 };
  return store().startRedemption({ key, kind: 'claim', idempotencyKey, ...position });
}

test.each(['polymarket', 'other'])('an order on %s blocks its twin there for 35 seconds', (platform) => {
  const key = generateOrderKey(platform, '0xabc', 0, 10.004, 0.55004);
  expect(key).toBe(`${platform}-0xabc-0-10-0.55`);
  const { addInFlightOrder, isOrderInFlight } = getOrderStore(platform).getState();
  addInFlightOrder({ key, startedAt: Date.now(), marketId: '0xabc', side: 0 });
  expect(getOrderStore('third').getState().isOrderInFlight(key)).toBe(false);
  jest.advanceTimersByTime(35_000);
  expect(isOrderInFlight(key)).toBe(true);
  jest.advanceTimersByTime(1);
  expect(isOrderInFlight(key)).toBe(false);
  expect(getOrderStore(platform).getState().inFlightOrders.size).toBe(0);
});

test('a redemption starts once, and keeps its key over a failure', () => {
  expect([redeem('a', '1'), redeem('a', '1')]).toEqual([true, false]);
  const key = store().pendingRedemptions.get('a')?.idempotencyKey;
  store().failRedemption('a');
  expect(store().getRedemptionIdempotencyKey('a')).toBe(key);
  expect(redeem('a', '1')).toBe(true);
});

test('a redemption is confirmed once it was submitted and its position is gone', () => {
  for (const [key, tokenId] of Object.entries({ gone: '1', held: '2', unsent: '3', unnamed: '' })) {
    redeem(key, tokenId);
    store().setRedemptionPhase(key, key === 'unsent' ? 'submitting' : 'confirming', '0xtx');
  }
  triggerRedemptionRefetch('gone');
  jest.advanceTimersByTime(4000);
  expect(refetches()).toBe(3);
  expect(store().reconcileRedemptions(['2'], ['market unnamed'])).toMatchObject([
    { key: 'gone', transactionHash: '0xtx' },
  ]);
  expect([...store().redemptionIdempotencyKeys.keys()]).toEqual(['held', 'unsent', 'unnamed']);
  jest.advanceTimersByTime(30_000);
  expect(refetches()).toBe(3);
});

test('what one account holds says nothing of a redemption of another', () => {
  const idempotencyKey = store().getRedemptionIdempotencyKey('a');
  const position = { conditionId: 'market a', tokenId: '1', eventTitle: 'Rain', amount: 5 };
  store().startRedemption({ key: 'a', kind: 'claim', idempotencyKey, accountAddress: '0xAB', ...position });
  expect(store().dropRedemptionsOutside('0xcd')).toEqual([]);
  store().setRedemptionPhase('a', 'confirming', '0xtx');
  expect(store().reconcileRedemptions([], [], '0xcd')).toEqual([]);
  expect(store().dropRedemptionsOutside('0xab')).toEqual([]);
  expect(store().dropRedemptionsOutside('0xcd')).toMatchObject([{ key: 'a' }]);
  expect(store().getRedemptionIdempotencyKey('a')).not.toBe(idempotencyKey);
});

test('refetches after trades are gathered', () => {
  triggerPostTradeRefetch();
  jest.advanceTimersByTime(1000);
  triggerPostTradeRefetch();
  jest.advanceTimersByTime(1499);
  expect(refetches()).toBe(0);
  jest.advanceTimersByTime(1);
  expect(refetches()).toBe(1);
  // The cash of whichever account has paid.
  expect(['prediction-cash', 'linked-prediction-account-balance'].map(refetches)).toEqual([1, 1]);

  for (const [delay, expected] of [
    [0, 2],
    [0, 2],
    [1500, 2],
    [1500, 3],
  ] as const) {
    triggerPostTradeRefetch(delay, true);
    expect(refetches()).toBe(expected);
    jest.advanceTimersByTime(100);
  }
});

test('a sign-out leaves no order, redemption or timer', () => {
  const other = getOrderStore('other');
  for (const one of [store(), other.getState()]) {
    one.addInFlightOrder({ key: 'k', startedAt: Date.now(), marketId: 'm', side: 0 });
  }
  redeem('a', '1');
  triggerRedemptionRefetch('a');
  triggerPostTradeRefetch();
  void clearAfterSignOut();
  jest.advanceTimersByTime(60_000);
  expect(refetches()).toBe(1);
  const { inFlightOrders, pendingRedemptions, redemptionIdempotencyKeys } = store();
  const maps = [
    inFlightOrders,
    pendingRedemptions,
    redemptionIdempotencyKeys,
    other.getState().inFlightOrders,
  ];
  expect(maps.map(({ size }) => size)).toEqual([0, 0, 0, 0]);
});
