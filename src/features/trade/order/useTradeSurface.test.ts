import { act, renderHook } from '@testing-library/react';
import { useTradeSurface } from './useTradeSurface';

const mockScreen = { isFocused: true };
jest.mock('expo-router', () => ({ useIsFocused: () => mockScreen.isFocused }));

function show(isFocused = true) {
  mockScreen.isFocused = isFocused;
  const closeSurface = jest.fn();
  return { closeSurface, ...renderHook(() => useTradeSurface(closeSurface)) };
}

test('two slides in one frame are one submission, and none follows the closing', async () => {
  const { result } = show();
  const work = jest.fn(async () => undefined);
  const { submit, close } = result.current;
  await act(() => Promise.all([submit(work), submit(work)]));
  expect(work).toHaveBeenCalledTimes(1);
  await act(() => submit(work));
  await act(() => {
    close();
    return submit(work);
  });
  expect(work).toHaveBeenCalledTimes(2);
});

test('a covered modal closes when it is in front again, once', () => {
  const { result, rerender, closeSurface } = show(false);
  act(() => result.current.close());
  expect(closeSurface).not.toHaveBeenCalled();
  mockScreen.isFocused = true;
  rerender();
  act(() => result.current.close());
  rerender();
  expect(closeSurface).toHaveBeenCalledTimes(1);
});

test('a modal that has gone closes nothing', () => {
  const { result, unmount, closeSurface } = show();
  unmount();
  act(() => result.current.close());
  expect(closeSurface).not.toHaveBeenCalled();
});
