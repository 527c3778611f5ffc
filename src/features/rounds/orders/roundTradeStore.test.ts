/*
 * These tests drive the round trade store through settled orders and check which holdings and
 * results remain. Each settled fill writes a local holding, and a later list from the venue is
 * then offered to see whether that holding gives way. Further cases cover outcomes that leave no
 * holding, a change of trading account, and the merge of a round's stored and live copies. The
 * stores are shared module state, so the order of steps within a test matters.
 */
import { useUpOrDownStore } from '@/core/rounds/roundStore';
import { useLinkedPredictionAccountStore } from '@/core/trading/linked/linkedAccountStore';
import { getFreshestRound } from './freshestRound';
import { startPendingPeriod } from './pendingOrder';
import { aPosition, aReceipt, aRound } from './rounds.fixture';
import { endListedHoldings, settleOrder, useRoundTradeStore } from './roundTradeStore';

const { getState, setState, getInitialState } = useRoundTradeStore;
// Replaces the whole state. Pending starts as null, since undefined would mean that the device has
// not been asked yet.
beforeEach(() => setState({ ...getInitialState(), pending: null }, true));

const held = aPosition();
const order = {
  ...startPendingPeriod(),
  personId: 'ada',
  accountId: 'mpc',
  action: 'BUY' as const,
  slug: 'btc-1',
  conditionId: '0xc',
  tokenId: 'up-token',
  outcomeIndex: 0 as const,
  side: 'UP' as const,
  idempotencyKey: 'updown-1',
  orderId: '0x1',
  amount: 5,
  requestedShares: 10,
  requestedNotionalUsd: 5,
  baselineShares: 10,
  baselinePosition: held,
};
const sale = { ...order, action: 'SELL' as const };

/** Whether the holding is still the order's own after a list that came this much later. */
function isKept(listed: number, laterMs = 2000): boolean {
  // Without a holding this is NaN, and the answer is simply false.
  const since = getState().holdings['up-token']?.since ?? Number.NaN;
  endListedHoldings([{ tokenId: 'up-token', size: listed }], since + laterMs);
  return 'up-token' in getState().holdings;
}

test('a fill counts on top of what was held before it, until the list shows it', () => {
  settleOrder(order, aReceipt(10, 5));
  // 10 held and 10 filled make 20 shares; 4 dollars and 5 make 9.
  expect(getState().holdings['up-token']?.position).toMatchObject({ shares: 20, costBasis: 9 });
  // The first list is no newer than the fill. 10 equals the figure before it; 19.9 lies 0.1 from
  // 20 but 9.9 from 10, so the holding goes.
  expect([isKept(20, 0), isKept(10), isKept(19.9)]).toEqual([true, true, false]);

  settleOrder(sale, aReceipt(10, 5));
  expect(getState().holdings['up-token']?.position).toBeNull();
  expect([isKept(10), isKept(0)]).toEqual([true, false]);

  // Something else has happened since.
  settleOrder(order, aReceipt(10, 5));
  // 4 is nearer to 10 than to 20, so only the 60 second limit ends it.
  expect([isKept(4), isKept(4, 90_000)]).toEqual([true, false]);
});

test('what proves no fill, or what was held before is not known, leaves the list as it is', () => {
  settleOrder(order, aReceipt(0, 0, { state: 'UNFILLED' }));
  // Null means that the earlier shares are unknown, so no total can be kept, though the result
  // still carries the receipt.
  settleOrder({ ...order, baselineShares: null }, aReceipt(10, 5));
  expect(getState().holdings).toEqual({});
  expect(getState().result).toMatchObject({ slug: 'btc-1', receipt: { filledShares: 10 } });
});

test('another account has its own holdings, but no order of its own while one is open', () => {
  settleOrder(order, aReceipt(10, 5));
  setState({ pending: order });
  const tradingAccount = { accountId: 'linked-1' } as never;
  useLinkedPredictionAccountStore.setState({ tradingAccount });
  expect(getState()).toMatchObject({ result: null, pending: order });
  expect(getState().holdings).toEqual({});
  settleOrder(order, aReceipt(10, 5));
  expect(getState().holdings).toEqual({});
  // The reset before each test does not reach this store.
  useLinkedPredictionAccountStore.setState({ tradingAccount: null });
});

test('the live copy of a round counts while the channel is up, and lacks nothing', () => {
  const record = aRound({ tickSize: 0.001, minOrderSize: 5 });
  useUpOrDownStore.setState({ markets: { 'btc-1': aRound({ upPrice: 0.7 }) }, isWebSocketConnected: true });
  expect(getFreshestRound(record)).toMatchObject({ upPrice: 0.7, tickSize: 0.001, minOrderSize: 5 });
  useUpOrDownStore.setState({ isWebSocketConnected: false });
  expect(getFreshestRound(record)).toMatchObject({ upPrice: 0.55, tickSize: 0.001 });
});
