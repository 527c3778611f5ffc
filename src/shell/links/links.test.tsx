import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { act, waitFor } from '@testing-library/react';
import { type Href, router } from 'expo-router';
import { useAuthStore } from '@/core/auth/authStore';
import { getSessionState } from '@/core/session';
import { DEFERRED_DEEP_LINK_KEY } from '@/features/onboarding/deferredLink';
import { useLaunchFlowEnvironmentStore } from '@/frame/launchFlowEnvironment';
import { fastStore } from '@/platform/storage';

const mockListeners = new Set<(link: string) => void>();
jest.mock('@/platform/links', () => ({
  ...jest.requireActual('@/platform/links'),
  getInitialLink: async () => 'nuvra://prediction/a',
  subscribeToLinks(listener: (link: string) => void) {
    mockListeners.add(listener);
    return () => mockListeners.delete(listener);
  },
}));

const stored = () => fastStore.getString(DEFERRED_DEEP_LINK_KEY);
const arrive = (link: string) => {
  for (const listener of mockListeners) listener(link);
};
const go = (path: string) => act(async () => router.replace(path as Href));
const readyUserId = () => useLaunchFlowEnvironmentStore.getState().readyUserId;
const pause = () => act(() => new Promise((resolve) => setTimeout(resolve, 1200)));

test('a link that a guest has been shown does not come again when they sign in to buy something else', async () => {
  const market = { path: '/prediction/a', route: 'prediction/[slug]' };
  const { pathname, signIn } = await renderApp(null, { ...market, user: 'guest' });
  arrive('nuvra://sports');
  expect(stored()).toBeUndefined();
  await go('/prediction');
  const { id } = await signIn();
  await waitFor(() => expect(readyUserId()).toBe(id));
  await pause();
  expect(pathname()).toBe('/prediction');
});

test('a visitor’s link opens once they look around, and only then', async () => {
  const { pathname, signIn } = await renderApp(null, { user: 'signed-out' });
  arrive('nuvra://hip4/question-21?outcomeId=203');
  expect(stored()).toBe('/hip4/question-21?outcomeId=203');
  await act(async () => useAuthStore.getState().enterGuestMode());
  await go('/prediction');
  await waitFor(() => expect(pathname()).toBe('/hip4/question-21'));
  expect(stored()).toBeUndefined();
  await go('/prediction');
  const { id } = await signIn();
  await waitFor(() => expect(readyUserId()).toBe(id));
  await pause();
  expect(pathname()).toBe('/prediction');
});

test('a link that somebody has been shown while their profile was loading does not come again', async () => {
  const app = await startTestApp({ user: 'signed-out' });
  const { pathname } = await renderApp(null);
  app.sandbox.faults.add({ kind: 'late', path: '/api/auth/me', delayMs: 1500, times: 9 });
  const entry = app.signIn();
  await waitFor(() => expect(getSessionState().status).toBe('signed_in'));
  await act(() => new Promise((resolve) => setTimeout(resolve, 300)));
  expect(useAuthStore.getState().user).toBeNull();
  arrive('nuvra://sports');
  await go('/prediction');
  const { id } = await act(() => entry);
  await waitFor(() => expect(readyUserId()).toBe(id));
  await pause();
  expect(pathname()).toBe('/prediction');
});

test('a visitor’s link waits for the purchase that they have begun, and opens nothing where they are', async () => {
  const app = await startTestApp({ user: 'signed-out' });
  const { pathname } = await renderApp(null);
  arrive('nuvra://news/today');
  await go('/input-action/prediction-buy/b');
  await act(() => app.signIn());
  await pause();
  expect(pathname()).toBe('/input-action/prediction-buy/b');
  await go('/prediction');
  await waitFor(() => expect(pathname()).toBe('/news/today'));

  await act(() => app.signOut());
  arrive('nuvra://prediction');
  await go('/prediction');
  const push = jest.spyOn(router, 'push');
  await act(() => app.signIn('ben@example.com'));
  await waitFor(() => expect(stored()).toBeUndefined());
  expect(push).not.toHaveBeenCalled();
});
