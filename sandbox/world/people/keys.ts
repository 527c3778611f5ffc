import { ed25519 } from '@noble/curves/ed25519.js';
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { blake2b } from '@noble/hashes/blake2.js';
import { sha512 } from '@noble/hashes/sha2.js';
import { bytesToHex, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { base58 } from '@scure/base';
import { publicKeyToAddress } from 'viem/accounts';
import type { Sandbox } from '../../sandbox.ts';

export interface WalletKey {
  id: string;
  chain: 'ethereum' | 'solana' | 'sui';
  curve: 'secp256k1' | 'ed25519';
  address: string;
  publicKey: string;
  privateKey: Uint8Array;
}

/** A person's three keys: made from the sandbox's seed and the person's id, so always the same in one run. */
export function makeKeys(sandbox: Sandbox, personId: string): WalletKey[] {
  const seed = sandbox.chance('wallet keys').next();
  const secret = (name: string, length: number) =>
    sha512(utf8ToBytes(`${seed}/${personId}/${name}`)).slice(0, length);
  const evm = secp256k1.keygen(secret('evm', 48));
  const solana = ed25519.keygen(secret('solana', 32));
  const sui = ed25519.keygen(secret('sui', 32));
  // An id is whatever the service likes, so it must survive as a storage key and within an address.
  const id = (ending: string) => `mpc|wallet:${personId}-${ending}`;
  return [
    {
      id: id('evm'),
      chain: 'ethereum',
      curve: 'secp256k1',
      address: publicKeyToAddress(`0x${bytesToHex(secp256k1.getPublicKey(evm.secretKey, false))}`),
      publicKey: bytesToHex(evm.publicKey),
      privateKey: evm.secretKey,
    },
    {
      id: id('sui'),
      chain: 'sui',
      curve: 'ed25519',
      address: `0x${bytesToHex(blake2b(Uint8Array.of(0, ...sui.publicKey), { dkLen: 32 }))}`,
      publicKey: bytesToHex(sui.publicKey),
      privateKey: sui.secretKey,
    },
    {
      id: id('sol'),
      chain: 'solana',
      curve: 'ed25519',
      address: base58.encode(solana.publicKey),
      publicKey: bytesToHex(solana.publicKey),
      privateKey: solana.secretKey,
    },
  ];
}

/** r, s and the recovery byte. With `highS`, s is the high one of its two forms, as such services send it. */
export function signHash(hash: Uint8Array, key: Uint8Array, highS: boolean): Uint8Array {
  const [recovery = 0, ...rs] = secp256k1.sign(hash, key, { prehash: false, format: 'recovered' });
  if (!highS) return Uint8Array.of(...rs, recovery);
  const low = BigInt(`0x${bytesToHex(Uint8Array.from(rs.slice(32)))}`);
  const high = hexToBytes((secp256k1.Point.Fn.ORDER - low).toString(16).padStart(64, '0'));
  return Uint8Array.of(...rs.slice(0, 32), ...high, recovery ^ 1);
}
