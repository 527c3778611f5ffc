/*
 * Checks the account records first as plain values, then as they live in the query cache and the
 * runtime store. The first group builds and merges records without either. The second seeds three
 * activity queries before each test, sends pushes through the real functions and looks at who
 * received them. The query client and the store are shared by its tests, so both are emptied after
 * each one. Time matters in the test with late answers, where pushes have to fall between question
 * and answer.
 */
import type { InfoClient } from '@nktkas/hyperliquid';
import { QueryClient } from '@tanstack/react-query';
import {
  createUserActivityState,
  mergeUserFills,
  type OpenOrder,
  selectUserActivityOpenOrders,
  type UserActivityState,
  type UserFill,
} from './activityState';
import { userActivityStateQueryKey, userPerpsStateQueryKey, userSpotStateQueryKey } from './keys';
import {
  type ClearinghouseState,
  createUserPerpsState,
  selectMergedClearinghouseState,
  type UserPerpsState,
} from './perpsState';
import {
  applyUserFillsRealtimeUpdate,
  applyUserOpenOrdersRealtimeUpdate,
  applyUserPerpsStateRealtimeUpdate,
  applyUserSpotStateRealtimeUpdate,
} from './pushes';
import { refreshHyperliquidScopes } from './refreshScopes';
import { useHyperliquidRuntimeStore } from './runtimeStore';
import { bootstrapUserActivityState, bootstrapUserSpotState } from './snapshots';
import { createUserSpotState } from './spotState';
import { normalizeTwapStates } from './twapStates';

/**
 * In normalized form, since it also serves as the key into the store's `users`.
 */
const user = '0xabc';
/**
 * The cast allows an order of only these fields, and one without an id.
 */
const order = (oid?: number, sz = '1') => ({ oid, sz, coin: 'BTC' }) as OpenOrder;
const fill = (tid: number | undefined, time: number, px = '1') => ({ tid, time, px }) as UserFill;
/** The size of each position tells them apart. */
const margin = (withdrawable: string, ...sizes: string[]): ClearinghouseState => ({
  withdrawable,
  assetPositions: sizes.map((szi) => ({ position: { szi } })),
});

