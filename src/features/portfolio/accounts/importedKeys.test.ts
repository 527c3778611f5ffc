/*
 * Checks the path from typed text to signatures, with viem's own accounts and the ed25519 library
 * as the reference for what the imported keys should produce. The same phrase and key serve the
 * tests of text checking, wallet proofs and the transient signer. The last test feeds unusable
 * text to both ways of opening a key and compares the whole failure, so that none of the text can
 * leak through it.
 */
import { ed25519 } from '@noble/curves/ed25519.js';
import { base58 } from '@scure/base';
import { anything } from '@test/anything';
import { verifyMessage } from 'viem';
import { mnemonicToAccount, privateKeyToAccount } from 'viem/accounts';
import { normalizeImportMaterial, validImportMaterial } from './import/importMaterial';
import { createImportedWalletProof, type ImportMaterial } from './importedWalletProof';
import { createTransientLinkedPredictionSigner } from './transientSigner';

/**
 * Twelve words with a valid BIP-39 checksum; the last word carries it, so another last word can
 * make the phrase invalid.
 */
const PHRASE = `${'abandon '.repeat(11)}about`;
const KEY = `0x${'1f'.repeat(32)}` as const;
/**
 * The spaces and line breaks around both values are deliberate: the proof and the signer get them
 * without a prior call of `normalizeImportMaterial`.
 */
const phrase: ImportMaterial = { kind: 'seed_phrase', value: ` ${PHRASE}\n` };
const key: ImportMaterial = { kind: 'private_key', value: `${KEY} ` };
const owner = privateKeyToAccount(KEY);

test('typed text is taken as people copy it, and refused when it is no key', () => {
  // The third entry is the normalized text, or false for a refusal. Twelve times the same word
  // fails the checksum, a key cut by one character has 63 hex digits instead of 64, and 64 times
  // `f` lies above the order of the secp256k1 curve.
  const cases: [ImportMaterial['kind'], string, string | false][] = [
    ['seed_phrase', `\n${PHRASE.toUpperCase().replaceAll(' ', '  \n')} `, PHRASE],
    ['seed_phrase', PHRASE.replace('about', 'abandon'), false],
    ['seed_phrase', KEY, false],
    ['private_key', ` ${KEY.slice(2).toUpperCase()}\n`, KEY],
    ['private_key', KEY.replace('0x', '0X'), KEY],
    ['private_key', KEY.slice(0, -1), false],
    ['private_key', '0'.repeat(64), false],
    ['private_key', 'f'.repeat(64), false],
  ];
  for (const [kind, text, expected] of cases) {
    // A refused text stops at `&&`, so false is compared and the text is never normalized.
    expect(validImportMaterial(kind, text) && normalizeImportMaterial(kind, text)).toBe(expected);
  }
});

test('a phrase proves an Ethereum and a Solana wallet, a key only the first', async () => {
  const proof = await createImportedWalletProof(phrase);
  const { address } = mnemonicToAccount(PHRASE);
  // The address that other wallets show for this phrase.
  expect(proof).toMatchObject({ address, solanaAddress: 'HAgk14JpMQLgt6rVgv7cBQFJWFto5Dqxi472uT3DKpqk' });
  // The umbrella takes three bytes in UTF-8, so a signature over differently encoded text would
  // not verify.
  const { signature, solanaSignature } = await proof.sign('Prove it: ☂');
  expect(
    await verifyMessage({ address, message: 'Prove it: ☂', signature: signature as `0x${string}` }),
  ).toBe(true);
  const [signed, publicKey] = [solanaSignature, proof.solanaAddress].map((text) => base58.decode(text ?? ''));
  expect(
    ed25519.verify(signed as Uint8Array, new TextEncoder().encode('Prove it: ☂'), publicKey as Uint8Array),
  ).toBe(true);

  const plain = await createImportedWalletProof(key);
  expect(plain.solanaAddress).toBeUndefined();
  expect(await plain.sign('hello')).toEqual({ signature: await owner.signMessage({ message: 'hello' }) });
});

test('a proof that is cleared signs nothing, not even what is under way', async () => {
  const proof = await createImportedWalletProof(phrase);
  // Not awaited on purpose: `sign` passes its first check and waits for the text review, then
  // `clear` runs, and the check after the review rejects. The second `clear` shows that repeating
  // it does no harm.
  const running = proof.sign('hello');
  proof.clear();
  proof.clear();
  await expect(running).rejects.toThrow('Wallet import was cancelled');
  await expect(proof.sign('hello')).rejects.toThrow('Wallet import was cancelled');
});

test('the transient signer signs for its own address, each request once', async () => {
  // The lower-case address shows that the comparison ignores the checksum capitals.
  const signer = await createTransientLinkedPredictionSigner(key, owner.address.toLowerCase());
  const types = { Mail: [{ name: 'count', type: 'uint256' }] };
  const typedData = { domain: { name: 'Post' }, types, message: { count: 5 } };
  // Names the domain type explicitly, which must not change the signature: requests `a` and `b`
  // expect the same one.
  const withDomain = { ...typedData, types: { ...types, EIP712Domain: [{ name: 'name', type: 'string' }] } };
  const requests = [
    { id: 'a', kind: 'typed_data', typedData, review: anything },
    { id: 'b', kind: 'typed_data', typedData: withDomain, review: anything },
    { id: 'c', kind: 'message', message: Uint8Array.of(1, 2), review: anything },
  ] as const;
  const batch = { userId: '7', signerAddress: owner.address };
  const signatures = await signer.signBatch({ ...batch, requests });
  // Signatures can be compared as text because viem's ECDSA nonces are deterministic. The number 5
  // in the request and the bigint 5n here encode to the same uint256.
  const expected = await owner.signTypedData({ ...typedData, primaryType: 'Mail', message: { count: 5n } });
  expect(signatures).toEqual({
    a: expected,
    b: expected,
    c: await owner.signMessage({ message: { raw: '0x0102' } }),
  });

  const other = mnemonicToAccount(PHRASE).address;
  const mismatch = 'The imported signer does not match this account.';
  // The address is checked twice, at creation and again for each batch, so a signer that was made
  // properly still refuses a batch for another account.
  await expect(signer.signBatch({ ...batch, signerAddress: other, requests })).rejects.toThrow(mismatch);
  await expect(createTransientLinkedPredictionSigner(key, other)).rejects.toThrow(mismatch);
  // Signatures are returned by request id, so a second `a` would collide with the first; the whole
  // batch is refused.
  for (const id of ['a', '']) {
    const twice = [requests[0], { ...requests[2], id }];
    await expect(signer.signBatch({ ...batch, requests: twice })).rejects.toThrow(
      'The account setup signing request is invalid.',
    );
  }
});

test('no failure quotes the material', async () => {
  const secret = 'zoo wrong correct horse battery staple';
  for (const kind of ['seed_phrase', 'private_key'] as const) {
    for (const open of [
      createImportedWalletProof,
      (material: ImportMaterial) => createTransientLinkedPredictionSigner(material, owner.address),
    ]) {
      // The failure is caught as a value to compare all its parts. `cause` must be undefined too,
      // since a wrapped library error could quote the secret.
      const failure = await open({ kind, value: secret }).catch((error) => error);
      expect([failure.name, failure.message, failure.cause]).toEqual([
        'DeviceSignerVaultError',
        'The signer material could not be imported.',
        undefined,
      ]);
    }
  }
});
