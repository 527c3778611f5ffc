import { act, renderHook } from '@testing-library/react';
import * as React from 'react';
import { asyncStorage } from '@/platform/asyncStorage';
import type { RecentPredictionSearch } from './recentSearches';

const KEY = 'nuvra:prediction-smart-search:recent-searches:v1';

const entry = (id: string, type = 'market'): RecentPredictionSearch => ({
  id,
  type,
  title: id.toUpperCase(),
  action: { type: 'open_prediction', slug: id },
  timestamp: 1,
});

/** The app after a start: nothing in memory, what was stored still there. */
async function startApp(stored?: unknown) {
  if (stored === undefined) await asyncStorage.removeItem(KEY);
  else await asyncStorage.setItem(KEY, typeof stored === 'string' ? stored : JSON.stringify(stored));
  jest.resetModules();
  jest.doMock('react', () => React);
  const recents: typeof import('./recentSearches') = require('./recentSearches');
  return { ...recents, subscribe: () => renderHook(() => recents.useRecentPredictionSearches()) };
}

const settled = () => act(() => new Promise((resolve) => setTimeout(resolve, 20)));
const idsIn = (list: readonly { id: string }[]) => list.map(({ id }) => id);
const readStored = async () => idsIn(JSON.parse((await asyncStorage.getItem(KEY)) ?? '[]'));

test('what is opened before the stored list is read joins it', async () => {
  const app = await startApp([entry('a'), entry('b')]);
  app.addRecentPredictionSearch(entry('b'));
  app.addRecentPredictionSearch(entry('c'));
  app.removeRecentPredictionSearch('a', 'market');
  app.subscribe();
  await settled();
  expect(idsIn(app.getRecentPredictionSearchesSnapshot())).toEqual(['c', 'b']);
  expect(await readStored()).toEqual(['c', 'b']);
});

test('the newest ten stay, each once, and none leaves no record', async () => {
  const app = await startApp();
  for (const id of 'abcdefghijk') app.addRecentPredictionSearch(entry(id));
  app.addRecentPredictionSearch(entry('c'));
  app.addRecentPredictionSearch(entry('c', 'trader'));
  expect(idsIn(app.getRecentPredictionSearchesSnapshot()).join('')).toBe('cckjihgfed');
  await settled();
  expect(await readStored()).toHaveLength(10);
  app.clearRecentPredictionSearches();
  await settled();
  expect(await asyncStorage.getItem(KEY)).toBeNull();
});

test.each([
  ['{}', []],
  ['{"state', []],
  [
    [{ id: 'x', type: 'market' }, null, ...'abcdefghijklmno'].map((one) =>
      typeof one === 'string' ? entry(one) : one,
    ),
    [...'abcdefghij'],
  ],
])('a stored list like %.20j gives what is good in it', async (stored, ids) => {
  const app = await startApp(stored);
  app.subscribe();
  await settled();
  expect(idsIn(app.getRecentPredictionSearchesSnapshot())).toEqual(ids);
});
