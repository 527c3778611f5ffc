/*
 * Runs the price and portfolio snapshots against a fake clock that starts at a fixed time, so ages
 * and timestamps can be checked to the millisecond. The wallet credentials are tested with real
 * timers.
 */
import { asyncStorage } from '@/platform/asyncStorage';
import { secrets } from '@/platform/secrets';
import { clearPolymarketApiCreds, getPolymarketCredsKey } from './polymarketCredentials';
import {
  clearPortfolioCache,
  createPortfolioCacheScope,
  loadPortfolioCache,
  portfolioCacheStorageKey,
  savePortfolioCache,
} from './portfolioSnapshot';
import { clearPriceCache, loadPriceCache, savePriceCache } from './priceSnapshot';

const start = 1700000000000;
beforeEach(() => jest.useFakeTimers({ now: start }));
// Waiting writes live in a module-level map and would reach into the next test. They are cancelled
// while the fake timers that made them are still installed.
afterEach(async () => {
  await clearPriceCache();
  await clearPortfolioCache();
  jest.useRealTimers();
});

test('an account is named by its person and wallets', () => {
  // The id wins over the username, and the address keeps its case.
  expect(createPortfolioCacheScope({ userId: 7, username: 'ada', evmAddress: '0xAb' })).toBe(
    'user:7|solana:-|eip155:0xAb',
  );
  expect(createPortfolioCacheScope({})).toBe('user:anonymous|solana:-|eip155:-');
});

// The write for "ada" is due at 30000, counted from her first save, and the save at 10000 only
// swaps the map. "ben" first saves at 10000, so his own timer ends at 40000.
test('prices are written once in 30 seconds for each account, with the newest map', async () => {
  savePriceCache({ btc: 1 }, 'ada');
  await jest.advanceTimersByTimeAsync(10000);
  savePriceCache({ btc: 2 }, 'ada');
  savePriceCache({ btc: 3 }, 'ben');
  await jest.advanceTimersByTimeAsync(19999);
  expect(await loadPriceCache('ada')).toBeNull();
  await jest.advanceTimersByTimeAsync(1);
  expect(await loadPriceCache('ada')).toEqual({ data: { btc: 2 }, timestamp: start + 30000 });
  expect(await loadPriceCache('ben')).toBeNull();
  await jest.advanceTimersByTimeAsync(10000);
  expect(await loadPriceCache('ben')).toEqual({ data: { btc: 3 }, timestamp: start + 40000 });
});

test('no price write lands after the cache was cleared', async () => {
  savePriceCache({ btc: 1 }, 'ada');
  await clearPriceCache();
  await jest.advanceTimersByTimeAsync(60000);
  expect(await loadPriceCache('ada')).toBeNull();
});

test('a portfolio is usable for ten minutes; a damaged one, or one of tomorrow, is nothing', async () => {
  await savePortfolioCache('ada', { userBalance: 5 });
  // Exactly 600000 ms old still counts as usable; one millisecond more is stale, yet the data is
  // still returned.
  jest.setSystemTime(start + 600000);
  expect(await loadPortfolioCache('ada')).toEqual({
    data: { userBalance: 5 },
    timestamp: start,
    isStale: false,
  });
  jest.setSystemTime(start + 600001);
  expect(await loadPortfolioCache('ada')).toMatchObject({ isStale: true });
  // The clock now stands one millisecond before the snapshot's timestamp.
  jest.setSystemTime(start - 1);
  expect(await loadPortfolioCache('ada')).toBeNull();
  // A record without data, valid JSON that is no record, and text that is not JSON.
  for (const text of ['{"timestamp":1}', 'null', '{broken']) {
    await asyncStorage.setItem(portfolioCacheStorageKey('ada'), text);
    expect(await loadPortfolioCache('ada')).toBeNull();
  }
});

test('signing out removes the credentials of the wallet and the older shared ones', async () => {
  jest.useRealTimers();
  const keys = [getPolymarketCredsKey('0xAB'), getPolymarketCredsKey()];
  expect(keys).toEqual(['polymarket_api_creds_0xab', 'polymarket_api_creds']);
  for (const key of keys) await secrets.set(key, 'secret');
  // The case differs from the address used for saving, but both become "0xab" in the key.
  await clearPolymarketApiCreds('0xaB');
  for (const key of keys) expect(await secrets.get(key)).toBeNull();
});
