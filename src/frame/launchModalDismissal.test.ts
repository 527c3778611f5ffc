import { renderHook } from '@testing-library/react';
import { useLaunchModalDismissal } from './launchModalDismissal';

const frames = () => new Promise((resolve) => setTimeout(resolve, 60));

test('every closing is reported once, whether the platform reports it or not', async () => {
  const onDismiss = jest.fn();
  const { result, rerender } = renderHook((visible: boolean) => useLaunchModalDismissal(visible, onDismiss), {
    initialProps: false,
  });
  await frames();
  expect(onDismiss).not.toHaveBeenCalled();

  rerender(true);
  rerender(false);
  await frames();
  result.current.onDismiss?.();
  expect(onDismiss).toHaveBeenCalledTimes(1);

  // Shown again before the frame: it never left.
  rerender(true);
  rerender(false);
  rerender(true);
  await frames();
  expect(onDismiss).toHaveBeenCalledTimes(1);
});
