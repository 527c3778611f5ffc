import { profileOf } from '@sandbox/world/people/profiles.ts';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { act, waitFor } from '@testing-library/react';
import { useAuthStore } from '@/core/auth/authStore';
import { getAccessToken, onUnauthorized } from '@/core/session';
import { isPredictionSelfExcluded } from '@/core/trading/selfExclusion';
import { confirmRemoval } from '@/platform/alerts';
import { useStopTrading } from './useStopTrading';

jest.mock('@/platform/alerts', () => ({ confirmRemoval: jest.fn(async () => true) }));
const ask = jest.mocked(confirmRemoval);
beforeEach(() => ask.mockClear());

const PATH = '/api/me/self-exclusion';

async function openPage() {
  const app = await startTestApp();
  const { result } = await renderAppHook(useStopTrading);
  await waitFor(() => expect(result.current.canStart).toBe(true));
  return { app, sandbox: app.sandbox, result, confirm: () => act(() => result.current.confirm()) };
}

test('a double tap asks once, and the restriction outlasts a profile that was asked for before', async () => {
  const { app, sandbox, result } = await openPage();
  ask.mockImplementationOnce(async () => {
    sandbox.faults.add({ kind: 'late', path: '/api/auth/me', delayMs: 200 });
    useAuthStore.getState().requestProfileRefresh();
    await new Promise((resolve) => setTimeout(resolve, 50));
    return true;
  });
  await act(async () => {
    await Promise.all([result.current.confirm(), result.current.confirm()]);
  });
  expect(ask).toHaveBeenCalledTimes(1);
  expect(isPredictionSelfExcluded(profileOf(sandbox, app.person))).toBe(true);
  await act(() => new Promise((resolve) => setTimeout(resolve, 300)));
  expect(result.current.isExcluded).toBe(true);
});

test('with its answer lost, the restriction appears all the same', async () => {
  const { sandbox, result, confirm } = await openPage();
  sandbox.faults.add({ kind: 'lose-answer', path: PATH });
  await confirm();
  await waitFor(() => expect(result.current).toMatchObject({ isExcluded: true, error: null }));
});

test('a refusal says so, and can be tried again', async () => {
  const { sandbox, result, confirm } = await openPage();
  sandbox.faults.add({ kind: 'error', path: PATH, status: 200, body: { success: true, user: { id: 'x' } } });
  await confirm();
  expect(result.current).toMatchObject({
    isExcluded: false,
    error: expect.stringMatching(/couldn't confirm/),
  });
  await confirm();
  expect(result.current).toMatchObject({ isExcluded: true, error: null });
});

test('the agreement holds for one session only', async () => {
  const { app, sandbox, result, confirm } = await openPage();
  ask.mockImplementationOnce(async () => {
    await onUnauthorized((await getAccessToken()) ?? '');
    return true;
  });
  await confirm();
  expect(result.current.error).toMatch(/^Your session changed/);
  expect(isPredictionSelfExcluded(profileOf(sandbox, app.person))).toBe(false);

  // Somebody else signs in while the request runs.
  sandbox.faults.add({ kind: 'late', path: PATH, delayMs: 200 });
  const running = result.current.confirm();
  await new Promise((resolve) => setTimeout(resolve, 100));
  await app.signOut();
  await app.signIn('ben@example.com');
  await running;
  expect(result.current).toMatchObject({ isExcluded: false, error: null });
  expect(isPredictionSelfExcluded(useAuthStore.getState().user)).toBe(false);
});
