/*
 * Runs the signer and the vault beneath it through import, signing, failure and recovery, and
 * compares the signatures with those viem makes from the same key. Most of the tests share one
 * user, one key and the two places where that key is stored: the envelope in `secrets` and the
 * data key in the keychain. The clean-up after each test empties both, so every test starts
 * without a stored key.
 */
import { createDecipheriv } from 'node:crypto';
import { anything } from '@test/anything';
import { hexToBytes } from 'viem';
import { mnemonicToAccount, privateKeyToAccount } from 'viem/accounts';
import { keychain } from '@/platform/keychain';
import { secrets } from '@/platform/secrets';
import type { LinkedPredictionAccount } from '../linkedAccountRecords';
import { useLinkedPredictionAccountStore as store } from '../linkedAccountStore';
import { DeviceSignerVault } from './DeviceSignerVault';
import { linkedPredictionAccountSigner as signer } from './linkedPredictionAccountSigner';
import {
  createNativeDeviceSignerVault,
  DeviceSignerVaultCrypto,
  KeychainDeviceSignerKeyProtector,
  SecureStoreDeviceSignerEnvelopeStorage,
} from './nativeVault';
import type { SignerMaterial } from './signerKeys';

const KEY = `0x${'1f'.repeat(32)}` as const;
const PHRASE = `${'abandon '.repeat(11)}about`;
/**
 * Serves as the hash to sign and, in the import table, as a valid private key of some other
 * address.
 */
const HASH = `0x${'ab'.repeat(32)}` as const;
const owner = privateKeyToAccount(KEY);
const address = owner.address.toLowerCase();
const material: SignerMaterial = { kind: 'private_key', value: KEY };
/**
 * Carries the address in mixed case, while `binding` has it in lower case, so the tests also cover
 * the lowering in `bindingOf`.
 */
const ada = { userId: '7', signerAddress: owner.address };
/**
 * Repeats by hand what `bindingOf` builds, for tests that call the vault directly.
 */
const binding = {
  userId: '7',
  signerId: `linked-polymarket:${address}`,
  walletAccountId: `linked-polymarket-signer:${address}`,
  expectedAddress: address,
};
/**
 * The storage name is spelled out here instead of being taken from the code, so a change that
 * would orphan stored keys makes tests fail.
 */
const ENTRY = `nuvra.identity.v2.device-signer.v1.Nw.${Buffer.from(binding.signerId).toString('base64url')}`;
const ITEM = `${ENTRY}.dek`;

const importKey = () => signer.import({ ...ada, material });
const sign = () => signer.signTransferMessage({ ...ada, hashToSign: HASH, review: anything });
const readEnvelope = async () => JSON.parse((await secrets.get(ENTRY)) ?? '');
/**
 * Changes the stored text without sealing it again, so the authentication tag still belongs to the
 * old metadata.
 */
const editEnvelope = async (change: object) =>
  secrets.set(ENTRY, JSON.stringify({ ...(await readEnvelope()), ...change }));
/**
 * Absent entries are dropped: an empty list means that neither the envelope nor the data key is
 * left.
 */
const stored = async () => [await secrets.get(ENTRY), await keychain.get(ITEM)].filter(Boolean);

afterEach(async () => {
  // Comes first, or the removal below could still run into a mocked keychain or store.
  jest.restoreAllMocks();
  store.getState().reset();
  await signer.remove(ada.userId, address);
});

