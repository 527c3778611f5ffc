import { startTestApp } from '@test/testApp';
import { waitFor } from '@testing-library/react';
import { asyncStorage } from '@/platform/asyncStorage';
import { usePnlHistoryStore } from './pnlHistoryStore';

test('series come back from the device as they were, maps and all, and go with the person', async () => {
  const app = await startTestApp();
  const { setSeries, clearAll } = usePnlHistoryStore.getState();
  const saved = () => asyncStorage.getItem('pnl-history-cache');
  const points = { byDay: new Map([['b', [1, 2]]]) };
  setSeries('b', points);
  const { series } = usePnlHistoryStore.getState();
  setSeries('b', points);
  expect(usePnlHistoryStore.getState().series).toBe(series);
  setSeries('a', 4);
  await waitFor(async () => expect(await saved()).toContain('"a",4'));

  usePnlHistoryStore.setState({ series: new Map() }, false);
  await asyncStorage.setItem(
    'pnl-history-cache',
    '{"state":{"series":{"__map":[["b",{"byDay":{"__map":[["b",[1,2]]]}}],["a",4]]}},"version":0}',
  );
  await usePnlHistoryStore.persist.rehydrate();
  expect([...usePnlHistoryStore.getState().series]).toEqual([
    ['b', points],
    ['a', 4],
  ]);
  clearAll();
  await waitFor(async () => expect(await saved()).toContain('{"__map":[]}'));
  setSeries('a', 4);
  await app.signOut();
  expect([usePnlHistoryStore.getState().series.size, await saved()]).toEqual([0, null]);
});
