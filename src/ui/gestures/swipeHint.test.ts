import { startFastClock } from '@test/clock';
import { act, renderHook, waitFor } from '@testing-library/react';
import { type SwipeHint, useSwipeHintAnimation } from './useSwipeHintAnimation';

const done: string[] = [];
const tell = (what: string) => () => void done.push(what);
const row = { openLeft: tell('left'), openRight: tell('right'), close: tell('close'), reset: tell('reset') };
const hint = (enabled: boolean): SwipeHint => ({
  enabled,
  swipeableRef: { current: row },
  mode: 'right',
  onComplete: tell('complete'),
});

test('a row uncovers its actions for a moment, once', async () => {
  startFastClock();
  const { rerender } = renderHook(useSwipeHintAnimation, { initialProps: hint(false) });
  // The device also has to say that things may move.
  await act(() => new Promise((resolve) => setTimeout(resolve, 3000)));
  expect(done).toEqual([]);
  rerender(hint(true));
  await waitFor(() => expect(done).toEqual(['right', 'close', 'complete']));
});
