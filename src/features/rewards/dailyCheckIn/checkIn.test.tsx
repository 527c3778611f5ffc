import { checkInsOf, giveStreak } from '@sandbox/world/season/checkIns.ts';
import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { act, cleanup, renderHook, waitFor } from '@testing-library/react';
import { queryClient } from '@/core/query';
import { type GamificationContextValue, useGamification } from '../GamificationProvider';
import { gamificationKeys } from '../gamificationQueries';
import { type CheckInOptions, useGamificationStore } from '../gamificationStore';
import { seasonXpBalance } from '../season/season.fixture';
import type { SeasonXpBalance } from '../season/seasonXp';
import { useAutomaticCheckIn } from './automaticCheckIn';
import { useDailyCheckInModalStore } from './checkInModalStore';
import type { DailyCheckInResult } from './seasonDailyCheckIn';
import { useGamificationPreferencesStore } from './silentCheckInStore';
import { useAutomaticDailyCheckIn } from './useAutomaticDailyCheckIn';
import { getUtcDay } from './utcDay';

const CHECK_IN = '/api/xp/check-in';
const sdk = { getConfig: () => ({ baseUrl: 'http://localhost:8787/api' }) };
const checkIn = (options?: object) => useGamificationStore.getState().checkIn(options);
const cached = (userId: string) =>
  queryClient.getQueryData<SeasonXpBalance>(gamificationKeys.seasonXp(userId));

const season = {
  xp: 145,
  weight: 145,
  tier: 'bronze',
  nextTier: 'silver',
  xpToNextTier: 345,
  progressToNextTier: 0.3,
};
const modal = {
  shouldShow: true,
  title: 'Hello',
  season,
  streak: { current: 3.7, previous: 2, increased: true },
};

afterEach(() => jest.restoreAllMocks());

let shown: GamificationContextValue;
function Probe() {
  shown = useGamification((value) => value);
  return null;
}

describe('the action', () => {
  async function start(data?: object) {
    const { sandbox, person, ...app } = await startTestApp();
    const { id } = person;
    useGamificationStore.getState().setSdk(sdk);
    queryClient.setQueryData(gamificationKeys.seasonXp(id), seasonXpBalance());
    if (data)
      sandbox.faults.add({ kind: 'error', path: CHECK_IN, status: 200, body: { success: true, data } });
    return { ...app, id, sandbox };
  }

  test('shows the day as claimed at once, then the reward', async () => {
    const { id } = await start({ awarded: true, modal });
    const onResult = jest.fn(() => expect(cached(id)?.xp).toBe(145));
    expect(await checkIn({ userId: id, onResult })).toBe(true);
    expect(onResult).toHaveBeenCalledTimes(1);
    expect(cached(id)).toMatchObject({
      ...season,
      dailyCheckIn: { claimedToday: true, currentStreak: 3, lastClaimedDayKey: getUtcDay() },
    });
    expect(useDailyCheckInModalStore.getState()).toMatchObject({ isVisible: true, payload: modal });
    // Nobody's balance is made up.
    await checkIn({ userId: 'somebody else' });
    expect(cached('somebody else')).toBeUndefined();
  });

  test.each([
    ['a day that was claimed before', { awarded: false, modal }, {}, modal],
    ['a silent one', { awarded: true, modal }, { silent: true }, null],
    ['an answer without a reward to show', { awarded: true }, {}, null],
    ['a result that nobody waits for any more', { awarded: true, modal }, { isCurrent: () => false }, null],
  ])('%s', async (_what, data, options, payload) => {
    const { id } = await start(data);
    expect(await checkIn({ userId: id, ...options })).toBe(data.awarded && 'silent' in options);
    expect(useDailyCheckInModalStore.getState().payload).toEqual(payload);
    expect(cached(id)?.dailyCheckIn.claimedToday).toBe('silent' in options);
  });

  test('what comes back after a sign-out reaches nobody', async () => {
    const { id, sandbox, signOut, signIn } = await start();
    giveStreak(sandbox, id, 0);
    sandbox.faults.add({ kind: 'late', path: CHECK_IN, delayMs: 300 });
    const result = checkIn({ userId: id });
    await signOut();
    await signIn();
    expect(await result).toBe(false);
    expect(useDailyCheckInModalStore.getState().payload).toBeNull();
    expect(cached(id)).toBeUndefined();
  });
});

