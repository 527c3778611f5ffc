import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, render, renderHook } from '@testing-library/react';
import type { PolymarketUserWebSocketOptions } from '@/core/realtime/userChannel/usePolymarketUserWebSocket';
import type { PolymarketUserOrder, PolymarketUserTrade } from '@/core/realtime/userChannel/userRecords';
import { tellEachStep, tellOnlyEnd } from '@/core/trading/orders/ordersOnScreen';
import {
  PolymarketNotificationsProvider,
  usePolymarketNotifications,
} from './PolymarketNotificationsProvider';

/** The channels that are open, by their account; the person's own one has no name. */
const mockChannels = new Map<string, PolymarketUserWebSocketOptions>();
jest.mock('@/core/realtime/userChannel/usePolymarketUserWebSocket', () => ({
  usePolymarketUserWebSocket(options: PolymarketUserWebSocketOptions) {
    mockChannels.set(options.account?.accountId ?? 'own', options);
    return { isConnected: options.enabled !== false, recentTrades: [], recentOrders: [] };
  },
}));
const mockPerson = { id: 7, polymarketProxyAddress: '0xAbC', bnbWallet: '0xd' };
let mockUser: typeof mockPerson | null = mockPerson;
jest.mock('@/core/auth/AuthProvider', () => ({ useAuth: () => ({ user: mockUser }) }));
let mockLinked: { userId?: string; accounts: object[] } = { accounts: [] };
jest.mock('@/core/trading/linked/linkedAccountStore', () => ({ useLinkedAccounts: () => mockLinked }));
let mockPurchaseOrder: string | undefined;
jest.mock('@/core/trading/purchases/purchaseStore', () => ({
  isOwnPurchaseOrder: (id: string, { wallet }: { wallet: string }) =>
    id === mockPurchaseOrder && wallet === '0xd',
}));
jest.mock('@/features/positions/redemption/PredictionRedemptionRecovery', () => ({
  PredictionRedemptionRecovery: () => null,
}));
jest.mock('@/frame/routes/thesisSessions', () => ({}));
const mockToasts: string[] = [];
jest.mock('@/ui/feedback/showToast', () => {
  const shows = (kind: string) => (text: string, options: { duration: number; action?: { label: string } }) =>
    mockToasts.push([kind, text, options.duration, options.action?.label].filter(Boolean).join(' | '));
  return {
    showSuccessToast: shows('success'),
    showLoadingToast: shows('loading'),
    showWarningToast: shows('warning'),
    showErrorToast: shows('error'),
    showInfoToast: shows('info'),
  };
});

const cache = new QueryClient();
const positions = ['prediction-positions', '0xabc'] as const;

beforeEach(() => {
  jest.useFakeTimers();
  mockChannels.clear();
  mockToasts.length = 0;
  mockUser = mockPerson;
  mockLinked = { accounts: [] };
  mockPurchaseOrder = undefined;
  cache.clear();
  cache.setQueryData(positions, []);
});
afterEach(() => void jest.useRealTimers());

const start = () =>
  render(
    <QueryClientProvider client={cache}>
      <PolymarketNotificationsProvider>{null}</PolymarketNotificationsProvider>
    </QueryClientProvider>,
  );
const isStale = () => cache.getQueryState(positions)?.isInvalidated;
const trade = (status: string) =>
  ({
    id: 't1',
    status,
    side: 'BUY',
    size: '12.5',
    price: '0.63',
    takerOrderId: '0xo',
    owner: 'ada',
    tradeOwner: 'ada',
    makerOrders: [],
  }) as unknown as PolymarketUserTrade;
const order = (type: string) =>
  ({ id: 'o1', type, side: 'SELL', price: '0.4', originalSize: '3', market: 'm' }) as PolymarketUserOrder;
const tell = (status: string, channel = 'own') =>
  act(() => mockChannels.get(channel)?.onTradeUpdate?.(trade(status)));

test('each new state of a trade is told once, and none that comes after a later one', () => {
  start();
  for (const status of ['MATCHED', 'MATCHED', 'RETRYING', 'MINED', 'CONFIRMED', 'FAILED', 'ODD'])
    tell(status);
  expect(mockToasts).toEqual([
    'success | Order matched: Buy 12.50 @ 63¢ | 3000',
    'warning | Retrying trade: Buy 12.50 | 3000',
    'loading | Processing: Buy 12.50 @ 63¢ | 2000',
    'success | Trade confirmed: Buy 12.50 @ 63¢ | 4000 | Share thesis',
  ]);
  act(() => void jest.advanceTimersByTime(10_000));
  tell('MINED');
  expect(mockToasts).toHaveLength(4);
  act(() => void jest.advanceTimersByTime(30_000));
  tell('MATCHED');
  expect(mockToasts).toHaveLength(5);
});