describe('the records', () => {
  test('a perps update replaces the dexes that it names and keeps the others, of the same user only', () => {
    // Differently written names must come to the same thing: `Main` and the empty name are both
    // the main dex, and ` XYZ ` is `xyz`.
    const previousState = createUserPerpsState({
      user: ' 0xABC ',
      requestedDexNames: ['Main', 'zed'],
      dexStates: [
        { dex: '', state: margin('1', '1.5') },
        { dex: ' XYZ ', state: margin('2', '2.5') },
      ],
    });
    const dexStates = [{ dex: 'main', state: margin('3', '3.5') }];
    const perps = createUserPerpsState({ user, dexStates, previousState });

    // `zed` was only asked for and has no state, yet it stays listed.
    expect(perps.dexNames).toEqual(['xyz', 'zed']);
    // The withdrawable sum is the main dex's new 3, not 3 + 2. Positions follow with the main dex
    // first: 3.5, then 2.5 from the untouched `xyz`.
    expect(selectMergedClearinghouseState(perps)).toEqual(margin('3', '3.5', '2.5'));
    // An empty list means no extra dexes, whereas leaving it out means all known ones.
    expect(selectMergedClearinghouseState(perps, [])).toEqual(margin('3', '3.5'));
    // The previous record belongs to another user, so none of its dexes are carried over.
    expect(createUserPerpsState({ user: '0xdef', dexStates, previousState }).dexNames).toEqual([]);
    const withoutMain = createUserPerpsState({ user, dexStates: [{ dex: 'xyz', state: margin('2') }] });
    // Positions on `xyz` alone make no merged state, because its margin has to come from the main
    // dex.
    expect(selectMergedClearinghouseState(withoutMain)).toBeUndefined();
  });

  test('spot balances are sorted into coins, live shares and settled shares', () => {
    const spot = createUserSpotState({
      user,
      spotState: {
        balances: [
          { coin: 'usdc', token: 0, total: '12.5', hold: '2', entryNtl: 'x' },
          { coin: '+121', total: '3', hold: '4', entryNtl: '1.5' },
          { coin: 'o42', total: '7', hold: '0', entryNtl: '0' },
        ],
      },
    });
    // Filed under the upper-case coin. Available is 12.5 - 2 = 10.5, and an entry value that is no
    // number counts as 0.
    expect(spot.balancesByCoin).toEqual({
      USDC: { coin: 'usdc', token: 0, total: 12.5, hold: 2, available: 10.5, entryNtl: 0 },
    });
    // 121 splits into outcome 12 and side 1, which is NO; the asset id is 100,000,000 + 121.
    // Available is 3 - 4 = -1 and isn't raised to zero.
    expect(spot.hip4BalancesByEncoding[121]).toMatchObject({
      coin: '+121',
      available: -1,
      outcomeId: 12,
      side: 'NO',
      assetId: 100_000_121,
    });
    // The prefix `o` marks a settled share, and the whole number after it is the outcome.
    expect(spot.settledHip4BalancesByOutcome[42]).toMatchObject({ outcomeId: 42, total: 7 });
  });

  test('an order id repeats between dexes, but not within one', () => {
    // Id 0 comes twice, to show that it counts as an id; the two orders without one must not be
    // taken for the same.
    const openOrders = [order(0), order(), order(), order(0, '9')];
    const previousState = createUserActivityState({ user, openOrders });
    // With no extra dex to merge, the given array itself is kept, duplicates and all.
    expect(previousState.openOrders).toBe(openOrders);

    const activity = createUserActivityState({
      user,
      previousState,
      openOrdersByDex: { XYZ: [order(0, '5')] },
    });
    // Within the main dex the later order 0, of size 9, takes the first one's place. The order 0
    // of `xyz` is a different order and follows at the end.
    expect(activity.openOrders).toEqual([order(0, '9'), order(), order(), order(0, '5')]);
    expect(selectUserActivityOpenOrders(activity, [])).toEqual([order(0, '9'), order(), order()]);
  });

  test('fills: the known one stays, nameless ones go, and the newest 200 are kept', () => {
    // Fill 1 keeps its old price of 1 although the new list says 2. Id 0 is valid, and the newest
    // fill comes first.
    expect(mergeUserFills([fill(1, 5), fill(undefined, 9)], [fill(1, 5, '2'), fill(0, 6)])).toEqual([
      fill(0, 6),
      fill(1, 5),
    ]);
    // Known fills that are no list count as none.
    const many = mergeUserFills(
      'damaged',
      Array.from({ length: 250 }, (_, tid) => fill(tid, tid)),
    );
    // Times run from 0 to 249, so the newest 200 are 249 down to 50.
    expect([many.length, many[0]?.tid, many.at(-1)?.tid]).toEqual([200, 249, 50]);
  });

  test('TWAP states without a coin or a size are dropped', () => {
    const states = [
      [1, { coin: 'BTC', sz: '2', executedSz: '2', side: 'A', minutes: 30, reduceOnly: 'true' }],
      [2, { coin: 'ETH', sz: '2', executedSz: '1', side: 'B' }],
      [3, { coin: 'ETH', sz: '0' }],
      [4, { sz: '1' }],
      [5, { coin: 'ETH', sz: '1' }, 'third'],
      null,
    ];
    // Two of five entries are left, and the match checks the length too. Executed 2 of 2 is
    // completed, 1 of 2 is running. The text `true` is no boolean and gives false.
    expect(normalizeTwapStates(states, ' xyz ')).toMatchObject([
      {
        id: 'xyz:BTC:1',
        dex: 'xyz',
        side: 'short',
        status: 'completed',
        durationMinutes: 30,
        reduceOnly: false,
      },
      { id: 'xyz:ETH:2', side: 'long', status: 'running', executedNotional: 0 },
    ]);
    expect(normalizeTwapStates(states)[0]).toMatchObject({ id: 'main:BTC:1', dex: undefined });
    expect(normalizeTwapStates({})).toEqual([]);
  });
});

