/** A family of chains that share one wallet. */
export type WalletChain = 'evm' | 'solana';
