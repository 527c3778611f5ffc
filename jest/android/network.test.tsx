import NetInfo, { type NetInfoState } from '@react-native-community/netinfo';
import { onlineManager } from '@tanstack/react-query';
import { render } from '@testing-library/react-native';
import { act } from 'react';
import { NetworkProvider } from '@/frame/network';
import { presentSheet } from '@/frame/sheets/presentSheet';
import { installQueryLifecycle } from '@/shell/queryLifecycle';

jest.mock('@/frame/sheets/presentSheet', () => ({
  presentSheet: jest.fn(async () => undefined),
  dismissSheet: jest.fn(async () => undefined),
}));

test('the app is offline only once the phone knows that there is no network', async () => {
  const listeners = new Set<(state: NetInfoState) => void>();
  jest.mocked(NetInfo.addEventListener).mockImplementation((listener) => {
    listeners.add(listener);
    return () => void listeners.delete(listener);
  });
  const told: boolean[] = [];
  onlineManager.subscribe((isOnline) => void told.push(isOnline));
  const uninstall = installQueryLifecycle();
  // As Android's side says it.
  const report = (type: string, isInternetReachable: boolean) =>
    act(async () => {
      const isConnected = type !== 'none' && type !== 'unknown';
      const state = { type, isConnected, isInternetReachable, details: null } as NetInfoState;
      for (const listener of listeners) listener(state);
    });
  jest.mocked(NetInfo.fetch).mockResolvedValue({ type: 'unknown', isConnected: false } as never);
  await render(<NetworkProvider>{null}</NetworkProvider>);

  await report('unknown', false);
  await report('wifi', true);
  await report('vpn', false);
  expect([onlineManager.isOnline(), told]).toEqual([true, []]);
  expect(presentSheet).not.toHaveBeenCalled();

  await report('none', false);
  expect(onlineManager.isOnline()).toBe(false);
  expect(presentSheet).toHaveBeenCalledTimes(1);
  await report('wifi', false);
  expect(onlineManager.isOnline()).toBe(true);
  // What was read without the internet has failed, and is read again.
  told.length = 0;
  await report('wifi', true);
  expect(told).toEqual([false, true]);
  uninstall();
});
