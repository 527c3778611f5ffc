import { ARBITRUM_CHAIN_KEY } from '@/core/chains/walletOnlyChains';
import { APP_CHAIN } from '@/core/sdk/chains';
import { ETHEREUM_CHAIN } from './deliveryNetworks';

export const CONTRACT_RECIPIENT_VERDICT = {
  WALLET: 'wallet',
  BLOCKED_TOKEN_CONTRACT: 'blocked_token_contract',
} as const;

export interface ContractRecipientCheck {
  verdict: (typeof CONTRACT_RECIPIENT_VERDICT)[keyof typeof CONTRACT_RECIPIENT_VERDICT];
  tokenSymbol: string | null;
}

export const NO_CONTRACT_RECIPIENT: ContractRecipientCheck = {
  verdict: CONTRACT_RECIPIENT_VERDICT.WALLET,
  tokenSymbol: null,
};

/** Contracts that people copy by mistake, in lower case. What is sent to one of them is gone. */
const TOKEN_CONTRACTS: Readonly<Partial<Record<string, Readonly<Partial<Record<string, string>>>>>> = {
  [APP_CHAIN.BASE]: {
    '0x833589fcd6edb6e08f4c7c32d4f71b54bda02913': 'USDC',
    '0x4200000000000000000000000000000000000006': 'WETH',
    '0xfde4c96c8593536e31f229ea8f37b2ada2699bb2': 'USDT',
  },
  [APP_CHAIN.BSC]: {
    '0x8ac76a51cc950d9822d68b83fe1ad97b32cd580d': 'USDC',
    '0x55d398326f99059ff775485246999027b3197955': 'USDT',
    '0xbb4cdb9cbd36b01bd1cbaebf2de08d9173bc095c': 'WBNB',
  },
  [APP_CHAIN.POLYGON]: {
    '0x3c499c542cef5e3811e1192ce70d8cc03d5c3359': 'USDC',
    '0x2791bca1f2de4661ed88a30c99a7a9449aa84174': 'USDC.e',
    '0xc2132d05d31c914a87c6611c10748aeb04b58e8f': 'USDT',
    '0xc011a7e12a19f7b1f670d46f03b03f3342e82dfb': 'pUSD',
  },
  [ARBITRUM_CHAIN_KEY]: {
    '0xaf88d065e77c8cc2239327c5edb3a432268e5831': 'USDC',
    '0xff970a61a04b1ca14834a43f5de4533ebddb5cc8': 'USDC.e',
    '0xfd086bc7cd5c481dcc9c85ebe478a1c0b69fcbb9': 'USDT',
  },
  [ETHEREUM_CHAIN]: {
    '0xa0b86991c6218b36c1d19d4a2e9eb0ce3606eb48': 'USDC',
    '0xdac17f958d2ee523a2206206994597c13d831ec7': 'USDT',
    '0xc02aaa39b223fe8d0a0e5c4f27ead9083c756cc2': 'WETH',
  },
};

/** The symbol of the token whose contract stands at an address; null for any other address. */
export const findKnownTokenContract = (address: string, chain: string): string | null =>
  TOKEN_CONTRACTS[chain]?.[address.trim().toLowerCase()] ?? null;

/** Whether an address may receive money at all. */
export function checkContractRecipient(address: string, chain: string): ContractRecipientCheck {
  const tokenSymbol = findKnownTokenContract(address, chain);
  if (!tokenSymbol) return NO_CONTRACT_RECIPIENT;
  return { verdict: CONTRACT_RECIPIENT_VERDICT.BLOCKED_TOKEN_CONTRACT, tokenSymbol };
}
