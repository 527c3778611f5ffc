import { renderHook } from '@testing-library/react';
import { usePostImpressions } from './usePostImpressions';
import { SETTLE_MS } from './useVisiblePosts';

beforeEach(() => void jest.useFakeTimers());
afterEach(() => void jest.useRealTimers());

const SECOND = 1000 - SETTLE_MS;

interface Props {
  visible: string[];
  isActive?: boolean;
}

function start() {
  const seen: string[] = [];
  const { rerender, unmount } = renderHook(
    ({ visible, isActive = true }: Props) =>
      usePostImpressions(new Set(visible), {
        isActive,
        hasImpression: (id) => seen.includes(id),
        onImpression: (id) => seen.push(id),
      }),
    { initialProps: { visible: ['a', 'b'] } as Props },
  );
  return { seen, show: rerender, unmount };
}

test('a post counts once, after a second without a break on the page that is looked at', () => {
  const { seen, show } = start();
  jest.advanceTimersByTime(SECOND - 1);
  show({ visible: ['a'] });
  jest.advanceTimersByTime(1);
  expect(seen).toEqual(['a']);

  // Back again, it waits its whole second.
  show({ visible: ['a', 'b'] });
  jest.advanceTimersByTime(SECOND - 1);
  expect(seen).toEqual(['a']);
  show({ visible: ['a', 'b'], isActive: false });
  jest.advanceTimersByTime(SECOND);
  expect(seen).toEqual(['a']);
  show({ visible: ['a', 'b'] });
  jest.advanceTimersByTime(SECOND);
  expect(seen).toEqual(['a', 'b']);
  show({ visible: [] });
  show({ visible: ['a', 'b'] });
  jest.advanceTimersByTime(SECOND);
  expect(seen).toEqual(['a', 'b']);
});

test('nothing counts after the page is gone', () => {
  const { seen, unmount } = start();
  unmount();
  jest.advanceTimersByTime(SECOND);
  expect(seen).toEqual([]);
});
