import { settleMarket } from '@sandbox/world/markets/world.ts';
import { giveCombo, type HeldCombo } from '@sandbox/world/venue/heldCombos.ts';
import { venueCashOf } from '@sandbox/world/venue/venueAccount.ts';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { act, waitFor } from '@testing-library/react';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import { queryClient } from '@/core/query';
import { mapComboPositions } from './comboPositions';
import { comboQueryKeys } from './comboQueryKeys';
import { getComboPositions } from './comboReads';
import { getNextComboActivityPage, useComboActivity } from './useComboActivity';
import { useComboPositions } from './useComboPositions';

test('a held combo runs until a pick is lost, and pays by itself once all have won', async () => {
  const { sandbox, person } = await startTestApp();
  const winning = giveCombo(sandbox, person.id, { picks: 3, shares: 20 });
  const losing = giveCombo(sandbox, person.id, { picks: 4, shares: 8.5 });
  const { result } = await renderAppHook(() => ({ held: useComboPositions(), feed: useComboActivity() }));
  const readRows = () => mapComboPositions(result.current.held.data?.positions ?? []);
  const refresh = () => act(() => queryClient.invalidateQueries({ queryKey: comboQueryKeys.positionsRoot }));
  const settle = ({ legs }: HeldCombo, place: number, isWon = true) => {
    const leg = legs[place];
    if (leg) settleMarket(sandbox, leg.market, isWon ? leg.outcome : leg.outcome === 0 ? 1 : 0);
  };

  await waitFor(() => expect(readRows()).toHaveLength(2));
  expect(readRows().find(({ id }) => id === winning.positionId)).toMatchObject({
    isCombo: true,
    status: 'open',
    comboStatus: 'OPEN',
    size: 20,
    comboPotentialPayout: 20,
    comboSharesBalance: '20',
    comboLegsTotal: 3,
    comboLegPositionIds: winning.legs.map(({ positionId }) => positionId),
    question: expect.stringMatching(/ \+ .* \+ 1 more$/),
  });

  settle(winning, 0);
  settle(losing, 3, false);
  await refresh();
  await waitFor(() => expect(readRows()).toMatchObject([{ id: winning.positionId, comboStatus: 'PARTIAL' }]));
  expect(readRows()[0]?.comboLegs?.map(({ status }) => status)).toEqual(['RESOLVED_WIN', 'OPEN', 'OPEN']);

  const { total: before } = venueCashOf(sandbox, person.id);
  settle(winning, 1);
  settle(winning, 2);
  await refresh();
  await waitFor(() => expect(readRows()).toEqual([]));
  expect(venueCashOf(sandbox, person.id).total - before).toBe(20_000_000n);
  await act(() => result.current.feed.fetchActivity());
  await waitFor(() =>
    expect(result.current.feed.activity[0]).toMatchObject({ eventKind: 'REDEEM', payoutUsdc: 20 }),
  );
});

test('a combo without its figures claims none', () => {
  const [row] = mapComboPositions([{ status: 'OPEN', sharesBalance: '10' }]);
  expect(row).toMatchObject({
    id: 'combo-0',
    question: 'Polymarket Combo',
    valueUnavailable: true,
    costUnavailable: true,
    curPrice: undefined,
    comboSellAvailable: false,
  });
});

test.each([
  [3, true, 3],
  [4, false, 0],
])('of %i picks, of which three are listed, a combo can be sold: %s', (legsTotal, canSell, named) => {
  const legs = ['1', '2', '3'].map((positionId) => ({ positionId }));
  const [row] = mapComboPositions([{ sharesBalance: '10', sellAvailable: true, legsTotal, legs }]);
  expect(row?.comboSellAvailable).toBe(canSell);
  expect(row?.comboLegPositionIds).toHaveLength(named);
});

test('combos that change places between two pages are all there, each once', async () => {
  const orders = [
    ['a', 'b', 'b', 'c'],
    ['a', 'b', 'd', 'c'],
    ['a', 'b', 'c', 'd'],
  ];
  await startTestApp();
  const pages = orders.flatMap((ids) => [ids.slice(0, 2), ids.slice(2)]);
  const read = jest.spyOn(getPredictionsClient(), 'getComboPositions').mockImplementation(async () => {
    const ids = pages.shift() ?? [];
    const positions = ids.map((comboPositionId) => ({ comboPositionId, sharesBalance: '10' }));
    return { positions, pagination: { hasMore: pages.length % 2 === 1 } };
  });
  const { positions } = await getComboPositions();
  read.mockRestore();
  expect(positions.map(({ comboPositionId }) => comboPositionId).sort()).toEqual(['a', 'b', 'c', 'd']);
});

test('the activity comes page by page, and nobody asks for it without an account', async () => {
  const app = await startTestApp();
  for (const picks of [2, 3, 4]) giveCombo(app.sandbox, app.person.id, { picks });
  const { result } = await renderAppHook(() => useComboActivity({ limit: 2, marketIds: ['', ''] }));
  await waitFor(() => expect(result.current.activity).toHaveLength(2));
  expect(result.current.hasMore).toBe(true);
  const serve = jest.spyOn(app.sandbox, 'fetch');
  // A list asks again and again while it nears its end.
  await act(() => Promise.all([1, 2, 3].map(() => result.current.fetchMore())));
  await waitFor(() => expect(new Set(result.current.activity.map(({ id }) => id)).size).toBe(3));
  const asked = serve.mock.calls.map(([request]) => (request as Request).url);
  expect(asked.filter((url) => /combos\/activity/.test(url))).toHaveLength(1);
  expect(result.current.hasMore).toBe(false);
  // No market named is no filter, so it is the same entry of the cache.
  const address = app.person.venue;
  expect(queryClient.getQueryData(comboQueryKeys.activity(address, { limit: 2 }))).toBeDefined();

  await app.signOut();
  await waitFor(() => expect(result.current).toMatchObject({ activity: [], isFetching: false }));
});

test.each([
  [{ hasMore: true, nextCursor: '', offset: 50, limit: 50 }, 100],
  [{ hasMore: true, nextCursor: 'c2', offset: 50, limit: 50 }, 'c2'],
  [{ hasMore: false, nextCursor: 'c2' }, undefined],
])('after the page %j comes %j', (pagination, next) => {
  expect(getNextComboActivityPage(pagination, 50)).toBe(next);
});
