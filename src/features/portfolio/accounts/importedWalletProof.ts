import { ed25519 } from '@noble/curves/ed25519.js';
import { utf8ToBytes } from '@noble/hashes/utils.js';
import { base58 } from '@scure/base';
import {
  keysOfPhrase,
  openSigningKey,
  privateKeyOf,
  type SignerMaterial,
} from '@/core/trading/linked/signer/signerKeys';
import { failingAs } from '@/core/trading/linked/signer/vaultErrors';
import { reviewProofText } from '@/core/wallet/signing/proofText';
import type { WalletLinkProof } from './walletLinks';

/** What somebody has typed to import a wallet, in the form in which the signers take it. */
export type ImportMaterial = SignerMaterial;

export interface ImportedWalletProof {
  address: string;
  /** Only a recovery phrase has one. */
  solanaAddress?: string;
  sign(message: string): Promise<WalletLinkProof>;
  /** Overwrites the keys. A signature that is still under way fails. */
  clear(): void;
}

/** Proves that the wallet is the person's. Only addresses and signatures leave it. */
export function createImportedWalletProof(material: ImportMaterial): Promise<ImportedWalletProof> {
  // No failure of the key libraries gets out: it may quote what they were given.
  return failingAs('badMaterial', async () => {
    const privateKey = await privateKeyOf(material);
    const ethereum = await openSigningKey(privateKey);
    const { getAddress } = await import('viem/utils');
    const solanaKey =
      material.kind === 'seed_phrase' ? (await keysOfPhrase(material)).solana.slice() : undefined;

    let isLive = true;
    const assertLive = () => {
      if (!isLive) throw new Error('Wallet import was cancelled');
    };
    return {
      address: getAddress(ethereum.address),
      ...(solanaKey && { solanaAddress: base58.encode(ed25519.getPublicKey(solanaKey)) }),
      async sign(message) {
        assertLive();
        const reviewed = await reviewProofText<string>().pass(message);
        assertLive();
        const signature = await failingAs('notSigned', () => ethereum.signMessage(reviewed));
        assertLive();
        if (!solanaKey) return { signature };
        return {
          signature,
          solanaSignature: base58.encode(ed25519.sign(utf8ToBytes(reviewed.request), solanaKey)),
        };
      },
      clear() {
        isLive = false;
        privateKey.fill(0);
        solanaKey?.fill(0);
      },
    };
  });
}
