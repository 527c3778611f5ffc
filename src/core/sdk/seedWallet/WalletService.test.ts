import { ed25519 } from '@noble/curves/ed25519.js';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { base58 } from '@scure/base';
import { expectConsole } from '@test/console';
import type { SecureStorageAdapter } from '../secureStorage';
import { deriveEd25519 } from './seedKeys';
import { ERROR_MESSAGES, WalletService } from './WalletService';

const phrase = `${'abandon '.repeat(11)}about`;
const challenge = '00ff10';

function createService() {
  const stored = new Map<string, string>();
  const storage: SecureStorageAdapter = {
    storeSecureValue: async (key, value) => void stored.set(key, value),
    getSecureValue: async (key) => stored.get(key) ?? null,
    removeSecureValue: async (key) => void stored.delete(key),
    getItemAsync: async (key) => stored.get(key) ?? null,
    setItemAsync: async (key, value) => void stored.set(key, value),
    deleteItemAsync: async (key) => void stored.delete(key),
  };
  const sdk = {
    getConfig: () => ({ baseUrl: 'http://localhost:8787/api' }),
    getAccessToken: async () => null,
  };
  return { service: new WalletService(sdk, storage), stored, storage };
}

test('ed25519 keys follow the published test vector', () => {
  const key = deriveEd25519(hexToBytes('000102030405060708090a0b0c0d0e0f'), "m/0'/1'/2'/2'/1000000000'");
  expect(bytesToHex(key)).toBe('8f94d394a8e8fd6b1bc2f3f49f5c47e385281d5c17e65324b0f62483e37e8793');
});

test('a phrase opens the accounts that other wallets show for it, and signs the challenge', async () => {
  const { service, stored } = createService();
  const { solanaAccount, bnbAccount, ...proof } = await service.importWallets(phrase, false, challenge);
  expect(solanaAccount.address).toBe('HAgk14JpMQLgt6rVgv7cBQFJWFto5Dqxi472uT3DKpqk');
  expect(bnbAccount.address).toBe('0x9858EfFD232B4033E47d90003D41EC34EcaEda94');
  const isSigned = ed25519.verify(
    base58.decode(proof.signatureBase58),
    hexToBytes(challenge),
    base58.decode(proof.publicKeyBase58),
  );
  expect(isSigned).toBe(true);
  expect(stored.get('mnemonic')).toBe(phrase);
  expect((await service.restoreWallet({ challenge })).publicKeyBase58).toBe(proof.publicKeyBase58);
});

test('a mistyped phrase never replaces the one that is kept', async () => {
  const { service, stored } = createService();
  const { publicKeyBase58 } = await service.walletSetup({ challenge });
  const kept = stored.get('mnemonic');
  await expect(service.importWallets('abandon '.repeat(12).trim(), false, challenge)).rejects.toThrow(
    ERROR_MESSAGES.IMPORT_FAILED,
  );
  await expect(service.importWallets('', false, challenge)).rejects.toThrow('No Mnemonic');
  expect(stored.get('mnemonic')).toBe(kept);
  expect((await service.restoreWallet({ challenge })).publicKeyBase58).toBe(publicKeyBase58);
});

test('a device that refuses the phrase fails with an error that people can read', async () => {
  const { service, storage } = createService();
  const refusal = Object.assign(new Error('Locked'), { code: 'E_LOCKED' });
  storage.storeSecureValue = () => Promise.reject(refusal);
  await expect(service.importWallets(phrase, false, challenge)).rejects.toBe(refusal);
  const failure = await service.walletSetup({ challenge }).catch((error: unknown) => error);
  expect(failure).toEqual(new Error('Locked'));
  expect(failure).not.toHaveProperty('code');

  storage.storeSecureValue = () => Promise.reject('no keychain');
  await expect(service.importWallets(phrase, false, challenge)).rejects.toThrow(ERROR_MESSAGES.IMPORT_FAILED);
  await expect(service.walletSetup({ challenge })).rejects.toThrow(ERROR_MESSAGES.SETUP_FAILED);
});

test('without a stored phrase there is nothing to restore', async () => {
  const { service } = createService();
  expectConsole(new RegExp(`^Wallet Restoration Failed: ${ERROR_MESSAGES.NO_WALLET}$`));
  await expect(service.restoreWallet({ challenge })).rejects.toThrow(ERROR_MESSAGES.NO_WALLET);
});
