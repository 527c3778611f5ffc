import { act, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { AuthContext, type AuthContextValue } from '@/core/auth/AuthProvider';
import { useMPCStore } from '@/core/wallet/mpcStore';
import { SIGN_IN_READY_MAX_WAIT_MS, useSignInReady } from './useSignInReady';

const { actions } = useMPCStore.getState();
let isAuthenticated: boolean;

function Auth({ children }: { children: ReactNode }) {
  return <AuthContext value={{ isAuthenticated } as AuthContextValue}>{children}</AuthContext>;
}
const open = (isWaiting: boolean) =>
  renderHook(({ waiting }) => useSignInReady(waiting), {
    wrapper: Auth,
    initialProps: { waiting: isWaiting },
  });

beforeEach(() => {
  jest.useFakeTimers();
  isAuthenticated = true;
  act(() => void actions.reset());
});
afterEach(() => jest.useRealTimers());

test('a wallet, or its failure, lets a person in whose profile is there', () => {
  const wallet = { walletId: 'w', address: '0x1', publicKey: 'k' };
  for (const settle of [
    () => actions.setWallets({ evm: wallet, solana: null }),
    () => actions.setStatus('error'),
  ]) {
    act(() => void actions.reset());
    const { result, rerender } = open(true);
    expect(result.current).toBe(false);
    act(() => void settle());
    expect(result.current).toBe(true);
    rerender({ waiting: false });
    expect(result.current).toBe(false);
  }
});

test('the wait for the wallet has an end, and each wait has all its time', () => {
  const { result, rerender } = open(true);
  act(() => void jest.advanceTimersByTime(SIGN_IN_READY_MAX_WAIT_MS - 1));
  expect(result.current).toBe(false);
  act(() => void jest.advanceTimersByTime(1));
  expect(result.current).toBe(true);
  rerender({ waiting: false });
  rerender({ waiting: true });
  expect(result.current).toBe(false);
});

test('nobody is let in without a profile', () => {
  isAuthenticated = false;
  const { result, rerender } = open(true);
  act(() => void jest.advanceTimersByTime(SIGN_IN_READY_MAX_WAIT_MS));
  expect(result.current).toBe(false);
  isAuthenticated = true;
  rerender({ waiting: true });
  expect(result.current).toBe(true);
});
