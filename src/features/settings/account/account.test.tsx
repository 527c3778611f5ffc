import { profileOf } from '@sandbox/world/people/profiles.ts';
import { QueryClientProvider } from '@tanstack/react-query';
import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { setStringAsync } from 'expo-clipboard';
import { useAuthStore } from '@/core/auth/authStore';
import { queryClient } from '@/core/query';
import { getSessionState } from '@/core/session';
import { Disclosure } from '@/ui/controls/Disclosure';
import { Text } from '@/ui/text/Text';
import { readAccountConnections } from '../accountConnections';
import { getWalletGroupLabel, groupWalletsByAddress } from '../wallets/walletGroups';
import { AccountScreen } from './AccountScreen';
import { SocialAccountsList } from './SocialAccountsList';

jest.mock('expo-clipboard', () => ({ setStringAsync: jest.fn(async () => true) }));

const press = (testID: string) => act(async () => void fireEvent.click(screen.getByTestId(testID)));

test('the account shows who is signed in, copies addresses, and lets them out once they are sure', async () => {
  const { sandbox, person } = await startTestApp();
  profileOf(sandbox, person).userName = 'ada_l';
  await renderApp(<AccountScreen />, { path: '/account' });
  await screen.findByText('@ada_l');
  await press('account.evm.copy');
  expect(setStringAsync).toHaveBeenCalledWith(person.evm);
  await screen.findByText('EVM address copied');

  await press('account.signOut');
  fireEvent.click((await screen.findAllByTestId('signOut.cancel'))[0] as HTMLElement);
  await waitFor(() => expect(screen.queryByTestId('signOut')).toBeNull());
  expect(getSessionState().status).toBe('signed_in');
  await press('account.signOut');
  fireEvent.click((await screen.findAllByTestId('signOut.confirm'))[0] as HTMLElement);
  await waitFor(() => expect(getSessionState().status).toBe('signed_out'));
});

test('a guest stops being one and is offered the way in', async () => {
  await startTestApp({ user: 'guest' });
  await renderApp(<AccountScreen />, { path: '/account' });
  await screen.findByTestId('account.signIn');
  expect(useAuthStore.getState().isGuestMode).toBe(false);
});

test('a profile is read into wallets and names', () => {
  const evm = '0xAbC';
  const { activeWallets, ...connections } = readAccountConnections({
    id: 1,
    bnbWallet: evm,
    discord: { username: 'ada' },
    x: { username: 'ada', name: '' },
    telegram: {},
  });
  expect(activeWallets.map(({ chain }) => chain)).toEqual(['robinhood', 'bsc', 'base', 'polygon']);
  expect(connections).toMatchObject({ discordDisplayName: 'ada', xDisplayName: '@ada' });
  expect(connections.telegramDisplayName).toBeUndefined();

  const groups = groupWalletsByAddress([
    { chain: 'solana', address: 'So1' },
    { chain: 'solana', address: 'so1' },
    ...activeWallets,
    { chain: 'base', address: evm.toLowerCase() },
    { chain: 'polygon', address: '' },
  ]);
  expect(groups).toEqual([
    { address: 'So1', chains: ['solana'] },
    { address: 'so1', chains: ['solana'] },
    { address: evm, chains: ['robinhood', 'bsc', 'base', 'polygon'] },
  ]);
});

test.each([
  [['bsc'], 'BNB'],
  [['bsc', 'base'], 'EVM'],
  [['solana', 'bsc'], 'Sol'],
  [[], 'Sol'],
  [['arbitrum'], undefined],
])('the chains %j are called %s', (chains, label) => {
  expect(getWalletGroupLabel(chains)).toBe(label);
});

test('accounts without a name of their own are still called linked, and one link runs at a time', () => {
  const connect = jest.fn();
  render(
    <QueryClientProvider client={queryClient}>
      <SocialAccountsList
        xAccount={{}}
        telegramAccount={{}}
        isLinkingDiscord
        showTelegram
        onConnectX={connect}
        onConnectDiscord={connect}
        onConnectTelegram={connect}
      />
    </QueryClientProvider>,
  );
  expect(screen.getByText('Connected as your X account')).toBeVisible();
  expect(screen.getByText('Linked')).toBeVisible();
  fireEvent.click(screen.getByRole('button', { name: 'Connect Discord' }));
  expect(connect).not.toHaveBeenCalled();
});

test('a disclosure holds its content back until it is opened', () => {
  render(
    <Disclosure title="Have a code?" testID="code">
      <Text>Enter it</Text>
    </Disclosure>,
  );
  expect(screen.queryByText('Enter it')).toBeNull();
  fireEvent.click(screen.getByTestId('code.toggle'));
  expect(screen.getByText('Enter it')).toBeVisible();
});
