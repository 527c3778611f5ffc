import { ctr } from '@noble/ciphers/aes.js';
import { scryptAsync } from '@noble/hashes/scrypt.js';
import { keccak_256 } from '@noble/hashes/sha3.js';
import { bytesToHex, concatBytes, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import * as v from 'valibot';
import { pbkdf2Sha256 } from '@/platform/crypto';

const Bytes = v.pipe(
  v.string(),
  v.transform((hex) => hexToBytes(hex.replace(/^0x/, ''))),
);

const cipher = {
  cipher: v.literal('aes-128-ctr'),
  ciphertext: Bytes,
  cipherparams: v.object({ iv: Bytes }),
  mac: Bytes,
};

const Sealed = v.variant('kdf', [
  v.object({
    ...cipher,
    kdf: v.literal('scrypt'),
    kdfparams: v.object({ salt: Bytes, n: v.number(), r: v.number(), p: v.number() }),
  }),
  v.object({
    ...cipher,
    kdf: v.literal('pbkdf2'),
    kdfparams: v.object({ salt: Bytes, c: v.number(), prf: v.literal('hmac-sha256') }),
  }),
]);

/** Wallets differ in how they spell the field. */
const Keystore = v.union([v.object({ crypto: Sealed }), v.object({ Crypto: Sealed })]);

/** The private key in a JSON keystore of the Web3 Secret Storage format. */
export async function decryptKeystore(json: string, password: string): Promise<string> {
  const keystore = v.parse(Keystore, JSON.parse(json));
  const sealed = 'crypto' in keystore ? keystore.crypto : keystore.Crypto;
  const key = await deriveKey(sealed, utf8ToBytes(password));
  const mac = keccak_256(concatBytes(key.slice(16), sealed.ciphertext));
  if (bytesToHex(mac) !== bytesToHex(sealed.mac)) throw new Error('Incorrect keystore password');
  return `0x${bytesToHex(ctr(key.slice(0, 16), sealed.cipherparams.iv).decrypt(sealed.ciphertext))}`;
}

function deriveKey(
  { kdf, kdfparams }: v.InferOutput<typeof Sealed>,
  password: Uint8Array,
): Promise<Uint8Array> {
  const { salt } = kdfparams;
  return kdf === 'scrypt'
    ? scryptAsync(password, salt, { N: kdfparams.n, r: kdfparams.r, p: kdfparams.p, dkLen: 32 })
    : pbkdf2Sha256({ password, salt, iterations: kdfparams.c, length: 32 });
}
