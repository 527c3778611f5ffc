import { renderHook } from '@testing-library/react';
import { useLaunchFlowEnvironmentStore } from '../launchFlowEnvironment';
import { useTrueSheetBackHandler } from './screenSheet';

const mockListeners = new Set<() => boolean>();
jest.mock('@/platform/backButton', () => ({
  subscribeToBackButton: (listener: () => boolean) => {
    mockListeners.add(listener);
    return () => mockListeners.delete(listener);
  },
}));
const pressBack = () => [...mockListeners].some((listener) => listener());
const shown = () => useLaunchFlowEnvironmentStore.getState().inlineSheets.size;

it('lets the back button close a screen’s own sheet while it is shown, and tells that it is', () => {
  const dismiss = jest.fn();
  const sheet = { current: { dismiss } };
  const changes = jest.fn();
  const stop = useLaunchFlowEnvironmentStore.subscribe(changes);
  const { result, unmount } = renderHook(() => useTrueSheetBackHandler(sheet));
  expect(pressBack()).toBe(false);
  result.current.onWillPresent();
  result.current.onDidPresent();
  expect([shown(), changes.mock.calls.length]).toEqual([1, 1]);
  expect(pressBack()).toBe(true);
  expect(dismiss).toHaveBeenCalledTimes(1);
  result.current.onDidDismiss();
  expect(pressBack()).toBe(false);

  result.current.onDidPresent();
  unmount();
  expect([shown(), mockListeners.size]).toEqual([0, 0]);
  stop();
});
