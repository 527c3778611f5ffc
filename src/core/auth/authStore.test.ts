import { asyncStorage } from '@/platform/asyncStorage';
import { readProfileFields, selectNeedsBscWallet, selectWalletInfo, useAuthStore } from './authStore';

const { getState } = useAuthStore;

test('the addresses of the person’s own wallets count more than those of the profile', () => {
  getState().setProfile({ id: 1, bnbWallet: '0xAb', solWallet: null }, 's');
  const changes = jest.fn();
  const stop = useAuthStore.subscribe(changes);
  getState().applyWalletAddresses({ bnbWallet: null, solWallet: null });
  getState().applyWalletAddresses({ bnbWallet: '0xaB', solWallet: null });
  expect(changes).not.toHaveBeenCalled();
  getState().applyWalletAddresses({ bnbWallet: '0xnew', solWallet: 'sol' });
  expect(getState().user).toMatchObject({ bnbWallet: '0xnew', solWallet: 'sol' });
  stop();
  getState().reset();
  getState().applyWalletAddresses({ bnbWallet: '0xnew' });
  expect(getState().user).toBeNull();
  expect(selectWalletInfo(getState())).toBeNull();
  getState().setUser({ id: 1 });
  expect(selectWalletInfo(getState())).toEqual({ solanaAddress: '', bnbAddress: '' });
  expect(selectNeedsBscWallet(getState())).toBe(true);
});

test('the next start shows the profile and flags, not how loading stood; a damaged record shows nothing', async () => {
  getState().reset();
  getState().setProfile({ id: 1 }, 's');
  getState().enterGuestMode();
  getState().requestProfileRefresh();
  const stored = await asyncStorage.getItem('auth-storage');
  const restart = async (text: string) => {
    getState().reset();
    await asyncStorage.setItem('auth-storage', text);
    await useAuthStore.persist.rehydrate();
    return getState();
  };
  expect(await restart(stored ?? '')).toMatchObject({
    user: { id: 1 },
    profileSubject: 's',
    isGuestMode: true,
    profileStatus: 'idle',
    profileRefreshRequests: 0,
  });
  expect(await restart('{"state":{"user":"x","isGuestMode":1},"version":0}')).toMatchObject({
    user: null,
    isGuestMode: false,
  });
  // One field that the first screen can't draw would end every start.
  const user = {
    id: 1,
    userName: { first: 'Ada' },
    polymarketProxyAddress: 7,
    bnbWallet: null,
    x: { handle: 'ada' },
  };
  expect((await restart(JSON.stringify({ state: { user }, version: 0 }))).user).toEqual({
    id: 1,
    bnbWallet: null,
    x: { handle: 'ada' },
  });
});

test('a field that was cleared is empty, and one of another type says nothing', () => {
  const fields = {
    id: '',
    userName: null,
    avatar: 7,
    isMPC: null,
    notificationsEnabled: 'yes',
    bnbWallet: null,
  };
  expect(readProfileFields(fields)).toStrictEqual({ userName: undefined, isMPC: undefined, bnbWallet: null });
});