describe('the automatic one', () => {
  afterEach(() => {
    cleanup();
    useGamificationStore.setState(useGamificationStore.getInitialState());
    useAutomaticCheckIn.setState(useAutomaticCheckIn.getInitialState());
    useGamificationPreferencesStore.getState().setDailyCheckInSilent(false);
  });

  /** Runs it over a store whose check-ins end as the test says. */
  function start() {
    const ends: ((result?: Partial<DailyCheckInResult>) => Promise<void>)[] = [];
    const checkIn = ({ onResult }: CheckInOptions = {}) =>
      new Promise<boolean>((resolve) => {
        ends.push((result) =>
          act(async () => {
            if (result) onResult?.({ awarded: true, modal, ...result });
            resolve(result?.awarded ?? false);
          }),
        );
      });
    useGamificationStore.setState({ checkIn });
    useGamificationPreferencesStore.getState().setHasHydrated(true);
    const inputs = { userId: 'ada', day: '2026-03-01', isLoading: false, isNeeded: true, loadedAt: 1 };
    const view = renderHook(useAutomaticDailyCheckIn, { initialProps: inputs });
    const change = (changes: Partial<typeof inputs>) => view.rerender(Object.assign(inputs, changes));
    return { ...view, ends, change };
  }
  const state = () => useAutomaticCheckIn.getState();

  test('a failed one is no endless loop, but every newer balance is another chance', async () => {
    const { ends, change, result } = start();
    expect(state().isRunning).toBe(true);
    await ends[0]?.();
    expect(result.current).toEqual({
      isAutoCheckingIn: false,
      autoCheckInOutcome: { userId: 'ada', day: '2026-03-01', modal: null },
    });
    expect(state()).toEqual({ isRunning: false, reward: null });
    change({});
    expect(ends).toHaveLength(1);
    change({ loadedAt: 2 });
    expect(ends).toHaveLength(2);
    await ends[1]?.({});
    expect(state()).toEqual({ isRunning: false, reward: modal });
  });

  test('a day is claimed once, even if the balance goes on denying it, and the next day anew', async () => {
    const { ends, change } = start();
    await ends[0]?.({ awarded: false });
    change({ loadedAt: 2 });
    expect(ends).toHaveLength(1);
    change({ day: '2026-03-02' });
    expect(ends).toHaveLength(2);
  });

  test('nobody gets the last person’s reward, nor waits for it', async () => {
    const { ends, change, result } = start();
    change({ userId: '', isNeeded: false });
    await ends[0]?.({});
    expect(result.current).toEqual({ isAutoCheckingIn: false, autoCheckInOutcome: null });
    expect(state()).toEqual({ isRunning: false, reward: null });
  });

  test('who wants it silent is checked in all the same, and is shown nothing later either', async () => {
    const { ends } = start();
    act(() => useGamificationPreferencesStore.getState().setDailyCheckInSilent(true));
    await ends[0]?.({});
    expect(state()).toEqual({ isRunning: false, reward: null });
  });
});

test('the app checks in whoever comes back, once; a press that fails says so, unless the day turns out claimed', async () => {
  const { sandbox, person } = await startTestApp();
  giveStreak(sandbox, person.id, 4);
  const posts = jest.spyOn(sandbox.app, 'fetch');
  const sent = () => posts.mock.calls.filter(([request]) => request.url.endsWith(CHECK_IN)).length;
  await renderApp(<Probe />);
  await waitFor(() => expect(shown.autoCheckInOutcome?.modal?.streak?.current).toBe(5));
  expect(shown.seasonXpBalance?.dailyCheckIn).toMatchObject({ claimedToday: true, currentStreak: 5 });
  act(() => shown.refreshRewardsData());
  await waitFor(() => expect(shown.seasonXpEvents[0]?.actionType).toBe('daily_check_in'));
  expect(sent()).toBe(1);

  giveStreak(sandbox, person.id, 5);
  sandbox.faults.add({ kind: 'error', path: CHECK_IN, status: 503 });
  await expect(shown.checkIn()).rejects.toThrow();
  sandbox.faults.add({ kind: 'lose-answer', path: CHECK_IN });
  expect(await shown.checkIn()).toBe(false);
  expect(checkInsOf(sandbox, person.id)).toMatchObject({ isClaimed: true, streak: 6 });
});

test.each([
  ['check-in', CHECK_IN],
  ['balance', '/api/xp/me'],
])('after a failure of the %s, an app that stays open checks in all the same', async (_, path) => {
  const { sandbox, person } = await startTestApp();
  giveStreak(sandbox, person.id, 4);
  sandbox.faults.add({ kind: 'error', path, status: 404 });
  const wait = globalThis.setInterval;
  jest.spyOn(globalThis, 'setInterval').mockImplementation((work, ms) => wait(work, Number(ms) / 100));
  await renderApp(<Probe />);
  await waitFor(() => expect(checkInsOf(sandbox, person.id)).toMatchObject({ isClaimed: true, streak: 5 }), {
    timeout: 4000,
  });
});

test('a check-in that is refused time and again is asked for ever less often', async () => {
  const { sandbox, person } = await startTestApp();
  giveStreak(sandbox, person.id, 4);
  sandbox.faults.add({ kind: 'error', path: CHECK_IN, status: 409, times: Number.POSITIVE_INFINITY });
  const pauses = new Set<number>();
  const wait = globalThis.setInterval;
  jest.spyOn(globalThis, 'setInterval').mockImplementation((work, ms) => {
    pauses.add(Number(ms));
    return wait(work, Number(ms) / 200);
  });
  await renderApp(<Probe />);
  await waitFor(() => expect([...pauses]).toEqual(expect.arrayContaining([60_000, 180_000])), {
    timeout: 4000,
  });
});
