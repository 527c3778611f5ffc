import type { ChainName } from '../tokens.ts';

export type EvmChainName = Exclude<ChainName, 'solana'>;

export interface Network {
  name: EvmChainName;
  chainId: number;
  /** Wei for one unit of gas: what a block burns, and what its maker wants on top. */
  baseFee: bigint;
  priorityFee: bigint;
  /** Milliseconds from block to block. */
  blockTime: number;
  /** Extra gas of every transaction, for its place on the chain below. */
  settlementGas: bigint;
}

const GWEI = 1_000_000_000n;

export const NETWORKS: Readonly<Record<EvmChainName, Network>> = {
  bsc: network('bsc', 56, 0n, GWEI, 750, 0n),
  base: network('base', 8453, GWEI / 100n, GWEI / 1000n, 2000, 0n),
  polygon: network('polygon', 137, 500n * GWEI, 30n * GWEI, 2000, 0n),
  robinhood: network('robinhood', 4663, GWEI / 100n, 0n, 250, 1400n),
  arbitrum: network('arbitrum', 42161, GWEI / 100n, 0n, 250, 2600n),
};

function network(
  name: EvmChainName,
  chainId: number,
  baseFee: bigint,
  priorityFee: bigint,
  blockTime: number,
  settlementGas: bigint,
): Network {
  return { name, chainId, baseFee, priorityFee, blockTime, settlementGas };
}

export const networkById = (chainId: number): Network | undefined =>
  Object.values(NETWORKS).find((network) => network.chainId === chainId);

export const isEvmChainName = (name: string): name is EvmChainName => Object.hasOwn(NETWORKS, name);
