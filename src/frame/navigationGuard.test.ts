/*
 * Checks the navigation lock through the hook, with a fake router and fake timers. The lock is one
 * module variable, so separate hook instances share it, and each test has to leave it open for the
 * next one.
 */
import { renderHook } from '@testing-library/react';
import { useSimpleNavigationGuard } from './navigationGuard';

const mockRouter = { push: jest.fn(), replace: jest.fn(), navigate: jest.fn(), back: jest.fn() };
jest.mock('expo-router', () => ({ useRouter: () => mockRouter }));

beforeEach(() => {
  jest.useFakeTimers();
  jest.resetAllMocks();
});
afterEach(() => {
  // Pending release timers must fire before the clock turns real, or a held lock would carry over
  // into the next test.
  jest.runAllTimers();
  jest.useRealTimers();
});
const guard = (lockDuration?: number) =>
  renderHook(() => useSimpleNavigationGuard({ lockDuration })).result.current;

it('opens one screen for a double tap, whichever screens were tapped', () => {
  const [one, other] = [guard(), guard()];
  one.push('/account');
  expect(one.isNavigating()).toBe(true);
  jest.advanceTimersByTime(300);
  other.push('/connected-accounts');
  other.withNavigationGuard(mockRouter.back)();
  expect(mockRouter.push.mock.calls).toEqual([['/account']]);
  expect(mockRouter.back).not.toHaveBeenCalled();
  // 300 + 800 is 1100 ms, past the default lock of 1000.
  jest.advanceTimersByTime(800);
  other.back();
  expect(mockRouter.back).toHaveBeenCalledTimes(1);
});

it('holds the lock after a failure, which reaches nobody', () => {
  mockRouter.replace.mockImplementation(() => {
    throw new Error('no such screen');
  });
  const { replace, navigate } = guard(700);
  replace('/account');
  jest.advanceTimersByTime(699);
  navigate('/account');
  expect(mockRouter.navigate).not.toHaveBeenCalled();
  jest.advanceTimersByTime(1);
  navigate('/account');
  expect(mockRouter.navigate).toHaveBeenCalledTimes(1);
});

it('can be locked and freed by hand', () => {
  const { lockNavigation, unlockNavigation, isNavigating, back } = guard();
  lockNavigation();
  // A lock taken by hand sets no timer, so even a minute doesn't open it.
  jest.advanceTimersByTime(60_000);
  back();
  expect(mockRouter.back).not.toHaveBeenCalled();
  unlockNavigation();
  expect(isNavigating()).toBe(false);
});
