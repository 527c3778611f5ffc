import * as v from 'valibot';
import {
  clearDiscoveryCache,
  dropReadsOfOtherBuilds,
  dropReadsWhenStoreIsFull,
  historyCache,
  marketFeedCacheFor,
} from '@/core/sdk/caches/readCaches';
import { NuvraError } from '@/core/sdk/NuvraError';
import { asyncStorage } from '@/platform/asyncStorage';
import { build } from '@/platform/build';
import { fastStore } from '@/platform/storage';
import { createPersistedReadCache } from './persistedReadCache';

const storageKey = 'test.reads';
const hour = 3600000;
const create = (options = {}) => createPersistedReadCache({ storageKey, maxAge: hour, ...options });
const answering = (answer: unknown) => async () => answer;
const storedKeys = () =>
  (JSON.parse(fastStore.getString(storageKey) ?? '[]') as { key: string }[]).map(({ key }) => key);

beforeEach(() => {
  jest.useFakeTimers({ now: 1700000000000 });
  fastStore.remove(storageKey);
});
afterEach(() => jest.useRealTimers());

test('an answer survives a restart until it is too old, whatever the order of the key’s members', async () => {
  await create().fetch(['prediction', 'markets', { sort: 'volume', page: 1 }], answering({ total: 3 }));
  const restarted = create();
  const queryKey = ['prediction', 'markets', { page: 1, sort: 'volume' }] as const;
  const options = restarted.initialData(queryKey, v.unknown());
  expect(options.initialData()).toEqual({ total: 3 });
  expect(options.initialDataUpdatedAt()).toBe(1700000000000);
  expect(restarted.firstPage(queryKey, 0, v.unknown()).initialData()).toEqual({
    pages: [{ total: 3 }],
    pageParams: [0],
  });
  jest.setSystemTime(1700000000000 + hour - 1);
  expect(options.initialData()).toBeDefined();
  jest.setSystemTime(1700000000000 + hour);
  expect(options.initialData()).toBeUndefined();
  jest.setSystemTime(1699999999999);
  expect(options.initialData()).toBeUndefined();
});

test('a kept answer that does not fit any more is dropped, and the others stay', async () => {
  const cache = create();
  const Page = v.object({ total: v.number() });
  await cache.fetch(['prediction', 'sound'], answering({ total: 3, more: null }));
  await cache.fetch(['prediction', 'damaged'], answering({ total: null }));
  expect(cache.initialData(['prediction', 'sound'], Page).initialData()).toEqual({ total: 3 });
  expect(cache.firstPage(['prediction', 'damaged'], 0, Page).initialData()).toBeUndefined();
  expect(storedKeys()).toEqual(['["prediction","sound"]']);
});

test('the newest answers stay when there are too many, or they grow too long', async () => {
  const few = create({ maxEntries: 2 });
  for (const name of ['a', 'b', 'c', 'b']) await few.fetch(['prediction', name], answering(name));
  expect(storedKeys()).toEqual(['["prediction","b"]', '["prediction","c"]']);

  const narrow = create({ maxLength: 200 });
  await narrow.fetch(['prediction', 'long'], answering('x'.repeat(100)));
  expect(storedKeys()).toEqual(['["prediction","long"]']);
  await expect(narrow.fetch(['prediction', 'endless'], answering('x'.repeat(199)))).resolves.toHaveLength(
    199,
  );
  expect(storedKeys()).toEqual(['["prediction","long"]']);
  expect((fastStore.getString(storageKey) ?? '').length).toBeLessThanOrEqual(200);
});

test('a damaged or oversized entry counts as empty and is replaced by the next answer', async () => {
  for (const text of ['{not json', '{"a":1}', '[1,{"key":"[\\"a\\"]"}]', `[${'1,'.repeat(200)}1]`]) {
    fastStore.set(storageKey, text);
    const cache = create({ maxLength: 200 });
    expect(cache.read(['prediction', 'a'])).toBeUndefined();
    await cache.fetch(['prediction', 'a'], answering('good'));
    expect(cache.read(['prediction', 'a'])?.data).toBe('good');
  }
});

