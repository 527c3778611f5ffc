import { nameOrder } from '@/core/hyperliquid/orders/sentOrder';
import { HyperliquidOutcomeUnknownError } from '@/core/hyperliquid/secure/unknownOutcome';
import { noteOwner } from '@/core/session/owner';
import { readPlacedOrder } from '@/core/trading/orders/placed/readPlacedOrder';
import { lookUpHip4Order } from './orderVerdict';

const mockInfo = { orderStatus: jest.fn(), userFillsByTime: jest.fn() };
jest.mock('@/core/hyperliquid/loadClients', () => ({ loadInfoClient: async () => mockInfo }));

const listed = (status: string, order: object) => ({ status: 'order', order: { status, order } });
const FILLED = listed('filled', { sz: '0.0', origSz: '20' });
const CANCELLED = listed('canceled', { sz: '15', origSz: '20' });

afterEach(() => jest.useRealTimers());

/** Long after the order can still arrive, when "not found" would mean "nothing was traded". */
async function lookUp(statuses: unknown[], fillsOf: (clientId: string) => unknown[]) {
  jest.useFakeTimers();
  const order = { ...nameOrder('0xada'), expiresAfter: 0 };
  for (const status of statuses) mockInfo.orderStatus.mockResolvedValueOnce(status);
  for (const fills of fillsOf(order.clientId)) mockInfo.userFillsByTime.mockResolvedValueOnce(fills);
  const verdict = lookUpHip4Order(order, noteOwner());
  await jest.advanceTimersByTimeAsync(10_000);
  return verdict;
}

test.each([
  ['nothing', null],
  ['another status', { status: 'odd' }],
  ['no order', { status: 'order', order: null }],
  ['an order without a status', { status: 'order', order: { order: { sz: '0', origSz: '20' } } }],
])('%s says nothing of the order: the exchange is asked again', async (_, status) => {
  expect(await lookUp([status, FILLED], () => [[]])).toEqual({ kind: 'filled', shares: 20 });
});

test('an immediate order that got a part is "filled" to the exchange, and counts as that part', async () => {
  const verdict = await lookUp([FILLED], (cloid) => [
    [
      { cloid, sz: '3' },
      { cloid, sz: '2' },
    ],
  ]);
  expect(verdict).toEqual({ kind: 'filled', shares: 5 });
});

test('fills that can’t be read are no sign that nothing was traded', async () => {
  const fillsOf = (cloid: string) => [null, [{ cloid, sz: null }], [null, { cloid, sz: '5' }, { sz: '7' }]];
  const verdict = await lookUp([CANCELLED, CANCELLED, CANCELLED], fillsOf);
  expect(verdict).toEqual({ kind: 'filled', shares: 5 });
});

test('an order of which the exchange tells nothing ends as unknown, but not while nobody answers', async () => {
  jest.useFakeTimers();
  const end = jest.fn();
  mockInfo.orderStatus.mockRejectedValue(new TypeError('Network request failed'));
  lookUpHip4Order(nameOrder('0xada'), noteOwner()).catch(end);
  await jest.advanceTimersByTimeAsync(600_000);
  expect(end).not.toHaveBeenCalled();
  mockInfo.orderStatus.mockResolvedValue({ status: 'odd' });
  await jest.advanceTimersByTimeAsync(130_000);
  expect(end).toHaveBeenCalledWith(expect.any(HyperliquidOutcomeUnknownError));
});

test('an exchange that answers, and tells nothing of an order of an earlier visit, is not asked for ever', async () => {
  mockInfo.userFillsByTime.mockResolvedValue([]);
  mockInfo.orderStatus
    .mockResolvedValueOnce({ status: 'odd' })
    .mockResolvedValueOnce(listed('filled', { sz: '0' }))
    .mockResolvedValueOnce({ status: 'unknownOid' })
    .mockRejectedValueOnce(new TypeError('Network request failed'));
  const order = { orderId: '0x1', accountId: '0xada', platform: 'hyperliquid', sentAt: 0 };
  const kinds: string[] = [];
  for (let count = 0; count < 4; count++) kinds.push((await readPlacedOrder(order)).kind);
  expect(kinds).toEqual(['unclear', 'unclear', 'not_found', 'no_answer']);
});
