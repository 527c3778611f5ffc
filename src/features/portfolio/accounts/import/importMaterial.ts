import { secp256k1 } from '@noble/curves/secp256k1.js';
import { hexToBytes } from '@noble/hashes/utils.js';
import { validateMnemonic } from '@scure/bip39';
import { wordlist } from '@scure/bip39/wordlists/english.js';
import { openSigningKey, privateKeyOf } from '@/core/trading/linked/signer/signerKeys';
import { failingAs } from '@/core/trading/linked/signer/vaultErrors';
import type { ImportMaterial } from '../importedWalletProof';

// The word list is large: load this file when a text is to be checked.

type ImportKind = ImportMaterial['kind'];

/** Phrases are copied with line breaks and capitals, keys with and without "0x". */
export function normalizeImportMaterial(kind: ImportKind, text: string): string {
  const words = text.normalize('NFKD').toLowerCase().trim().split(/\s+/);
  return kind === 'seed_phrase' ? words.join(' ') : `0x${words.join('').replace(/^0x/, '')}`;
}

/** Whether it is a recovery phrase with a good checksum, or a private key of an EVM wallet. */
export function validImportMaterial(kind: ImportKind, text: string): boolean {
  const value = normalizeImportMaterial(kind, text);
  if (kind === 'seed_phrase') return validateMnemonic(value, wordlist);
  return /^0x[0-9a-f]{64}$/.test(value) && secp256k1.utils.isValidSecretKey(hexToBytes(value.slice(2)));
}

/** The EVM address that the material controls: of a phrase, its first account. */
export const deriveEoaAddress = (material: ImportMaterial): Promise<string> =>
  failingAs('badMaterial', async () => {
    const privateKey = await privateKeyOf(material);
    try {
      return (await openSigningKey(privateKey)).address;
    } finally {
      privateKey.fill(0);
    }
  });
