import { act, render, renderHook, screen } from '@testing-library/react';
import {
  useGlobalBottomObstructionOffset,
  useGlobalBottomObstructionStore,
  useRegisterGlobalBottomObstruction,
} from './bottomObstruction';
import { formatMarketCountdown } from './countdown/formatMarketCountdown';
import { MarketCountdown } from './countdown/MarketCountdown';
import { RoundRing } from './countdown/RoundRing';

afterEach(() => jest.useRealTimers());

test('surfaces at the lower edge add up, and leave nothing behind', () => {
  const sum = renderHook(useGlobalBottomObstructionOffset).result;
  const offsets = () => useGlobalBottomObstructionStore.getState().offsets;
  const dock = { owner: 'dock', enabled: true, height: 48, gap: 12 };
  const first = renderHook(useRegisterGlobalBottomObstruction, { initialProps: dock });
  const second = renderHook(() =>
    useRegisterGlobalBottomObstruction({ owner: 'bar', enabled: true, height: 40 }),
  );
  expect(sum.current).toBe(100);

  const before = offsets();
  act(() => useGlobalBottomObstructionStore.getState().setOffset('bar', 40));
  act(() => useGlobalBottomObstructionStore.getState().setOffset('below the edge', -5));
  expect(offsets()).toBe(before);

  first.rerender({ ...dock, owner: 'moved' });
  expect(offsets()).toEqual({ moved: 60, bar: 40 });
  first.rerender({ ...dock, enabled: false });
  expect(sum.current).toBe(40);
  second.unmount();
  expect(offsets()).toEqual({});
});

test.each([
  [-3, '00:00'],
  [Number.NaN, '00:00'],
  [59.9, '00:59'],
  [3600, '1:00:00'],
  [86_399, '23:59:59'],
  [86_400, '1d 0h'],
  [90_061, '1d 1h'],
])('%d seconds read %s', (seconds, text) => expect(formatMarketCountdown(seconds)).toBe(text));

test('a countdown stands still while it is not active, and catches up at once', () => {
  jest.useFakeTimers({ now: 0 });
  const countdown = (active: boolean) => <MarketCountdown endTime={10_000} active={active} showStatus />;
  const { container, rerender } = render(countdown(true));
  act(() => jest.advanceTimersByTime(2000));
  rerender(countdown(false));
  act(() => jest.advanceTimersByTime(8000));
  expect(container.textContent).toBe('Open00:08');
  rerender(countdown(true));
  expect(container.textContent).toBe('Ended00:00');
});

test('a ring fills from the round’s start to its end', () => {
  jest.useFakeTimers({ now: 2000 });
  const { container } = render(<RoundRing startMs={1000} endMs={5000} color="red" track="gray" />);
  const filled = () => {
    const arc = container.querySelectorAll('circle')[1];
    const read = (name: string) => Number.parseFloat(arc?.getAttribute(name) ?? '');
    return 1 - read('stroke-dashoffset') / read('stroke-dasharray');
  };
  expect(filled()).toBeCloseTo(0.25);
  act(() => jest.advanceTimersByTime(9000));
  expect(filled()).toBe(1);
  expect(screen.getByText('00:00')).toBeTruthy();
});
