import { QueryClient, type QueryKey } from '@tanstack/react-query';
import { userPerpsStateQueryKey, userSpotStateQueryKey } from '@/core/hyperliquid/userState/keys';
import {
  type BalanceRefreshScope,
  refreshWalletBalances,
  scheduleWalletBalanceRefresh,
} from './balanceRefresh';

const ME = '0x1111111111111111111111111111111111111111';

const ENTRIES: Record<string, QueryKey> = {
  legacy: ['portfolio', 'data', 'me'],
  platform: ['chain-platform', 'portfolio', 'me'],
  manifest: ['chain-platform', 'manifest'],
  walletOnly: ['wallet-only-evm-balances', ME],
  otherWalletOnly: ['wallet-only-evm-balances', 'other'],
  polygon: ['polygon-balances', ME, 'proxy'],
  spot: userSpotStateQueryKey(ME),
  perps: userPerpsStateQueryKey(ME),
  setup: ['unified-setup', 'status'],
  setupBalance: ['unified-setup', 'balance', 'me'],
  venue: ['polymarket-balance'],
  venues: ['unified-platform-balance'],
  cash: ['prediction-cash', 'me'],
  positions: ['prediction-positions', 'me'],
};

afterEach(() => jest.useRealTimers());

test.each<[BalanceRefreshScope, string]>([
  [{ evmAddress: ME, includePolygon: undefined }, 'manifest otherWalletOnly setup'],
  [{ evmAddress: '' }, 'manifest spot perps setup'],
  [
    { evmAddress: ME, includePortfolio: false, includeHyperliquid: false, includePredictionPositions: false },
    'legacy platform manifest walletOnly otherWalletOnly spot perps setup positions',
  ],
  [
    { evmAddress: ME, includePolygon: false, includePrediction: false },
    'manifest otherWalletOnly polygon setup setupBalance venue venues cash',
  ],
])('a refresh of %j leaves only these fresh: %s', async (scope, fresh) => {
  const cache = new QueryClient();
  for (const key of Object.values(ENTRIES)) cache.setQueryData(key, 1);
  await refreshWalletBalances(cache, scope);
  const left = Object.entries(ENTRIES).filter(([, key]) => !cache.getQueryState(key)?.isInvalidated);
  expect(left.map(([name]) => name).join(' ')).toBe(fresh);
  cache.clear();
});

test('a scheduled refresh runs at once and again after four seconds', () => {
  jest.useFakeTimers();
  const cache = new QueryClient();
  const key: QueryKey = ['prediction-cash'];
  const isStale = () => cache.getQueryState(key)?.isInvalidated;
  cache.setQueryData(key, 1);
  expect(scheduleWalletBalanceRefresh(cache)).toHaveLength(1);
  expect(isStale()).toBe(true);
  cache.setQueryData(key, 2);
  jest.advanceTimersByTime(3999);
  expect(isStale()).toBe(false);
  jest.advanceTimersByTime(1);
  expect(isStale()).toBe(true);
});