test('a stored key has the agreed form: another cipher library opens it', async () => {
  await importKey();
  const { iv, ciphertext, authenticationTag, ...metadata } = await readEnvelope();
  const item = await keychain.get(ITEM);
  expect(item?.account).toBe('nuvra-device-signer-dek-v1');
  // The exact text matters, field order included, because these bytes are authenticated with the
  // key. Reordering the fields would leave stored envelopes unreadable.
  const associated =
    `{"schemaVersion":1,"algorithm":"aes-256-gcm","userId":"7","signerId":"${binding.signerId}",` +
    `"walletAccountId":"${binding.walletAccountId}","namespace":"eip155","signerAddress":"${address}",` +
    `"importMethod":"private_key_import","createdAt":${metadata.createdAt}}`;
  expect(JSON.stringify(metadata)).toBe(associated);

  const bytes = (text = '') => Buffer.from(text, 'base64');
  const cipher = createDecipheriv('aes-256-gcm', bytes(item?.secret), bytes(iv));
  // The metadata and the tag must be set before `final`, which throws if either does not fit.
  cipher.setAAD(Buffer.from(associated)).setAuthTag(bytes(authenticationTag));
  // The plaintext is the 32 raw bytes of the key, not its hexadecimal text.
  expect(`0x${Buffer.concat([cipher.update(bytes(ciphertext)), cipher.final()]).toString('hex')}`).toBe(KEY);
});

test('signatures are those of the key, and a batch asks once', async () => {
  await importKey();
  const types = { Mail: [{ name: 'count', type: 'uint256' }] };
  const expected = await owner.signTypedData({
    domain: { name: 'Post', chainId: 137 },
    types,
    primaryType: 'Mail',
    message: { count: 5n },
  });
  // As it travels: numbers as text, no primary type, and a domain type that does not count.
  const typedData = {
    domain: { name: 'Post', chainId: '137' },
    types: { ...types, EIP712Domain: [{ name: 'name', type: 'string' }] },
    message: { count: '5' },
  };
  // Set up after the import, so only the reads made for signing are counted.
  const unlock = jest.spyOn(keychain, 'get');
  const requests = [
    { id: 'a', kind: 'typed_data', typedData, review: anything },
    { id: 'b', kind: 'message', message: 'hello', review: anything },
  ] as const;
  expect(await signer.signBatch({ ...ada, requests })).toEqual({
    a: expected,
    b: await owner.signMessage({ message: 'hello' }),
  });
  expect(unlock).toHaveBeenCalledTimes(1);
  // The same id twice: `reviewRequests` gives up on the second, since the results are keyed by id
  // and one signature would hide the other.
  await expect(signer.signBatch({ ...ada, requests: [requests[1], requests[1]] })).rejects.toThrow(
    'The setup signing request is invalid.',
  );
  // The hash is signed as its 32 bytes, not as its text of 66 characters.
  expect(await sign()).toBe(await owner.signMessage({ message: { raw: HASH } }));

  const vault = createNativeDeviceSignerVault();
  // `gasPrice` makes a legacy transaction and `maxFeePerGas` an EIP-1559 one. They encode the
  // signature differently: on chain 137 the legacy `v` is 137 * 2 + 35 = 309, or 310, while the
  // other carries a parity of 0 or 1.
  for (const fees of [{ gasPrice: 3n }, { maxFeePerGas: 3n }] as const) {
    const transaction = { chainId: 137, nonce: 1, to: owner.address, ...fees };
    expect(
      await vault.signTransaction({
        ...binding,
        transaction,
        review: anything,
        reason: 'transaction_signature',
      }),
    ).toBe(await owner.signTransaction(transaction));
  }
});

test('a key belongs to one person, is imported once, and may come as a phrase', async () => {
  // Both imports start before either has stored anything, so the second must be refused by the
  // vault, not answered with `created: false`.
  const [first, second] = await Promise.allSettled([importKey(), importKey()]);
  expect([first, second]).toMatchObject([
    { value: { created: true } },
    { reason: { code: 'ALREADY_EXISTS' } },
  ]);
  const before = await stored();
  expect(await importKey()).toEqual({ created: false });
  // Neither the envelope nor the data key was written anew: `import` returns before it reaches the
  // vault.
  expect(await stored()).toEqual(before);
  expect([await signer.isAvailable('7', address), await signer.isAvailable('8', address)]).toEqual([
    true,
    false,
  ]);

  const fromPhrase = { userId: '8', signerAddress: mnemonicToAccount(PHRASE).address };
  // The blanks around the phrase are trimmed before its checksum is tested.
  await signer.import({ ...fromPhrase, material: { kind: 'seed_phrase', value: `  ${PHRASE}\n` } });
  expect(await signer.signTransferMessage({ ...fromPhrase, hashToSign: HASH, review: anything })).toBe(
    await mnemonicToAccount(PHRASE).signMessage({ message: { raw: HASH } }),
  );
});

