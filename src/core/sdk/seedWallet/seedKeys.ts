import { ed25519 } from '@noble/curves/ed25519.js';
import { hmac } from '@noble/hashes/hmac.js';
import { sha512 } from '@noble/hashes/sha2.js';
import { concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { base58 } from '@scure/base';
import { mnemonicToSeedSync, validateMnemonic } from '@scure/bip39';
import { wordlist } from '@scure/bip39/wordlists/english.js';
import { mnemonicToAccount } from 'viem/accounts';

// The key libraries are heavy: load this module only when a seed is opened.
export { generateMnemonic } from '@scure/bip39';
export { wordlist };

export interface SeedKeys {
  /** Base58 of the ed25519 public key, which is also the Solana address. */
  solanaAddress: string;
  evmAddress: string;
  evmPublicKey: string;
  /** The Solana key's signature in base58. */
  sign(message: Uint8Array): string;
}

/** The first Solana and the first EVM account of a recovery phrase, or undefined when it is not one. */
export function openSeed(phrase: string, solanaPath: string): SeedKeys | undefined {
  if (!validateMnemonic(phrase, wordlist)) return undefined;
  const secretKey = deriveEd25519(mnemonicToSeedSync(phrase), solanaPath);
  const evm = mnemonicToAccount(phrase);
  return {
    solanaAddress: base58.encode(ed25519.getPublicKey(secretKey)),
    evmAddress: evm.address,
    evmPublicKey: evm.publicKey,
    sign: (message) => base58.encode(ed25519.sign(message, secretKey)),
  };
}

/** SLIP-0010 for ed25519, where every step of the path is hardened. */
export function deriveEd25519(seed: Uint8Array, path: string): Uint8Array {
  let node = hmac(sha512, utf8ToBytes('ed25519 seed'), seed);
  for (const step of path.split('/').slice(1)) {
    const index = new Uint8Array(4);
    new DataView(index.buffer).setUint32(0, Number.parseInt(step, 10) + 0x80000000);
    node = hmac(sha512, node.slice(32), concatBytes(new Uint8Array(1), node.slice(0, 32), index));
  }
  return node.slice(0, 32);
}
