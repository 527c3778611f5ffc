import { givePosition } from '@sandbox/testing/givePosition.ts';
import { balanceOfCombo, chanceOf, giveCombo, jointChanceOf } from '@sandbox/world/venue/heldCombos.ts';
import { givePastCalls } from '@sandbox/world/venue/pastCalls.ts';
import { holderAt, positionsOf } from '@sandbox/world/venue/venueAccount.ts';
import { linkAccounts } from '@test/linkedAccounts';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { act, waitFor } from '@testing-library/react';
import { predictionMarketPaths } from '@/core/backendPaths';
import { SERVER_URL } from '@/core/sdk/environment';
import { getAccessToken } from '@/core/session';
import { inEnglish } from '@/core/translate';
import { usePnlHistoryStore } from '@/features/positions/history/pnlHistoryStore';
import type { PnlHistoryRange } from '../header/headerRecords';
import { fetchPortfolioPnlHistory, getHeroDelta, PNL_HISTORY_RANGES, parsePnlHistory } from './pnlHistory';
import { useKeptPnlPoints, usePortfolioPnlHistory } from './usePnlHistory';

const answer = { range: '1W', profit: '12.5', percent: '3.1', points: [{ t: 1, pnl: '-2' }] };
const read = { range: '1W', profit: 12.5, percent: 3.1, points: [{ time: 1, value: -2 }] };

test.each([
  ['as it should be', answer, { ...read, hip4RealizedOnly: false }],
  [
    'with open positions left out',
    { ...answer, coverage: { hip4: 'realized_only' } },
    { ...read, hip4RealizedOnly: true },
  ],
  ['without a percentage', { ...answer, percent: null }, { ...read, percent: undefined }],
  ['with words for a percentage', { ...answer, percent: 'much' }, { ...read, percent: undefined }],
  ['with a damaged point', { ...answer, points: [{ t: 'noon', pnl: '1' }, null, ...answer.points] }, read],
  ['without points', { ...answer, points: [] }, { ...read, points: [] }],
  ['with money as a number', { ...answer, profit: 12.5 }, read],
  ['with blank money', { ...answer, profit: ' ' }, undefined],
  ['with endless money', { ...answer, profit: 'Infinity' }, undefined],
  ['with a range in small letters', { ...answer, range: 'all' }, undefined],
  ['that is a list', [answer], undefined],
])('an answer %s', (_, given, expected) => {
  const history = parsePnlHistory(given);
  if (expected) expect(history).toMatchObject(expected);
  else expect(history).toBeUndefined();
});

test('the change belongs to the chosen period, or is left out', () => {
  const points = [0, 1].map((time) => ({ time, value: 0 }));
  const history = { range: '1W' as const, profit: 4, percent: 2, points, hip4RealizedOnly: false };
  const fallback = { delta: 1, deltaLabel: 'open positions' };
  expect(getHeroDelta({ history, range: '1W', fallback }, inEnglish)).toEqual({
    delta: 4,
    deltaPercent: 2,
    deltaLabel: 'past week',
  });
  expect(getHeroDelta({ history, range: '1M', fallback }, inEnglish)).toEqual({ deltaLabel: 'past month' });
  expect(getHeroDelta({ history: { ...history, points: [] }, range: '1W', fallback }, inEnglish)).toBe(
    fallback,
  );
  expect(getHeroDelta({ history: undefined, range: '1W', fallback }, inEnglish)).toBe(fallback);
});

test('the whole history agrees with the closed and the open positions', async () => {
  const app = await startTestApp();
  const { sandbox, person } = app;
  const [linked] = await linkAccounts(app);
  givePastCalls(sandbox, person.id, 24);
  givePosition(sandbox, person.id, { shares: 40, price: 0.3 });
  givePosition(sandbox, linked.holder, { shares: 10, price: 0.9 });
  const combo = giveCombo(sandbox, person.id, {});
  // Prices move with the time.
  const at = Date.now();
  sandbox.now = () => at;

  const headers = { Authorization: `Bearer ${await getAccessToken()}` };
  const sum = (amounts: number[]) => amounts.reduce((total, one) => total + one, 0);
  async function profitIn(address: string): Promise<number> {
    const closed = await fetch(
      `${SERVER_URL}${predictionMarketPaths.closedPositions}?user=${address}&limit=500`,
      { headers },
    );
    const open = positionsOf(sandbox, holderAt(sandbox, address) ?? '').filter(({ shares }) => shares > 0);
    return sum([
      ...(await closed.json()).map(({ realizedPnl }: { realizedPnl: number | string }) =>
        Number(realizedPnl),
      ),
      ...open.map(({ place, shares, cost }) => shares * chanceOf(sandbox, place) - cost),
    ]);
  }
  const { shares, cost } = balanceOfCombo(combo);
  const inCombos = (Number(shares) * jointChanceOf(sandbox, combo.legs) - Number(cost)) / 1e6;

  const managed = await fetchPortfolioPnlHistory('ALL', 'nuvra');
  const other = await fetchPortfolioPnlHistory('ALL', linked.accountId);
  const all = await fetchPortfolioPnlHistory('ALL', 'all');
  expect(managed.profit).toBeCloseTo((await profitIn(person.venue)) + inCombos, 3);
  expect(other.profit).toBeCloseTo(await profitIn(linked.accountAddress), 3);
  expect(all.profit).toBeCloseTo(managed.profit + other.profit, 3);
  for (const range of PNL_HISTORY_RANGES) {
    const { points, profit } = await fetchPortfolioPnlHistory(range, 'nuvra');
    expect([points[0]?.value, points.at(-1)?.value]).toEqual([0, profit]);
  }
  await expect(fetchPortfolioPnlHistory('ALL', 'somebody-else')).rejects.toThrow(
    'Portfolio history unavailable (404)',
  );
});

test('the old curve stays while another period loads, and goes with its account or person', async () => {
  const app = await startTestApp();
  givePosition(app.sandbox, app.person.id);
  const initialProps = { range: '1W' as PnlHistoryRange, account: 'all' };
  const { result, rerender, signIn } = await renderAppHook(usePortfolioPnlHistory, { initialProps });
  const shown = () => result.current.data?.range;
  await waitFor(() => expect(shown()).toBe('1W'));

  rerender({ range: '1M', account: 'all' });
  expect(shown()).toBe('1W');
  await waitFor(() => expect(shown()).toBe('1M'));
  rerender({ range: '1M', account: 'nuvra' });
  expect(shown()).toBeUndefined();
  await waitFor(() => expect(shown()).toBe('1M'));

  app.sandbox.faults.add({ kind: 'error', path: /pnl-history/, times: 9 });
  await signIn('ben@example.com');
  expect(shown()).toBeUndefined();
});

test('the curve is kept on the device, and a damaged one is none', async () => {
  const app = await startTestApp();
  givePosition(app.sandbox, app.person.id);
  const request = { range: '1W' as const, account: 'all' };
  const { result } = await renderAppHook(() => ({
    history: usePortfolioPnlHistory(request).data,
    kept: useKeptPnlPoints(request),
  }));
  await waitFor(() => expect(result.current.history?.points.length).toBeGreaterThan(1));
  expect(result.current.kept).toEqual(result.current.history?.points);
  act(() => usePnlHistoryStore.getState().setSeries('all:1W', [{ time: 'damaged' }]));
  expect(result.current.kept).toEqual([]);
});
