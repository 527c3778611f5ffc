import { useAuthStore } from '@/core/auth/authStore';
import { asyncStorage } from '@/platform/asyncStorage';
import {
  type MPCWalletInfo,
  selectHasCompleteMPCWallets,
  selectIsMPCWalletConnected,
  useMPCStore,
} from './mpcStore';
import { getCurrentWalletType } from './walletType';

const { actions } = useMPCStore.getState();
const evm: MPCWalletInfo = { walletId: 'e', address: '0xe', publicKey: '' };
const solana: MPCWalletInfo = { walletId: 's', address: 's', publicKey: '' };
beforeEach(() => {
  actions.reset();
  useAuthStore.getState().reset();
});

/** The store as the next start of the app finds it. */
async function restart() {
  jest.resetModules();
  const next: typeof import('./mpcStore') = require('./mpcStore');
  await next.useMPCStore.persist.rehydrate();
  return next.useMPCStore.getState();
}

test('the next start knows the wallets, but not what went wrong; after a reset it knows none', async () => {
  actions.setError('No network');
  actions.setStatus('error');
  actions.setWallets({ evm: null, solana });
  expect(useMPCStore.getState()).toMatchObject({
    session: { status: 'connected' },
    ui: { error: 'No network' },
  });
  expect(selectIsMPCWalletConnected(useMPCStore.getState())).toBe(false);
  const { wallets } = useMPCStore.getState();
  expect(await restart()).toMatchObject({
    wallets,
    session: { status: 'connected' },
    ui: { error: null, progress: null },
  });

  actions.reset();
  expect(await restart()).toMatchObject({ wallets: { solana: null }, session: { status: 'disconnected' } });
  await asyncStorage.setItem('nuvra-mpc-wallets', '{"state":{"wallets":{"evm":{"walletId":1}}},"version":0}');
  expect(await restart()).toMatchObject({ wallets: { evm: null }, session: { status: 'disconnected' } });
});

test('a wallet on the service counts more than a seed phrase, and needs no profile', () => {
  const { setUser, setSeedConfirmed } = useAuthStore.getState();
  expect(getCurrentWalletType()).toBe('none');
  setSeedConfirmed(true);
  expect(getCurrentWalletType()).toBe('none');
  setUser({ id: 1 });
  expect(getCurrentWalletType()).toBe('eoa');
  setUser({ id: 1, isMPC: true });
  expect(getCurrentWalletType()).toBe('mpc');
  setUser(null);
  actions.setWallets({ evm, solana: null });
  expect(getCurrentWalletType()).toBe('mpc');
  expect(selectHasCompleteMPCWallets(useMPCStore.getState())).toBe(false);
});
