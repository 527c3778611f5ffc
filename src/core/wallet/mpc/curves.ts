export type Curve = 'secp256k1' | 'ed25519';

const CURVE_OF_CHAIN: Record<string, Curve> = {
  ethereum: 'secp256k1',
  bsc: 'secp256k1',
  polygon: 'secp256k1',
  solana: 'ed25519',
  sui: 'ed25519',
};

function curveOfChain(chain: string | undefined): Curve | undefined {
  return chain !== undefined && Object.hasOwn(CURVE_OF_CHAIN, chain) ? CURVE_OF_CHAIN[chain] : undefined;
}

/** The curve a wallet signs on. What the service says of the curve counts more than the chain's name. */
export function curveOfWallet(wallet: { curve?: string; chain?: string }): Curve | undefined {
  if (wallet.curve === 'secp256k1' || wallet.curve === 'ed25519') return wallet.curve;
  return curveOfChain(wallet.chain);
}

/** The chain that the ending of a wallet's id tells; otherwise the usual one of its curve. */
export function deriveChainFromWalletId(walletId: string, curve: string | undefined): string {
  if (walletId.endsWith('-evm')) return 'ethereum';
  if (walletId.endsWith('-sol')) return 'solana';
  if (walletId.endsWith('-sui')) return 'sui';
  return curve === 'ed25519' ? 'solana' : 'ethereum';
}
