import { ed25519 } from '@noble/curves/ed25519.js';
import { base58 } from '@scure/base';
import { bytesToHex, type Hex, hexToBytes } from 'viem';
import type { Sandbox } from '../sandbox.ts';
import { readTransaction } from '../world/chains/solana/wire.ts';
import { makeKeys, signHash } from '../world/people/keys.ts';

/** What a person's own wallets sign, for tests that do without the wallet service. */

function keyOf(sandbox: Sandbox, personId: string, chain: 'ethereum' | 'solana') {
  const key = makeKeys(sandbox, personId).find((one) => one.chain === chain);
  if (!key) throw new Error(`${personId} has no ${chain} key`);
  return key;
}

/** 65 bytes: r, the low s, and 27 or 28. */
export function signHashAs(sandbox: Sandbox, personId: string, hash: Hex): Hex {
  const { privateKey } = keyOf(sandbox, personId, 'ethereum');
  const signature = signHash(hexToBytes(hash), privateKey, false);
  return bytesToHex(Uint8Array.of(...signature.slice(0, 64), (signature[64] ?? 0) + 27));
}

/** Puts the person's signature on a Solana transaction, and gives it alone in base58, too. */
export function signSolanaAs(sandbox: Sandbox, personId: string, transactionBase64: string) {
  const { address, privateKey } = keyOf(sandbox, personId, 'solana');
  const bytes = new Uint8Array(Buffer.from(transactionBase64, 'base64'));
  const { message, signers, signatures } = readTransaction(bytes);
  const place = [...signers].indexOf(address);
  if (place < 0) throw new Error(`${address} need not sign this`);
  const signature = ed25519.sign(message, privateKey);
  // All signatures stand before the message, after their number.
  const start = bytes.length - message.length - signatures.length * 64;
  bytes.set(signature, start + place * 64);
  return {
    signedTransactionBase64: Buffer.from(bytes).toString('base64'),
    signature: base58.encode(signature),
  };
}