const FAILED = 'error | Trade failed: Buy 12.50 @ 63¢ | 5000';
const failuresAfter = (id: string, ...news: (string | number)[]) => {
  for (const one of news) {
    if (typeof one === 'number') act(() => void jest.advanceTimersByTime(one * 1000));
    else {
      const heard = { ...trade(one), id } as PolymarketUserTrade;
      act(() => mockChannels.get('own')?.onTradeUpdate?.(heard));
    }
  }
  return mockToasts.filter((toast) => toast.startsWith('error'));
};

test('a trade has failed only if it is not confirmed within a minute, or before', () => {
  start();
  expect(failuresAfter('again', 'MATCHED', 'FAILED', 20, 'CONFIRMED', 300)).toEqual([]);
  expect(failuresAfter('late news', 'CONFIRMED', 50, 'FAILED', 300)).toEqual([]);
  expect(failuresAfter('for good', 'MATCHED', 'FAILED', 59)).toEqual([]);
  expect(failuresAfter('for good', 'FAILED', 2, 'FAILED', 300)).toEqual([FAILED]);
});

test('a failure is no news where the confirmation may have been missed, or was told by somebody else', () => {
  const { unmount } = start();
  expect(failuresAfter('missed', 'MATCHED', 'FAILED', 10)).toEqual([]);
  unmount();
  start();
  tellOnlyEnd('0xo');
  expect(failuresAfter('told by its screen', 'FAILED', 'CONFIRMED', 300)).toEqual([]);
  tellEachStep('0xo');
});

test('of a trade that somebody else has made, the person’s own part is told', () => {
  start();
  const part = {
    ...{ assetId: 't', orderId: 'o1', matchedAmount: '12.5', price: '0.4' },
    ...{ owner: 'venue key', makerAddress: '' },
  };
  const others = { assetId: 't', side: 'SELL', size: '1000', price: '0.37', makerOrders: [part] };
  const hear = (changes: object) =>
    act(() => {
      const heard = { ...trade('MATCHED'), ...others, ...changes } as PolymarketUserTrade;
      mockChannels.get('own')?.onTradeUpdate?.(heard);
    });
  hear({ id: 't2', owner: 'venue key', tradeOwner: 'stranger' });
  hear({ id: 't3', owner: 'ada', tradeOwner: 'stranger' });
  // Where the keys say nothing, the order is known from the list of those that are open.
  cache.setQueryData(['polymarket-orders', '0xabc'], [{ id: 'o1' }]);
  hear({ id: 't4' });
  cache.setQueryData(['polymarket-orders', '0xabc'], []);
  hear({ id: 't4', status: 'MINED' });
  hear({ id: 't5', traderSide: 'MAKER', makerOrders: [{ ...part, orderId: 'o5', makerAddress: '0xabc' }] });
  expect(mockToasts).toEqual([
    'success | Order matched: Buy 12.50 @ 40¢ | 3000',
    'success | Order matched | 3000',
    // It is the same order's second trade.
    'success | Order matched: Buy 25.00 @ 40¢ | 3000',
    'loading | Processing: Buy 12.50 @ 40¢ | 2000',
    'success | Order matched: Buy 12.50 @ 40¢ | 3000',
  ]);
});

test('a resting order that fills is paid for: the cash is read again, too', () => {
  const cash = ['prediction-cash', 7, '0xd'] as const;
  cache.setQueryData(cash, {});
  start();
  tell('MINED');
  expect(cache.getQueryState(cash)?.isInvalidated).toBe(false);
  tell('MATCHED');
  expect(cache.getQueryState(cash)?.isInvalidated).toBe(true);
});

test("a one-click purchase's order updates the lists, but says nothing", () => {
  mockPurchaseOrder = 'o1';
  cache.setQueryData(['polymarket-orders', '0xabc'], []);
  start();
  act(() => mockChannels.get('own')?.onOrderUpdate?.(order('PLACEMENT')));
  expect(cache.getQueryData(['polymarket-orders', '0xabc'])).toMatchObject([{ id: 'o1' }]);
  expect(isStale()).toBe(true);
  expect(mockToasts).toEqual([]);
});

test('linked accounts are followed in silence, and only while they are the same person’s', () => {
  const accounts = [
    { accountId: 'a', accountAddress: '0xABC', canSign: true },
    { accountId: 'b', accountAddress: '0xb', canSign: false },
  ];
  mockLinked = { userId: '8', accounts };
  start().unmount();
  expect([...mockChannels.keys()]).toEqual(['own']);
  mockLinked = { userId: '7', accounts };
  start();
  expect([...mockChannels.keys()].sort()).toEqual(['a', 'own']);
  tell('RETRYING', 'a');
  expect(isStale()).toBe(true);
  expect(mockToasts).toEqual([]);
});

test('a guest has no channel; outside the provider nobody has', () => {
  mockUser = null;
  start();
  expect(mockChannels.get('own')?.enabled).toBe(false);
  expect(() => renderHook(usePolymarketNotifications)).toThrow(
    'usePolymarketNotifications must be used within PolymarketNotificationsProvider',
  );
});