// Each row changes one thing in a valid request or breaks one device service. The zero key has the
// right length but is outside the range of secp256k1, and the address with the wrong checksum is
// in mixed case because only then is the checksum tested.
test.each<[string, object, string, (() => unknown)?]>([
  ['a key as a phrase', { importMethod: 'seed_phrase_import' }, 'does not match the signer material'],
  ['a short key', { material: { ...material, value: '0x1f1f' } }, 'could not be imported'],
  ['a key of zeros', { material: { ...material, value: '0'.repeat(64) } }, 'could not be imported'],
  ['another wallet’s key', { material: { ...material, value: HASH } }, 'The imported signer does not match'],
  ['a wrong checksum', { expectedAddress: `0xaA${'a'.repeat(38)}` }, 'The signer address does not match'],
  [
    'no passcode',
    {},
    'Set up a device passcode',
    () => jest.spyOn(keychain, 'canAuthenticate').mockResolvedValue(false),
  ],
  [
    'a failing keychain',
    {},
    'could not protect',
    () => jest.spyOn(keychain, 'set').mockRejectedValue(new Error('no')),
  ],
  [
    'a dismissed prompt',
    {},
    'Signer approval was cancelled.',
    () => jest.spyOn(keychain, 'set').mockRejectedValue(new Error('Authentication was cancelled')),
  ],
  [
    'a failing envelope',
    {},
    'could not save',
    () => jest.spyOn(SecureStoreDeviceSignerEnvelopeStorage, 'write').mockRejectedValue(new Error('full')),
  ],
])('an import with %s fails and stores nothing', async (...[, change, message, arrange]) => {
  arrange?.();
  const request = { ...binding, importMethod: 'private_key_import', material, ...change } as const;
  // Goes to the vault directly, since the signer derives the import method from the material and
  // could not send a pair that disagrees.
  await expect(createNativeDeviceSignerVault().importSigner(request)).rejects.toThrow(message);
  // Holds for a failing envelope write too: no data key may stay behind without its envelope.
  expect(await stored()).toEqual([]);
});

test.each([
  ['a dismissed prompt', 'Fingerprint operation Canceled', 'USER_CANCELLED'],
  ['a failing keychain', 'Keystore is busy', 'KEY_ACCESS_FAILED'],
])('%s stops a cancellation and keeps the key', async (_, message, code) => {
  await importKey();
  // Fails once only, so the signature at the end reaches the real keychain and shows that the key
  // is still there.
  const unlock = jest.spyOn(keychain, 'get').mockRejectedValueOnce(new Error(message));
  await expect(signer.confirmCancellation({ ...ada, accountId: 'a' })).rejects.toMatchObject({ code });
  expect(unlock.mock.calls[0]?.[1]?.prompt?.title).toBe('Confirm order cancellation');
  await expect(sign()).resolves.toMatch(/^0x/);
});

test('another person’s envelope and a hash that is none are refused before any prompt', async () => {
  await importKey();
  const unlock = jest.spyOn(keychain, 'get');
  await expect(
    signer.signTransferMessage({ ...ada, hashToSign: '0xnope', review: anything }),
  ).rejects.toThrow('hexadecimal');
  // The name of the entry still says user 7, but its content now says 8.
  await editEnvelope({ userId: '8' });
  await expect(sign()).rejects.toMatchObject({ code: 'BINDING_MISMATCH' });
  expect(unlock).not.toHaveBeenCalled();
});

