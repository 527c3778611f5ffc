import { act, renderHook } from '@testing-library/react';
import { useFeedRows } from './useFeedRows';

const idOf = (id: string) => id;

test('rows that somebody has touched stay, until they are back at the top', () => {
  const { result, rerender } = renderHook(
    ({ ids, zone }: { ids: string; zone: 0 | 1 | 2 }) =>
      useFeedRows([...ids], idOf, 'feed', { zone, isRefreshing: false }).rows.join(''),
    { initialProps: { ids: 'abc', zone: 0 } },
  );
  const show = (ids: string, zone: 0 | 1 | 2) => {
    act(() => rerender({ ids, zone }));
    return result.current;
  };
  expect(show('xabc', 0)).toBe('xabc');
  expect(show('xabc', 2)).toBe('xabc');
  expect(show('yxabc', 2)).toBe('xabc');
  expect(show('yxabc', 1)).toBe('xabc');
  expect(show('yxabc', 0)).toBe('yxabc');
  expect(show('zyxabc', 0)).toBe('yxabc');
});
