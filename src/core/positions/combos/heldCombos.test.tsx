import { settleMarket } from '@sandbox/world/markets/world.ts';
import {
  cashInCombo,
  giveCombo,
  type HeldCombo,
  holdCombo,
  payWonCombos,
} from '@sandbox/world/venue/heldCombos.ts';
import { steerLists } from '@sandbox/world/venue/listings.ts';
import { venueCashOf } from '@sandbox/world/venue/venueAccount.ts';
import { startFastClock } from '@test/clock';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { act, waitFor } from '@testing-library/react';
import * as v from 'valibot';
import { polygonService } from '@/core/chains/evm/PolygonService';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import { queryClient } from '@/core/query';
import { ComboPositionsPage, mapComboPositions } from './comboPositions';
import { comboQueryKeys } from './comboQueryKeys';
import { getComboPositions } from './comboReads';
import { noteComboTrade } from './freshCombos';
import { getNextComboActivityPage, useComboActivity } from './useComboActivity';
import { useComboPositions } from './useComboPositions';

const LISTED_WITHIN_MS = 3 * 60_000;

test('a held combo runs until a pick is lost, and pays by itself some time after all have won', async () => {
  const clock = startFastClock();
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
  await waitFor(() =>
    expect(readRows()).toMatchObject([
      {
        ...{ status: 'resolved', comboStatus: 'RESOLVED_WIN', potentialPayout: 20, curPrice: 1 },
        comboSellAvailable: false,
      },
    ]),
  );
  expect(venueCashOf(sandbox, person.id).total).toBe(before);

  payWonCombos(sandbox, Number.POSITIVE_INFINITY);
  // The venue's own list goes on naming it.
  await refresh();
  await waitFor(() => expect(readRows()).toEqual([]));
  expect(venueCashOf(sandbox, person.id).total - before).toBe(20_000_000n);
  clock.skip(LISTED_WITHIN_MS);
  await act(() => result.current.feed.fetchActivity());
  await waitFor(() =>
    expect(result.current.feed.activity[0]).toMatchObject({ eventKind: 'REDEEM', payoutUsdc: 20 }),
  );
});

test.each([
  ['RESOLVED_PARTIAL', [], 4, ['RESOLVED_PARTIAL', 4]],
  ['REDEEMABLE', ['RESOLVED_WIN', 'RESOLVED_WIN'], null, ['RESOLVED_WIN', 10]],
  ['REDEEMABLE', ['RESOLVED_WIN', 'RESOLVED_PARTIAL'], 5, ['RESOLVED_PARTIAL', 5]],
  ['REDEEMABLE', ['RESOLVED_WIN', 'RESOLVED_LOSS'], 5, undefined],
  ['REDEEMABLE', [], 0, undefined],
])('a combo that is %s, with picks %j and worth %s, is paid out: %j', (status, ends, worth, expected) => {
  const legs = ends.map((end) => ({ status: end }));
  const record = { status, legs, currentValueUsdc: worth, sharesBalance: '10' };
  const { positions } = v.parse(ComboPositionsPage, { positions: [record], pagination: {} });
  const [row] = mapComboPositions(positions);
  expect(row && [row.comboStatus, row.comboPotentialPayout]).toEqual(expected);
});

test('what was just bought or sold is listed as the chain has it, before the venue’s list has heard', async () => {
  const clock = startFastClock();
  const { sandbox, person } = await startTestApp();
  const read = async () => {
    const { positions } = await getComboPositions({ address: person.venue });
    return mapComboPositions(positions).map(({ id, size, potentialPayout }) => [id, size, potentialPayout]);
  };
  const sold = giveCombo(sandbox, person.id, { picks: 2, shares: 20 });
  const [[, , worth = 0] = []] = await read();
  steerLists(sandbox, { lagMs: LISTED_WITHIN_MS });
  const { legs } = giveCombo(sandbox, 'somebody else', { picks: 3 });
  const bought = holdCombo(sandbox, person.id, legs, { shares: 8_000_000n, dollars: 4_000_000n });
  const sell = (shares: bigint) => cashInCombo(sandbox, sold, { kind: 'SELL', shares, dollars: 1n });

  sell(5_000_000n);
  noteComboTrade(sold.positionId);
  noteComboTrade(bought.positionId, {
    comboPositionId: bought.positionId,
    sharesBalance: '8',
    currentValueUsdc: 4,
  });
  expect(await read()).toEqual([
    [sold.positionId, 15, expect.closeTo(Number(worth) * 0.75, 1)],
    [bought.positionId, 8, 4],
  ]);
  sell(15_000_000n);
  expect(await read()).toEqual([[bought.positionId, 8, 4]]);

  clock.skip(LISTED_WITHIN_MS);
  holdCombo(sandbox, person.id, sold.legs, { shares: 6_000_000n, dollars: 3_000_000n });
  noteComboTrade(sold.positionId, {
    comboPositionId: sold.positionId,
    sharesBalance: '6',
    currentValueUsdc: 3,
  });
  const boughtAgain = [sold.positionId, 6, 3];
  expect(await read()).toContainEqual(boughtAgain);
  sandbox.faults.add({ kind: 'error', status: 429, path: /rpc\/polygon/, times: Number.POSITIVE_INFINITY });
  expect(await read()).toContainEqual(boughtAgain);
});

test('of combos that were paid long ago, the chain is not asked again', async () => {
  const { sandbox, person } = await startTestApp();
  const { legs } = giveCombo(sandbox, person.id, { picks: 2 });
  for (const { market, outcome } of legs) settleMarket(sandbox, market, outcome);
  payWonCombos(sandbox, Number.POSITIVE_INFINITY);
  jest.spyOn(sandbox, 'now').mockReturnValue(sandbox.now() + 2 * LISTED_WITHIN_MS);
  const look = jest.spyOn(polygonService, 'getOutcomeShares');
  const { positions } = await getComboPositions({ address: person.venue });
  expect([mapComboPositions(positions), look.mock.calls]).toEqual([[], []]);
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
