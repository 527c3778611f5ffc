import { act, render } from '@testing-library/react';
import { usePathname } from 'expo-router';
import { clearAfterSignOut } from '@/core/signOut';
import {
  clearBridge,
  startBridge,
  updateBridgeStatus,
  updateBridgeStatusForTransaction,
  useBridgeStatusStore,
} from '@/features/transfers/bridge/bridgeStatusStore';
import { dismissAllSheets } from '@/frame/sheets/presentSheet';
import type { ToastAction } from '@/ui/feedback/CustomToast';
import { dismissToast, showInToastLayer } from '@/ui/feedback/toastLayer';
import { GlobalBridgeStatusWidget } from './GlobalBridgeStatusWidget';

jest.mock('expo-router', () => ({ usePathname: jest.fn() }));
jest.mock('@/ui/feedback/toastLayer', () => ({ showInToastLayer: jest.fn(), dismissToast: jest.fn() }));
jest.mock('@/frame/sheets/presentSheet', () => ({ dismissAllSheets: jest.fn(async () => undefined) }));

const sample = { status: 'pending', amount: '25', fromToken: 'Cash', toToken: 'USDC' };
const start = (id: string) => act(() => startBridge({ ...sample, id }));
const update = (status: string) => act(() => updateBridgeStatus(status));
const pass = (ms: number) => act(() => jest.advanceTimersByTime(ms));
const activeId = () => useBridgeStatusStore.getState().activeTransaction?.id;
const toasts = () =>
  jest.mocked(showInToastLayer).mock.calls.map(([{ props }, { id }]) => {
    const { text, description } = props as Record<string, string>;
    return `${id}: ${text}: ${description}`;
  });

const dismissed = () => jest.mocked(dismissToast).mock.calls.map(([id]) => id);

let goTo: (path: string) => void;

beforeEach(() => {
  jest.useFakeTimers();
  jest.clearAllMocks();
  clearBridge();
  jest.mocked(usePathname).mockReturnValue('/prediction');
  const { rerender } = render(<GlobalBridgeStatusWidget />);
  goTo = (path) => {
    jest.mocked(usePathname).mockReturnValue(path);
    rerender(<GlobalBridgeStatusWidget />);
  };
});
afterEach(() => jest.useRealTimers());

test.each([
  ['success', 'Transfer complete!: 25 Cash -> USDC · Funds are now available', 3000],
  ['refunded', 'Transfer failed: 25 Cash -> USDC · Sent back', 5000],
  ['failure', 'Transfer failed: 25 Cash -> USDC', 5000],
])(
  '"%s" replaces the running toast, and the bridge is cleared whatever happens meanwhile',
  (status, told, ms) => {
    start('a');
    for (const next of ['pending', status, status]) update(next);
    goTo('/funding/deposit');
    pass(ms - 1);
    expect(activeId()).toBe('a');
    pass(1);
    expect(activeId()).toBeUndefined();
    expect(toasts()).toEqual([
      'bridge-status-a: Transfer in progress: 25 Cash -> USDC',
      `bridge-status-a: ${told}`,
    ]);
  },
);

test('money that has reached somebody else is not called available', () => {
  act(() => startBridge({ ...sample, id: 'a', status: 'success', arrival: 'To Maya' }));
  expect(toasts()).toEqual(['bridge-status-a: Transfer complete!: 25 Cash -> USDC · To Maya']);
});

test('a toast of money that did not arrive leads to its receipt', () => {
  const openReceipt = jest.fn();
  act(() => startBridge({ ...sample, id: 'a', status: 'failure', openReceipt }));
  const props = jest.mocked(showInToastLayer).mock.lastCall?.[0].props as
    | { action?: ToastAction }
    | undefined;
  props?.action?.onPress();
  expect(openReceipt).toHaveBeenCalled();
});

test('each of two transfers tells its own end, in the toast of its own', () => {
  start('a');
  start('b');
  act(() => updateBridgeStatusForTransaction('a', 'refunded'));
  expect(toasts().slice(2)).toEqual([expect.stringContaining('bridge-status-a: Transfer failed')]);
  pass(5000);
  expect(useBridgeStatusStore.getState().transactions).toMatchObject([{ id: 'b', status: 'pending' }]);
  update('success');
  expect(toasts().at(-1)).toContain('bridge-status-b: Transfer complete!');
  pass(3000);
  expect(activeId()).toBeUndefined();
});

test('no toast goes on about a transfer that a screen has told of', () => {
  start('a');
  start('b');
  goTo('/transfer-action');
  act(() => clearBridge('a'));
  expect(dismissed()).toEqual(['bridge-status-a']);
  // That end is told later, but the toast must not say meanwhile that it is under way.
  update('success');
  expect(dismissed()).toEqual(['bridge-status-a', 'bridge-status-b']);
  goTo('/prediction');
  expect(toasts().slice(2)).toEqual([expect.stringContaining('bridge-status-b: Transfer complete!')]);
});

test('one that nobody can be asked about does not stay', () => {
  start('untracked-1');
  pass(5000);
  expect(dismissed()).toEqual(['bridge-status-untracked-1']);
  expect(activeId()).toBeUndefined();
});

test('what ends on a transfer screen is told after leaving it', () => {
  goTo('/transfer-action');
  start('a');
  update('success');
  pass(10_000);
  expect(toasts()).toEqual([]);
  goTo('/home');
  expect(toasts()).toEqual([expect.stringContaining('Transfer complete!')]);
  pass(3000);
  expect(activeId()).toBeUndefined();
});

test('a start closes the sheets unless told not to; sign-out forgets the bridge', async () => {
  act(() => startBridge({ ...sample, id: 'a' }, { keepPresentation: true }));
  expect(dismissAllSheets).not.toHaveBeenCalled();
  start('b');
  expect(dismissAllSheets).toHaveBeenCalledTimes(1);
  await act(clearAfterSignOut);
  expect(updateBridgeStatusForTransaction('b', 'success')).toBe(false);
});