test.each<[string, () => Promise<void>, string]>([
  ['keychain item is gone', () => keychain.remove(ITEM), 'NEEDS_REIMPORT'],
  ['keychain item is a stranger’s', () => keychain.set(ITEM, { account: 'x', secret: '' }), 'NEEDS_REIMPORT'],
  ['metadata was edited', () => editEnvelope({ createdAt: 1 }), 'CORRUPTED'],
  ['nonce is cut off', () => editEnvelope({ iv: 'AAAA' }), 'CORRUPTED'],
])('a signer whose %s is marked unavailable, and a new import restores it', async (_, damage, code) => {
  // The first two accounts have the same signer, once in lower and once in mixed case; the third
  // has another and must keep its mark.
  const accounts = [address, owner.address, '0xother'].map((signerAddress, place) => ({
    accountId: `a${place}`,
    signerAddress,
  }));
  store.getState().setAccounts('7', accounts as LinkedPredictionAccount[]);
  store.getState().setSignerAvailability('7', { a0: true, a1: true, a2: true });
  await importKey();
  await damage();

  await expect(sign()).rejects.toMatchObject({ code });
  expect(store.getState().signerAvailability).toEqual({ a0: false, a1: false, a2: true });
  // The failed signature has cleared away both halves, which is why the next import reports
  // `created: true`.
  expect(await stored()).toEqual([]);
  expect(await importKey()).toEqual({ created: true });
  await expect(sign()).resolves.toMatch(/^0x/);
});

test('a damaged envelope counts as unavailable, and an import replaces it', async () => {
  await secrets.set(ENTRY, '{"schemaVersion":');
  expect(await signer.isAvailable('7', address)).toBe(false);
  // No `isProven` is needed: an envelope that cannot be read is replaced anyway, and counts as
  // newly created.
  expect(await importKey()).toEqual({ created: true });
  await expect(sign()).resolves.toMatch(/^0x/);
});

test('keys are overwritten after every operation, also after one that fails', async () => {
  // Holds the arrays themselves, not copies, so that overwriting them later shows here.
  const seen: Uint8Array[] = [];
  const crypto: typeof DeviceSignerVaultCrypto = {
    ...DeviceSignerVaultCrypto,
    encrypt(input) {
      // Proves that the array watched held the real key at this point; otherwise the check for
      // zeros could pass on an empty buffer.
      expect([...input.plaintext]).toEqual([...hexToBytes(KEY)]);
      seen.push(input.key, input.plaintext);
      return DeviceSignerVaultCrypto.encrypt(input);
    },
    async decrypt(input) {
      // Noted before the call, so the data key is also watched when decryption fails.
      seen.push(input.key);
      const plaintext = await DeviceSignerVaultCrypto.decrypt(input);
      seen.push(plaintext);
      return plaintext;
    },
  };
  const vault = new DeviceSignerVault({
    crypto,
    envelopeStorage: SecureStoreDeviceSignerEnvelopeStorage,
    keyProtector: KeychainDeviceSignerKeyProtector,
  });
  const request = {
    ...binding,
    importMethod: 'magic_export',
    material,
    reason: 'order_signature',
    review: anything,
  } as const;
  jest.spyOn(keychain, 'set').mockRejectedValueOnce(new Error('no'));
  await expect(vault.importSigner(request)).rejects.toMatchObject({ code: 'STORAGE_FAILED' });
  await vault.importSigner(request);
  await vault.signMessage({ ...request, message: 'hello' });
  // Decryption succeeds and signing then fails, as there is no type to sign.
  const typedData = { domain: {}, types: {}, message: {} };
  await expect(vault.signTypedData({ ...request, typedData })).rejects.toMatchObject({
    code: 'SIGNING_FAILED',
  });
  await editEnvelope({ createdAt: 1 });
  await expect(vault.signMessage({ ...request, message: '' })).rejects.toMatchObject({ code: 'CORRUPTED' });

  // Two imports give 2 * 2 arrays, the message and the typed data 2 each, and the edited envelope
  // only its data key: 4 + 2 + 2 + 1 = 9.
  expect(seen).toHaveLength(9);
  expect(seen.filter((bytes) => bytes.some(Boolean))).toEqual([]);
});
