/*
 * Runs both analytics hooks with tracking, identity and delivery mocked, and reads what they would
 * have sent from the mocks' calls. Visits are driven by the page's visibility and a fake clock,
 * screens by what the mocked router returns.
 */
import { act, renderHook } from '@testing-library/react';
import { usePathname, useSegments } from 'expo-router';
import { flushAnalytics } from '../delivery/deliveryQueue';
import { renewAnalyticsSession } from '../identity';
import { track } from '../track';
import { useAppSessionAnalytics } from './useAppSessionAnalytics';
import { useScreenAnalytics } from './useScreenAnalytics';

jest.mock('expo-router', () => ({ usePathname: jest.fn(), useSegments: jest.fn() }));
jest.mock('../track');
jest.mock('../identity');
jest.mock('../delivery/deliveryQueue');

/**
 * Moves the fake `Date.now()` too, which is what the hook measures an absence with.
 */
const minutes = (count: number) => jest.advanceTimersByTime(count * 60_000);
const sessions = () => jest.mocked(track).mock.calls.filter(([name]) => name === 'app_session_started');

function show(visible: boolean) {
  // The getter must change before the event is sent, so that a listener reading it sees the new
  // state.
  jest.spyOn(document, 'visibilityState', 'get').mockReturnValue(visible ? 'visible' : 'hidden');
  act(() => void document.dispatchEvent(new Event('visibilitychange')));
}

beforeEach(() => {
  jest.useFakeTimers();
  // The mocks are shared by the whole module, so calls left from one test would be counted in the
  // next.
  jest.clearAllMocks();
});
afterEach(() => jest.useRealTimers());

test('a visit begins once it is known who visits, and again after half an hour away', () => {
  const { rerender, unmount } = renderHook(useAppSessionAnalytics, { initialProps: 'loading' });
  rerender('checking');
  expect(sessions()).toHaveLength(0);
  rerender('guest');
  // The visit was already counted for "guest", so signing in during it starts no other.
  rerender('signed_in');
  expect(sessions()).toEqual([['app_session_started', { auth_state: 'guest', build_channel: 'embedded' }]]);
  expect(renewAnalyticsSession).not.toHaveBeenCalled();

  show(false);
  minutes(29);
  show(true);
  expect(sessions()).toHaveLength(1);
  show(false);
  // Exactly thirty minutes is enough. The earlier 29 do not add to it, since coming back clears
  // the time of leaving.
  minutes(30);
  show(true);
  expect(sessions()).toHaveLength(2);
  expect(renewAnalyticsSession).toHaveBeenCalledTimes(1);
  // At the start, and each time the person left or came back.
  expect(jest.mocked(flushAnalytics).mock.calls).toEqual(Array(5).fill([true]));
  // The listener goes with the hook, so hiding the page afterwards hands nothing over.
  unmount();
  show(false);
  expect(flushAnalytics).toHaveBeenCalledTimes(5);
});

test('screens are told apart by their path and reported by their template', () => {
  const visit = (path: string, segments: string[]) => {
    jest.mocked(usePathname).mockReturnValue(path);
    jest.mocked(useSegments).mockReturnValue(segments as ReturnType<typeof useSegments>);
  };
  visit('/feed', ['(tabs)', 'feed']);
  const { rerender } = renderHook(() => useScreenAnalytics());
  // The repeated "1" renders again on the same path and adds no event, so four renders give three
  // events.
  for (const id of ['1', '1', '2']) {
    visit(`/market/${id}`, ['market', '[id]']);
    rerender();
  }
  expect(jest.mocked(track).mock.calls.map(([, properties]) => properties)).toEqual([
    { route: '/feed', feature: 'feed', previous_route: null },
    { route: '/market/:id', feature: 'trade', previous_route: '/feed' },
    { route: '/market/:id', feature: 'trade', previous_route: '/market/:id' },
  ]);
});
