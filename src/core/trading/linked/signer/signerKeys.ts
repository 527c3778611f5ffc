import { hexToBytes } from '@noble/hashes/utils.js';
import type { Hex, TransactionSerializable, TypedData } from 'viem';
import { SolanaDerivationPath } from '@/core/sdk/environment';
import type { Review, Reviewed } from '@/core/wallet/signing/review';
import { outermostType } from '@/core/wallet/signing/signWithMPC';
import type { LinkedTypedData } from '../linkedAccountRecords';
import { vaultError } from './vaultErrors';

/** What can be done with a key in the clear. The libraries are loaded when the first key is. */

export interface SignerMaterial {
  kind: 'private_key' | 'seed_phrase';
  value: string;
}

/** A message is signed as a personal message: its bytes, or the UTF-8 bytes of a text. */
export type SigningRequest =
  | { id: string; kind: 'message'; message: string | Uint8Array; review: Review<string | Uint8Array> }
  | { id: string; kind: 'typed_data'; typedData: LinkedTypedData; review: Review<LinkedTypedData> };

/** All of them are reviewed before the key is unlocked for the first. */
export async function reviewRequests(requests: readonly SigningRequest[]) {
  const signatures = new Map<string, (key: SigningKey) => string>();
  for (const request of requests) {
    if (!request.id || signatures.has(request.id)) return undefined;
    if (request.kind === 'message') {
      const message = await request.review.pass(request.message);
      signatures.set(request.id, (key) => key.signMessage(message));
    } else {
      const typedData = await request.review.pass(request.typedData);
      signatures.set(request.id, (key) => key.signTypedData(typedData));
    }
  }
  return (key: SigningKey): Record<string, string> =>
    Object.fromEntries([...signatures].map(([id, sign]) => [id, sign(key)]));
}

export type SigningKey = Awaited<ReturnType<typeof openSigningKey>>;

/** In lower case. An address in mixed case must carry its checksum. */
export async function checkSignerAddress(address: string): Promise<string> {
  const { isAddress } = await import('viem/utils');
  const isOfOneCase = address.slice(2) === address.slice(2).toUpperCase();
  if (!isAddress(address, { strict: !isOfOneCase })) throw vaultError('badAddress');
  return address.toLowerCase();
}

/** The caller overwrites the bytes when it is done with them. */
export async function privateKeyOf(material: SignerMaterial): Promise<Uint8Array> {
  if (material.kind === 'private_key') return hexToBytes(material.value.trim().replace(/^0x/i, ''));
  return (await keysOfPhrase(material)).ethereum.slice();
}

interface PhraseKeys {
  ethereum: Uint8Array;
  /** The seed of an ed25519 key pair. */
  solana: Uint8Array;
}

const openPhrases = new WeakMap<SignerMaterial, Promise<PhraseKeys>>();

/**
 * The keys of a phrase's first accounts. They take a phone seconds to derive, and one import needs them in several
 * places, so they stay with the material until `forgetMaterial`.
 */
export function keysOfPhrase(material: SignerMaterial): Promise<PhraseKeys> {
  const known = openPhrases.get(material);
  if (known) return known;
  const keys = deriveKeys(material.value.trim());
  openPhrases.set(material, keys);
  return keys;
}

export async function forgetMaterial(material: SignerMaterial): Promise<void> {
  const keys = await openPhrases.get(material)?.catch(() => undefined);
  openPhrases.delete(material);
  keys?.ethereum.fill(0);
  keys?.solana.fill(0);
}

async function deriveKeys(phrase: string): Promise<PhraseKeys> {
  const [{ mnemonicToSeed, validateMnemonic }, { HDKey }, { deriveEd25519, wordlist }] = await Promise.all([
    import('@scure/bip39'),
    import('@scure/bip32'),
    import('@/core/sdk/seedWallet/seedKeys'),
  ]);
  if (!validateMnemonic(phrase, wordlist)) throw vaultError('badMaterial');
  const seed = await mnemonicToSeed(phrase);
  const ethereum = HDKey.fromMasterSeed(seed).derive("m/44'/60'/0'/0/0").privateKey;
  const solana = deriveEd25519(seed, SolanaDerivationPath);
  seed.fill(0);
  if (!ethereum) throw vaultError('badMaterial');
  return { ethereum, solana };
}

/** Signs straight from the bytes, so that the key is never copied into a text, which nobody could overwrite. */
export async function openSigningKey(privateKey: Uint8Array) {
  const [{ secp256k1 }, evm] = await Promise.all([
    import('@noble/curves/secp256k1.js'),
    import('viem/utils'),
  ]);
  const publicKey = secp256k1.getPublicKey(privateKey, false);

  function sign(hash: Hex) {
    const signed = secp256k1.sign(evm.hexToBytes(hash), privateKey, { prehash: false, format: 'recovered' });
    const yParity = signed[0] ?? 0;
    const [r, s] = [evm.bytesToHex(signed.subarray(1, 33)), evm.bytesToHex(signed.subarray(33))];
    return { r, s, yParity, v: BigInt(27 + yParity) };
  }
  function signAsHex(hash: Hex): Hex {
    const { r, s, v } = sign(hash);
    return evm.concatHex([r, s, evm.numberToHex(v)]);
  }

  return {
    address: `0x${evm.keccak256(publicKey.subarray(1)).slice(-40)}`,
    signMessage: ({ request: message }: Reviewed<string | Uint8Array>) =>
      signAsHex(evm.hashMessage(typeof message === 'string' ? message : { raw: message })),
    signTypedData({ request }: Reviewed<LinkedTypedData>) {
      const {
        domain,
        types: { EIP712Domain: _, ...types },
        message,
      } = request;
      // A chain id that came as text would be left out of the domain without a word.
      const chain = typeof domain.chainId === 'string' && { chainId: BigInt(domain.chainId) };
      return signAsHex(
        evm.hashTypedData({
          domain: { ...domain, ...chain },
          types: types as TypedData,
          primaryType: outermostType(types),
          message,
        }),
      );
    },
    signTransaction: ({ request: transaction }: Reviewed<TransactionSerializable>): Hex =>
      evm.serializeTransaction(transaction, sign(evm.keccak256(evm.serializeTransaction(transaction)))),
  };
}
