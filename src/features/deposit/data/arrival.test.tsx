import { QueryClientProvider } from '@tanstack/react-query';
import { startFastClock } from '@test/clock';
import { renderAppHook } from '@test/renderAppHook';
import { act, renderHook, waitFor } from '@testing-library/react';
import type { ReactNode } from 'react';
import { queryClient } from '@/core/query';
import type { DepositIntent } from '@/core/sdk/funding/depositIntent';
import { receiptOf, usdcIntent } from './deposit.fixture';
import { useCloseOnDepositArrival } from './useCloseOnDepositArrival';
import { useReceiveBalanceRefresh } from './useReceiveBalanceRefresh';

const HOUR = 3_600_000;
const at = (time: number) => ({ createdAt: new Date(time).toISOString() });
const arrived = (changes: Partial<DepositIntent> = {}) =>
  receiptOf({ status: 'completed', ...at(Date.now() + HOUR), ...changes });

interface WatchProps {
  intent: DepositIntent;
  transfers?: DepositIntent[];
  onClose?: () => void;
}

/** An address on screen, and how often the screen has closed. */
async function watchAddress(intent = usdcIntent) {
  startFastClock();
  const onClose = jest.fn();
  const view = await renderAppHook(
    (props: WatchProps) => useCloseOnDepositArrival(props.intent, props.transfers, props.onClose ?? onClose),
    { initialProps: { intent } as WatchProps, user: 'guest' },
  );
  return Object.assign(view, {
    onClose,
    see: (...transfers: DepositIntent[]) => view.rerender({ intent, transfers }),
  });
}

/** Longer than a close may take. */
const settle = () => act(() => new Promise((resolve) => setTimeout(resolve, 3000)));

test('an arrival closes the screen once, after the balances were refreshed', async () => {
  const { see, onClose } = await watchAddress();
  const refreshes = jest.spyOn(queryClient, 'invalidateQueries');
  see(arrived(), arrived({ id: 'receipt-2' }));
  await waitFor(() => expect(onClose).toHaveBeenCalledTimes(1));
  expect(refreshes.mock.calls.map(([filters]) => filters?.queryKey)).toContainEqual(['prediction-cash']);
  see(arrived());
  await settle();
  expect(onClose).toHaveBeenCalledTimes(1);
});

test.each<[string, Partial<DepositIntent>]>([
  ['of another person', { userId: 'eve' }],
  ['from another chain', { originChainId: '8453' }],
  ['of a token that differs in letter case', { originCurrency: usdcIntent.originCurrency.toLowerCase() }],
  ['into another account', { destinationAddress: `0x${'1'.repeat(40)}` }],
  ['that nobody shall be told of', { suppressCompletionNotice: true }],
  ['that failed', { status: 'failed' }],
  ['without a date', { createdAt: 'some day' }],
  ['from before', at(Date.now() - HOUR)],
])('a deposit %s leaves it open', async (_, changes) => {
  const { see, onClose } = await watchAddress();
  see(arrived(changes));
  await settle();
  expect(onClose).not.toHaveBeenCalled();
});

test('an older deposit counts when it was seen on its way', async () => {
  const { see, onClose } = await watchAddress();
  const older = at(Date.now() - HOUR);
  see(receiptOf(older));
  see(arrived({ ...older, destinationAddress: usdcIntent.destinationAddress.toLowerCase() }));
  await waitFor(() => expect(onClose).toHaveBeenCalledTimes(1));
});

test('a refresh that hangs holds nobody, and the latest action closes', async () => {
  const { see, onClose, rerender } = await watchAddress();
  jest.spyOn(queryClient, 'invalidateQueries').mockReturnValue(new Promise(() => undefined));
  const transfers = [arrived()];
  see(...transfers);
  const onCloseNow = jest.fn();
  rerender({ intent: usdcIntent, transfers, onClose: onCloseNow });
  expect(onCloseNow).not.toHaveBeenCalled();
  await waitFor(() => expect(onCloseNow).toHaveBeenCalledTimes(1));
  expect(onClose).not.toHaveBeenCalled();
});

test('another address ends a close that is under way', async () => {
  const { see, onClose, rerender } = await watchAddress();
  jest.spyOn(queryClient, 'invalidateQueries').mockReturnValue(new Promise(() => undefined));
  see(arrived());
  rerender({ intent: { ...usdcIntent, id: 'intent-2' }, transfers: [] });
  await settle();
  expect(onClose).not.toHaveBeenCalled();
});

test('while somebody waits, the balances are read again and again, but not in the background', async () => {
  jest.useFakeTimers({ doNotFake: ['queueMicrotask', 'nextTick', 'setImmediate'] });
  const invalidations = jest.spyOn(queryClient, 'invalidateQueries');
  const refreshes = () =>
    invalidations.mock.calls.filter(([filters]) => filters?.queryKey?.[0] === 'prediction-cash').length;
  const isHidden = jest.spyOn(document, 'visibilityState', 'get').mockReturnValue('visible');
  const turn = (state: DocumentVisibilityState) =>
    act(async () => {
      isHidden.mockReturnValue(state);
      document.dispatchEvent(new Event('visibilitychange'));
    });
  const wait = () => act(() => jest.advanceTimersByTimeAsync(15_000));
  const { rerender } = renderHook(useReceiveBalanceRefresh, { initialProps: true, wrapper: QueryProvider });
  expect(refreshes()).toBe(1);
  await wait();
  expect(refreshes()).toBe(2);
  await turn('hidden');
  await wait();
  expect(refreshes()).toBe(2);
  await turn('visible');
  expect(refreshes()).toBe(3);
  rerender(false);
  await wait();
  expect(refreshes()).toBe(3);
});

const QueryProvider = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);

afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});
