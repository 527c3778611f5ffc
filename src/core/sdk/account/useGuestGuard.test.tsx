import { renderHook } from '@testing-library/react';
import type { ContextType, PropsWithChildren } from 'react';
import { AuthContext } from '@/core/auth/AuthProvider';
import { provideToasts } from '@/core/toasts';
import { provideSignInPrompt, useGuestGuard } from './useGuestGuard';

const openPrompt = jest.fn();
beforeEach(() => {
  openPrompt.mockReset();
  provideSignInPrompt(openPrompt);
});

type Auth = NonNullable<ContextType<typeof AuthContext>>;

function guardFor(person: Partial<Auth>) {
  // Only these are read of the whole context.
  const auth = person as Auth;
  const wrapper = ({ children }: PropsWithChildren) => <AuthContext value={auth}>{children}</AuthContext>;
  const options = { actionContext: 'Swap tokens', promptTitle: 'Join in' };
  return renderHook(() => useGuestGuard(options), { wrapper }).result.current;
}

test.each([
  ['a signed-in person', { isAuthenticated: true, isGuestMode: false }, 'ran', true, 0],
  ['a guest', { isAuthenticated: false, isGuestMode: true }, undefined, false, 2],
  ['somebody whose profile still loads', { isAuthenticated: false, isGuestMode: false }, 'ran', false, 0],
])('%s', (_, person, result, mayAct, prompts) => {
  const guard = guardFor(person);
  const action = jest.fn((_amount: number) => 'ran');
  expect(guard.guardAction(action)(5)).toBe(result);
  expect(action.mock.calls).toEqual(result ? [[5]] : []);
  expect(guard.requireAuth('Add funds')).toBe(mayAct);
  expect(guard.canAct).toBe(mayAct);
  expect(openPrompt).toHaveBeenCalledTimes(prompts);
  if (prompts > 0) {
    expect(openPrompt).toHaveBeenNthCalledWith(1, { actionContext: 'Swap tokens', title: 'Join in' });
    expect(openPrompt).toHaveBeenNthCalledWith(2, { actionContext: 'Add funds', title: 'Join in' });
  }
});

test('a press before the profile is there says why nothing happens', () => {
  const toasts = { success: jest.fn(), info: jest.fn(), error: jest.fn() };
  provideToasts(toasts);
  const retryAuth = jest.fn(async () => undefined);
  const press = (authStatus: 'checking' | 'error') =>
    guardFor({ isAuthenticated: false, isGuestMode: false, authStatus, retryAuth }).requireAuth();
  expect(press('checking')).toBe(false);
  expect(toasts.info).toHaveBeenCalledWith('Nuvra is still getting ready.');
  expect(press('error')).toBe(false);
  expect(toasts.error).toHaveBeenCalledWith(expect.stringContaining('could not be loaded'));
});

test('a press is another try for a profile that failed to load', () => {
  const retryAuth = jest.fn(async () => undefined);
  const guard = guardFor({ isAuthenticated: false, isGuestMode: false, authStatus: 'error', retryAuth });
  expect(guard.requireAuth()).toBe(false);
  expect(openPrompt).not.toHaveBeenCalled();
  expect(retryAuth).toHaveBeenCalledTimes(1);
});
