import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import { AuthContext, type AuthContextValue } from '@/core/auth/AuthProvider';
import { Header } from '@/frame/headers/Header';
import { renderSettled } from '@/ui/controls/renderSettled';
import { Index } from './Index';

const mockRouter = { back: jest.fn(), replace: jest.fn() };
jest.mock('expo-router', () => ({
  get router() {
    return mockRouter;
  },
  useRouter: () => mockRouter,
  useIsFocused: () => true,
}));
beforeEach(() => mockRouter.replace.mockClear());
jest.mock('./failures/AuthErrorState', () => ({ AuthErrorState: () => 'try again' }));
jest.mock('./start/Loading', () => ({ Loading: () => 'loading' }));

const ada = { id: 1, isMPC: true };
it.each<[string, Partial<AuthContextValue>, string]>([
  ['nobody knows yet', { authStatus: 'checking', isAuthLoading: true }, 'loading'],
  ['a guest', { authStatus: 'unauthenticated', isGuestMode: true }, '/(tabs)/prediction'],
  ['Ada', { authStatus: 'authenticated', isAuthenticated: true, user: ada }, '/(tabs)/prediction'],
  [
    'somebody without the app’s wallets',
    { authStatus: 'authenticated', isAuthenticated: true, user: { ...ada, isMPC: false } },
    '/(wallet)',
  ],
  ['somebody whose profile can’t be loaded', { authStatus: 'error' }, 'try again'],
  ['a stranger', { authStatus: 'unauthenticated' }, '/(wallet)'],
])('a start with %s', async (_who, auth, expected) => {
  render(
    <AuthContext value={auth as AuthContextValue}>
      <Index />
    </AuthContext>,
  );
  const end = () => mockRouter.replace.mock.lastCall?.[0] ?? document.body.textContent;
  await waitFor(() => expect(end()).toBe(expected));
});

it.each([
  ['portfolio', () => import('@/app/(tabs)/home')],
  ['positions', () => import('@/app/prediction/positions')],
  ['deposits', () => import('@/app/funding/deposit')],
  ['sends', () => import('@/app/send')],
  ['transfers', () => import('@/app/transfer-action')],
  ['accounts', () => import('@/app/connected-accounts')],
])('the %s of somebody whose profile can’t be loaded wait for another try', async (_, load) => {
  const { default: Screen } = await load();
  render(
    <AuthContext value={{ authStatus: 'error' } as AuthContextValue}>
      <Screen />
    </AuthContext>,
  );
  expect(document.body).toHaveTextContent('try again');
});

it('goes back once for two presses, or does what the screen says', async () => {
  const onBackPress = jest.fn();
  const { rerender } = await renderSettled(<Header title="Bonus" />);
  const press = () => fireEvent.click(screen.getByRole('button', { name: 'Back' }));
  press();
  press();
  expect(mockRouter.back).toHaveBeenCalledTimes(1);
  rerender(<Header title="Bonus" onBackPress={onBackPress} />);
  press();
  expect(onBackPress).toHaveBeenCalledTimes(1);
  rerender(<Header title="Bonus" backButton={false} />);
  expect(screen.queryByRole('button')).toBeNull();
});
