import { act, renderHook } from '@testing-library/react';
import { AccessibilityInfo } from 'react-native';
import { staggerDelay } from './motionTokens';
import { useReducedMotionPreference } from './reducedMotion';

it('starts the items of a list one after the other, from the fifth on together', () => {
  expect([0, 1, 2, 3, 4, 5].map(staggerDelay)).toEqual([0, 40, 80, 120, 160, 160]);
});

/** The device: one query that is answered when the test says so, and its change events. */
function connectDevice() {
  const device = {
    answer: (_isReduced: boolean) => {},
    change: (_isReduced: boolean) => {},
    remove: jest.fn(),
  };
  const ask = jest.spyOn(AccessibilityInfo, 'isReduceMotionEnabled').mockImplementation(
    () =>
      new Promise((resolve) => {
        device.answer = resolve;
      }),
  );
  const subscribe = jest
    .spyOn(AccessibilityInfo, 'addEventListener')
    .mockImplementation((_event, handler) => {
      device.change = handler as (isReduced: boolean) => void;
      return { remove: device.remove } as unknown as ReturnType<typeof AccessibilityInfo.addEventListener>;
    });
  return Object.assign(device, { ask, subscribe });
}

describe('useReducedMotionPreference', () => {
  it('counts as on until the device answers, asks once for everybody, and believes the newest word', async () => {
    const device = connectDevice();
    const first = renderHook(useReducedMotionPreference);
    const second = renderHook(useReducedMotionPreference);
    expect([first.result.current, second.result.current]).toEqual([true, true]);
    await act(async () => device.answer(false));
    expect([first.result.current, second.result.current]).toEqual([false, false]);
    expect([device.ask.mock.calls.length, device.subscribe.mock.calls.length]).toEqual([1, 1]);

    first.unmount();
    expect(device.remove).not.toHaveBeenCalled();
    second.unmount();
    expect(device.remove).toHaveBeenCalledTimes(1);

    // The next one starts from the last answer and asks again; a change overtakes the answer.
    const third = renderHook(useReducedMotionPreference);
    expect(third.result.current).toBe(false);
    expect(device.ask).toHaveBeenCalledTimes(2);
    await act(async () => device.change(true));
    await act(async () => device.answer(false));
    expect(third.result.current).toBe(true);
  });
});
