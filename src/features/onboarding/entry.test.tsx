import { renderApp } from '@test/renderApp';
import { startTestApp, type TestApp } from '@test/testApp';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import type { ReactNode } from 'react';
import { useAuthStore } from '@/core/auth/authStore';
import { getSessionState } from '@/core/session';
import { runGuarded } from '@/frame/navigationGuard';
import { EmailLoginRoute, WalletEntryRoute } from '@/shell/routes/walletRoutes';
import { useSettingUpStore } from './settingUp';

/** The browser has no keyboard that covers a form; a phone has. */
jest.mock('@/ui/layout/KeyboardRoom', () => ({
  KeyboardRoom: ({ children }: { children: ReactNode }) => <div data-testid="keyboardRoom">{children}</div>,
}));

/** The test's router knows no groups, and leaves them in the address. */
const MARKETS = '/(tabs)/prediction';

let app: TestApp;
beforeEach(async () => {
  app = await startTestApp({ user: 'signed-out' });
  jest.spyOn(window, 'prompt').mockReturnValue('ada@example.com');
});
afterEach(() => jest.restoreAllMocks());

const press = (name: string) =>
  act(async () => void fireEvent.click(screen.getByTestId(`onboarding.${name}`)));

test('who signs in waits for the wallet and is led on, whatever else was just pressed', async () => {
  const { pathname } = await renderApp(<WalletEntryRoute />);
  await press('google');
  runGuarded(60_000, () => undefined);
  await waitFor(() => expect(pathname()).toBe(MARKETS));
  const { subject } = getSessionState() as { subject: string };
  await waitFor(() => expect(useSettingUpStore.getState()).toEqual({ subject: null, newSubject: subject }));
});

test('nobody becomes a guest while they are being signed in', async () => {
  const { sandbox } = app;
  sandbox.faults.add({ kind: 'late', path: '/api/v1/auth/social/verify', delayMs: 200 });
  sandbox.faults.add({ kind: 'late', path: '/api/v1/wallets', delayMs: 60_000, times: 9 });
  const { pathname } = await renderApp(<WalletEntryRoute />);
  const guest = () => screen.getByTestId('onboarding.continueAsGuest');
  await press('google');
  expect(guest()).toBeDisabled();
  await press('continueAsGuest');
  await screen.findByTestId('onboarding.settingUp');
  expect(guest()).toBeDisabled();
  await press('continueAsGuest');
  expect(pathname()).toBe('/');
  expect(useAuthStore.getState().isGuestMode).toBe(false);
});

test('a profile that can’t be loaded offers another try in place of an endless wait', async () => {
  app.sandbox.faults.add({ kind: 'error', path: '/api/auth/me', status: 404, times: 9 });
  await renderApp(<WalletEntryRoute />);
  await press('google');
  await waitFor(() => expect(screen.getByTestId('app.error')).toBeInTheDocument());
});

test('the e-mail form stands clear of the keyboard', async () => {
  await renderApp(<EmailLoginRoute />, { path: '/email-login' });
  expect(screen.getByTestId('keyboardRoom')).toContainElement(screen.getByTestId('signIn.email'));
});
