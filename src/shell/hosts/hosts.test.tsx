import { expectConsole } from '@test/console';
import { act, render, renderHook } from '@testing-library/react';
import { captureHandledError } from '@/core/analytics';
import { late } from '@/ui/late';
import { markFirstScreenPainted, useSplashStore } from '../start/splashStore';
import { usePrefetchWhenIdle } from '../start/usePrefetchWhenIdle';
import { Hosts } from './Hosts';

jest.mock('@/core/analytics/errors/handledErrors');

const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
const offline = new Error('offline');

beforeEach(() => {
  jest.useFakeTimers();
  useSplashStore.setState({ isFirstScreenPainted: false });
});
afterEach(() => {
  jest.useRealTimers();
});

it('loads hosts after the first screen; one that fails leaves the others alone and comes back by itself', async () => {
  expectConsole(/offline/);
  const importSends = jest
    .fn(async () => ({ Host: () => 'sends ' }))
    .mockRejectedValueOnce(offline)
    .mockRejectedValueOnce(offline);
  const hosts = {
    sends: late(importSends, 'Host'),
    banner: late(async () => ({ Host: () => 'banner' }), 'Host'),
  };
  const { container } = render(<Hosts hosts={hosts} />);
  await pass(5000);
  expect(importSends).not.toHaveBeenCalled();

  act(markFirstScreenPainted);
  await pass(50);
  expect(container.textContent).toBe('banner');
  expect(captureHandledError).toHaveBeenCalledWith(offline, { location: 'host.sends', deduplicate: true });
  await pass(2000);
  await pass(3999);
  expect(importSends).toHaveBeenCalledTimes(2);
  await pass(1);
  expect(container.textContent).toBe('sends banner');
});

it('prefetches once the first screen stands, and goes on after a file that fails', async () => {
  const files = [jest.fn().mockRejectedValue(offline), jest.fn().mockResolvedValue({})];
  const calls = () => files.map(({ mock }) => mock.calls.length);
  const importFiles = async () => files;
  renderHook(() => usePrefetchWhenIdle(importFiles));
  await pass(5000);
  expect(calls()).toEqual([0, 0]);
  act(markFirstScreenPainted);
  await pass(2000);
  expect(calls()).toEqual([1, 1]);
});