test.each([
  [404, false],
  [401, false],
  [500, true],
  [0, true],
])('after a failure with status %p an older answer is kept: %p', async (status, kept) => {
  const cache = create();
  await cache.fetch(['prediction', 'a'], answering('old'));
  const failure = new NuvraError('refused', 'UNKNOWN_ERROR', status);
  await expect(cache.fetch(['prediction', 'a'], () => Promise.reject(failure))).rejects.toBe(failure);
  expect(cache.read(['prediction', 'a']) !== undefined).toBe(kept);
});

test('an unusable answer never replaces a good one', async () => {
  const cache = create();
  const usable = (answer: unknown) => answer !== null;
  await expect(cache.fetch(['prediction', 'a'], answering(null), { usable })).resolves.toBeNull();
  await cache.fetch(['prediction', 'a'], answering('good'), { usable });
  await expect(cache.fetch(['prediction', 'a'], answering(null), { usable })).rejects.toThrow(
    'CACHED_READ_REFRESH_UNAVAILABLE',
  );
  expect(cache.read(['prediction', 'a'])?.data).toBe('good');
});

test('what was asked for before a sign-out is not kept after it', async () => {
  const cache = create();
  let arrive: (answer: string) => void = () => undefined;
  const late = cache.fetch(['prediction', 'a'], () => new Promise<string>((resolve) => (arrive = resolve)));
  cache.clear();
  arrive('of the person before');
  await expect(late).resolves.toBe('of the person before');
  expect(fastStore.getString(storageKey)).toBeUndefined();
});

test('a refusal of what the person before had asked for takes nothing from the next', async () => {
  const cache = create();
  let refuse: (error: Error) => void = () => undefined;
  const late = cache.fetch(['prediction', 'a'], () => new Promise<string>((_, reject) => (refuse = reject)));
  cache.clear();
  await cache.fetch(['prediction', 'a'], answering('of the next person'));
  refuse(new NuvraError('refused', 'AUTH_FAILED', 401));
  await expect(late).rejects.toMatchObject({ status: 401 });
  expect(cache.read(['prediction', 'a'])?.data).toBe('of the next person');
});

test('clearing the discovery caches also reaches feeds that this run never opened', async () => {
  await marketFeedCacheFor('for-you').fetch(['prediction', 'feed'], answering(['mine']));
  await historyCache.fetch(['prediction', 'history'], answering(['mine']));
  fastStore.set('discovery.marketFeed.earlier.v2', '[]');
  clearDiscoveryCache();
  expect(
    fastStore.keys().filter((key) => key.startsWith('discovery.') || key.startsWith('portfolio.')),
  ).toEqual([]);
});

test('what another build has kept is not shown by this one', async () => {
  const feed = marketFeedCacheFor('popular');
  await feed.fetch(['prediction', 'feed'], answering(['of this build']));
  dropReadsOfOtherBuilds();
  expect(feed.read(['prediction', 'feed'])?.data).toEqual(['of this build']);
  // Builds before this one left no name.
  for (const name of ['', '0.9.0 12']) {
    fastStore.set('nuvra_reads_kept_by', name);
    await feed.fetch(['prediction', 'feed'], answering(['of another build']));
    dropReadsOfOtherBuilds();
    expect(feed.read(['prediction', 'feed'])).toBeUndefined();
  }
  // An update over the air keeps the version.
  await feed.fetch(['prediction', 'feed'], answering(['of the code before']));
  const updated = jest.replaceProperty(build, 'codeId', 'an-update');
  dropReadsOfOtherBuilds();
  updated.restore();
  expect(feed.read(['prediction', 'feed'])).toBeUndefined();
});

test('kept answers make room for what cannot be read again', async () => {
  dropReadsWhenStoreIsFull();
  const page = 'x'.repeat(1_500_000);
  for (const topic of ['sports', 'crypto', 'politics']) {
    await marketFeedCacheFor(topic).fetch(['prediction', topic], answering(page));
  }
  const write = 'y'.repeat(600_000);
  await asyncStorage.setItem('a write on its way', write);
  expect(await asyncStorage.getItem('a write on its way')).toBe(write);
  expect(marketFeedCacheFor('sports').read(['prediction', 'sports'])).toBeUndefined();
  await asyncStorage.removeItem('a write on its way');
});
