import { gcm } from '@noble/ciphers/aes.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { base64 } from '@scure/base';
import { keccak256, toHex } from 'viem';
import { secrets } from '@/platform/secrets';
import {
  decryptAgentPrivateKey,
  decryptAgentPrivateKeyForMPC,
  encryptAgentPrivateKey,
  encryptAgentPrivateKeyForMPC,
  KEYSTORE_IV_MARKER,
  MPC_IV_PREFIX,
  XOR_IV_MARKER,
} from './agentEncryption';
import { deriveSecretFromMnemonic, getInstallAgentKey, getMPCAgentEncryptionSecret } from './agentSecrets';
import { getSecureAgentData } from './secureAgentData';

const KEY = `0x${'7a'.repeat(32)}`;
const SECRET = `0x${'1f'.repeat(32)}`;
const OWNER = `0x${'Ab'.repeat(20)}`;

const open = (key: Uint8Array, iv: string, sealed: string) =>
  new TextDecoder().decode(gcm(key, base64.decode(iv)).decrypt(base64.decode(sealed)));

test('the installation gets one key, also after a write that failed', async () => {
  const write = jest.spyOn(secrets, 'set').mockRejectedValueOnce(new Error('The keychain is locked'));
  await expect(getInstallAgentKey()).rejects.toThrow('locked');
  const [first, second] = await Promise.all([getInstallAgentKey(), getInstallAgentKey()]);
  expect(second).toBe(first);
  expect(write).toHaveBeenCalledTimes(2);
  expect(write).toHaveBeenLastCalledWith('ppank_ni_dfhmg_myl_n8', first, { thisDeviceOnly: true });

  // Spelled out, because a changed label would lock everybody out of their stored key.
  expect(await getMPCAgentEncryptionSecret(OWNER)).toBe(
    toHex(sha256(utf8ToBytes(`${first}:${OWNER.toLowerCase()}:nuvra-mpc-agent-1`))),
  );
  expect(deriveSecretFromMnemonic('a b', OWNER)).toBe(keccak256(toHex(`a b:${OWNER.toLowerCase()}:agent`)));
});

test("the wallet service's secret is decoded from hex, a seed's is hashed as text", async () => {
  const mpc = await encryptAgentPrivateKeyForMPC(KEY, SECRET);
  expect(open(hexToBytes(SECRET.slice(2)), mpc.iv.slice(MPC_IV_PREFIX.length), mpc.encryptedKey)).toBe(KEY);
  expect(await decryptAgentPrivateKeyForMPC(mpc.encryptedKey, mpc.iv, SECRET)).toBe(KEY);
  expect((await encryptAgentPrivateKeyForMPC(KEY, SECRET)).iv).not.toBe(mpc.iv);

  const seed = await encryptAgentPrivateKey(KEY, SECRET);
  expect(open(sha256(utf8ToBytes(SECRET)), seed.iv, seed.encryptedKey)).toBe(KEY);
  expect(await decryptAgentPrivateKey(seed.encryptedKey, seed.iv, SECRET)).toBe(KEY);
});

test('a record that cannot be read says why, in the words that its callers look for', async () => {
  const mpc = await encryptAgentPrivateKeyForMPC(KEY, SECRET);
  const seed = await encryptAgentPrivateKey(KEY, SECRET);
  const unreadable = 'Failed to decrypt MPC agent key. Please re-setup the agent wallet.';
  await expect(decryptAgentPrivateKeyForMPC(mpc.encryptedKey, mpc.iv, KEY)).rejects.toThrow(unreadable);
  await expect(decryptAgentPrivateKeyForMPC('not base64!', mpc.iv, SECRET)).rejects.toThrow(unreadable);
  await expect(decryptAgentPrivateKeyForMPC(seed.encryptedKey, seed.iv, SECRET)).rejects.toThrow(
    'Invalid MPC agent key format',
  );
  await expect(decryptAgentPrivateKey(mpc.encryptedKey, mpc.iv, SECRET)).rejects.toThrow(
    'Failed to decrypt agent key. Please re-setup the agent wallet.',
  );
});

test('a padded record of an earlier version is read', async () => {
  const padded = toHex(BigInt(KEY) ^ BigInt(keccak256(toHex(SECRET))), { size: 32 }).slice(2);
  expect(await decryptAgentPrivateKey(padded, XOR_IV_MARKER, SECRET)).toBe(KEY);
});

test.each([
  {
    kdf: 'scrypt',
    kdfparams: { n: 4, p: 1, r: 1, salt: '015b6cb23754cf7dfce1b496d7731da630f1685169243d09d86d89bd6601f750' },
    ciphertext: '77a2bd6c69a0b74a684f7a2fc912d223696f38e505db55d1c65f0ccedb374d69',
    cipherparams: { iv: '1dd6f84a478364f83141e11b55189e7a' },
    mac: '6ba69685b441666ce1fe6b3257ccddd3dc84c495e80b79f149d696a041c3c2ee',
  },
  {
    kdf: 'pbkdf2',
    kdfparams: {
      c: 4,
      prf: 'hmac-sha256',
      salt: 'f13410989c691fc8eddff05f9e323e1776b7997bb82f16460acdb2513293ed5e',
    },
    ciphertext: '2cf5a453d8f6e5bc2ba858c5df6d18355ba57248f53f709aa9b0e031d534b2a1',
    cipherparams: { iv: 'f6af1e8120559d5abc36442573c4ec1a' },
    mac: 'fa8af6c8f48b6b5a460a84d168f6b09da8a53f21cba409ea22ef19fe63c6bbde',
  },
])('a $kdf keystore of an earlier version opens with its password only', async (sealed) => {
  const json = JSON.stringify({ version: 3, crypto: { cipher: 'aes-128-ctr', ...sealed } });
  expect(await decryptAgentPrivateKey(json, KEYSTORE_IV_MARKER, 'secret')).toBe(KEY);
  await expect(decryptAgentPrivateKey(json, KEYSTORE_IV_MARKER, 'guess')).rejects.toThrow('password');
});

test.each(['{"iv":', '{"iv":7}', 'null'])('the stored item %s reads as absent', async (text) => {
  await secrets.set(`hl-agent-${OWNER.toLowerCase()}`, text);
  expect(await getSecureAgentData(OWNER)).toBeNull();
});
