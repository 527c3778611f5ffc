import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, render, renderHook } from '@testing-library/react';
import type { PolymarketUserWebSocketOptions } from '@/core/realtime/userChannel/usePolymarketUserWebSocket';
import type { PolymarketUserOrder, PolymarketUserTrade } from '@/core/realtime/userChannel/userRecords';
import { accountRooms, type LinkedAccount, registerAccountRoom } from '@/frame/accountRooms';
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
const before = { ...accountRooms };

beforeEach(() => {
  jest.useFakeTimers();
  mockChannels.clear();
  mockToasts.length = 0;
  mockUser = mockPerson;
  cache.clear();
  cache.setQueryData(positions, []);
});
afterEach(() => {
  jest.useRealTimers();
  registerAccountRoom(before);
});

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
  }) as PolymarketUserTrade;
const order = (type: string) =>
  ({ id: 'o1', type, side: 'SELL', price: '0.4', originalSize: '3', market: 'm' }) as PolymarketUserOrder;
const tell = (status: string, channel = 'own') =>
  act(() => mockChannels.get(channel)?.onTradeUpdate?.(trade(status)));

test('each new state of a trade is told once', () => {
  registerAccountRoom({ shareThesis: () => undefined });
  start();
  for (const status of ['MATCHED', 'MATCHED', 'MINED', 'CONFIRMED', 'RETRYING', 'FAILED', 'ODD'])
    tell(status);
  expect(mockToasts).toEqual([
    'success | Order matched: Buy 12.50 @ 63¢ | 3000',
    'loading | Processing: Buy 12.50 @ 63¢ | 2000',
    'success | Trade confirmed: Buy 12.50 @ 63¢ | 4000 | Share thesis',
    'warning | Retrying trade: Buy 12.50 | 3000',
    'error | Trade failed: Buy 12.50 @ 63¢ | 5000',
  ]);
  act(() => void jest.advanceTimersByTime(30_000));
  tell('MATCHED');
  expect(mockToasts).toHaveLength(6);
});

test("a one-click purchase's order updates the lists, but says nothing", () => {
  registerAccountRoom({ isPurchaseOrder: (id, { wallet }) => id === 'o1' && wallet === '0xd' });
  cache.setQueryData(['polymarket-orders', '0xabc'], []);
  start();
  act(() => mockChannels.get('own')?.onOrderUpdate?.(order('PLACEMENT')));
  expect(cache.getQueryData(['polymarket-orders', '0xabc'])).toMatchObject([{ id: 'o1' }]);
  expect(isStale()).toBe(true);
  expect(mockToasts).toEqual([]);
});

test('linked accounts are followed in silence, and only while they are the same person’s', () => {
  const accounts: LinkedAccount[] = [
    { accountId: 'a', accountAddress: '0xABC', canSign: true },
    { accountId: 'b', accountAddress: '0xb', canSign: false },
  ];
  let userId = '8';
  registerAccountRoom({ useLinkedAccounts: () => ({ userId, accounts }) });
  start().unmount();
  expect([...mockChannels.keys()]).toEqual(['own']);
  userId = '7';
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