describe('the cache', () => {
  const queryClient = new QueryClient();
  // Written in capitals on purpose: the pushes must still find the entries of `0xabc`.
  const push = { queryClient, userAddress: '0xABC' };
  const activityOf = (address: string, dexes?: string[]) =>
    queryClient.getQueryData<UserActivityState>(userActivityStateQueryKey(address, dexes));
  const runtime = () => useHyperliquidRuntimeStore.getState().users[user];

  // Two queries of one user, without and with an extra dex, and one of somebody else. The store is
  // not seeded, so whatever it holds in a test came through a push or a snapshot.
  beforeEach(() => {
    for (const [address, dexes] of [
      [user, []],
      [user, [' XYZ', 'main']],
      ['0xdef', []],
    ] as const) {
      const activity = createUserActivityState({
        user: address,
        requestedDexNames: dexes,
        openOrders: [order(1)],
        fills: [fill(1, 1)],
      });
      queryClient.setQueryData(userActivityStateQueryKey(address, dexes), activity);
    }
  });
  // Entries left in either place would become the base of the next test's records.
  afterEach(() => {
    queryClient.clear();
    useHyperliquidRuntimeStore.getState().reset();
  });

  test('the orders of an extra dex reach only the queries that asked for it', () => {
    applyUserOpenOrdersRealtimeUpdate({ ...push, dex: 'XYZ', orders: [order(7)] });
    expect(activityOf(user)?.openOrders).toEqual([order(1)]);
    expect(activityOf(user, ['xyz'])?.openOrders).toEqual([order(1), order(7)]);

    // An empty list is news as well: it clears the main dex's orders and leaves those of `xyz`.
    applyUserOpenOrdersRealtimeUpdate({ ...push, dex: '', orders: [] });
    expect(activityOf(user)?.openOrders).toEqual([]);
    expect(activityOf(user, ['xyz'])?.openOrders).toEqual([order(7)]);
    // Order 7 was put there by the first push, though the query without `xyz` never got it.
    expect(runtime()?.activity?.openOrders).toEqual([order(7)]);
    expect(activityOf('0xdef')?.openOrders).toEqual([order(1)]);
  });

  test('fills are added for their user, and a perps push leaves the activity alone', () => {
    queryClient.setQueryData(
      userPerpsStateQueryKey(user),
      createUserPerpsState({ user, dexStates: [{ dex: 'zed', state: margin('1') }] }),
    );
    applyUserFillsRealtimeUpdate({ ...push, fills: [fill(2, 2)] });
    applyUserPerpsStateRealtimeUpdate({ ...push, statesByDex: { '': margin('2'), xyz: margin('3') } });

    // The store has order 1 only because the fills push took a cached query as its base.
    for (const activity of [runtime()?.activity, activityOf(user), activityOf(user, ['xyz'])]) {
      expect(activity).toMatchObject({ fills: [fill(2, 2), fill(1, 1)], openOrders: [order(1)] });
    }
    expect(activityOf('0xdef')?.fills).toHaveLength(1);
    // The empty name is stored as `main`, and `zed`, which the push doesn't mention, keeps its
    // state.
    expect(queryClient.getQueryData<UserPerpsState>(userPerpsStateQueryKey(user))?.statesByDex).toEqual({
      main: margin('2'),
      xyz: margin('3'),
      zed: margin('1'),
    });
  });

  test('what is pushed while an answer is on its way is not taken back by it', async () => {
    const spotState = (total: string) => ({ balances: [{ coin: 'USDC', total, hold: '0' }] });
    // Holds all answers back until the pushes are in.
    const read = Promise.withResolvers<void>();
    const late = <Answer>(answer: Answer) => read.promise.then(() => answer);
    const client = {
      spotClearinghouseState: () => late(spotState('100')),
      frontendOpenOrders: () => late([order(1), order(2)]),
      userFills: () => late([fill(1, 1)]),
      historicalOrders: () => late([]),
    } as unknown as InfoClient;
    const answers = [bootstrapUserSpotState, bootstrapUserActivityState].map((ask) => ask({ user, client }));
    // Sets the pushes apart in time from the questions, since what is laid over an answer is
    // chosen by when it was asked for.
    await new Promise((resolve) => setTimeout(resolve, 5));
    applyUserSpotStateRealtimeUpdate({ ...push, spotState: spotState('20') });
    applyUserOpenOrdersRealtimeUpdate({ ...push, orders: [order(2)] });
    applyUserFillsRealtimeUpdate({ ...push, fills: [fill(2, 2)] });
    // Somebody else's is no news of this account.
    applyUserOpenOrdersRealtimeUpdate({ ...push, userAddress: '0xdef', orders: [] });
    read.resolve();

    const spot = { balancesByCoin: { USDC: { total: 20 } } };
    const activity = { openOrders: [order(2)], fills: [fill(2, 2), fill(1, 1)] };
    // The balance is the pushed 20, not 100, and order 1 is gone. Fills are joined instead: the
    // pushed one and the one from the answer.
    expect(await Promise.all(answers)).toMatchObject([spot, activity]);
    expect(runtime()).toMatchObject({ spot, activity });
    // What is asked for later knows better.
    await new Promise((resolve) => setTimeout(resolve, 5));
    // The held answers are free by now, so this one comes at once. It was asked for after the
    // push, and so its 100 stands.
    expect(await bootstrapUserSpotState({ user, client })).toMatchObject({
      balancesByCoin: { USDC: { total: 100 } },
    });
  });

  test('a refresh reaches every dex list of the user, but only the current network', async () => {
    for (const network of ['mainnet', 'testnet'])
      queryClient.setQueryData(userSpotStateQueryKey(user, network), {});
    // Without a user nothing may be invalidated; the list below would show it.
    await refreshHyperliquidScopes({ queryClient, user: null, scopes: ['activity'] });
    await refreshHyperliquidScopes({ queryClient, user: '0xABC', scopes: ['spot', 'activity', 'spot'] });

    // No screen watches these queries, so they are marked but not read again, and the mark can be
    // checked.
    const invalidated = queryClient
      .getQueryCache()
      .findAll({ predicate: (query) => query.state.isInvalidated });
    // The first two key parts are left out. `testnet` and `0xdef` are missing, and the dex list
    // `xyz` was reached through its user.
    expect(invalidated.map((query) => query.queryKey.slice(2))).toEqual([
      ['userActivityState', user],
      ['userActivityState', user, 'xyz'],
      ['userSpotState', user, 'mainnet'],
    ]);
  });
});
