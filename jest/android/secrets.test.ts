import {
  deleteWalletMeta,
  loadWalletMeta,
  storeWalletMeta,
  type WalletMeta,
} from '@/core/wallet/mpc/walletRecords';
import { getExtendedMobileStorageAdapter } from '@/core/wallet/secureStoreAdapter';
import { secrets } from '@/platform/secrets';

const storage = getExtendedMobileStorageAdapter();
const metaOf = (walletId: string): WalletMeta => ({
  walletId,
  address: `address of ${walletId}`,
  chain: 'ethereum',
  mpcPublicKey: 'ab',
  createdAt: 1,
});

test('wallets are remembered by whatever ids the service gives them, and forgotten at a logout', async () => {
  // The last two would share a name if odd characters were only replaced.
  const ids = ['7-evm', 'wallet:7-evm', 'auth|7-evm', 'Zoë/7 evm', 'auth:7-evm', 'auth_3a_7-evm'];
  for (const id of ids) await storeWalletMeta(storage, metaOf(id));
  for (const id of ids) expect(await loadWalletMeta(storage, id)).toMatchObject(metaOf(id));
  await deleteWalletMeta(storage, 'auth|7-evm');
  expect(await loadWalletMeta(storage, 'auth|7-evm')).toBeUndefined();
  await storage.clear();
  for (const id of ids) expect(await loadWalletMeta(storage, id)).toBeUndefined();
});

test('what earlier versions have kept is found under its old name', async () => {
  const { ExpoSecureStore } = globalThis.expo.modules as unknown as {
    ExpoSecureStore: { setValueWithKeyAsync(text: string, name: string): Promise<void> };
  };
  await ExpoSecureStore.setValueWithKeyAsync('kept', 'nuvra_mpc_approval_key_7-evm.next');
  expect(await secrets.get('nuvra_mpc_approval_key_7-evm.next')).toBe('kept');
});
