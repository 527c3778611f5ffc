/*
 * Holds a fixed set of tokens outside the catalogue, each with a different treatment, and finds
 * them by chain and address.
 */
import type { ChainKey } from './catalogue.ts';

/** A token that no catalogue lists, and what the chain platform makes of it when it turns up in a wallet. */
export interface StrayToken {
  chainID: ChainKey;
  address: string;
  symbol: string;
  name: string;
  decimals: number;
  visibility: 'visible' | 'hidden' | 'suspected_spam';
  /**
   * Null for the visible token, which needs no reason.
   */
  visibilityReason: string | null;
  /**
   * Check this before asking `tokenPrice`, which answers 1 for a symbol it doesn't know, such as
   * SEED.
   */
  hasPrice: boolean;
}

export const STRAY_TOKENS: readonly StrayToken[] = [
  {
    chainID: 'bsc',
    address: '0x7c41d0a9be35f2c6a81e4db09f3a57ec26b8d1f4',
    symbol: 'OLDC',
    name: 'Retired Coin',
    decimals: 18,
    visibility: 'hidden',
    visibilityReason: 'delisted',
    hasPrice: true,
  },
  {
    chainID: 'base',
    address: '0xe93b5a07cd4f18a2b6f0c7d35e8a91fb402dc6ae',
    symbol: 'GIFT',
    name: 'Claim your prize now',
    decimals: 18,
    visibility: 'suspected_spam',
    visibilityReason: 'unsolicited_airdrop',
    hasPrice: true,
  },
  {
    chainID: 'base',
    address: '0x4ab8f6e1c92d07b3fa5ce48d16a0b97c3fe25dab',
    symbol: 'SEED',
    name: 'Seedling',
    decimals: 18,
    visibility: 'visible',
    visibilityReason: null,
    hasPrice: false,
  },
];

/**
 * Only the given address is put in lower case, so listed ones must be written that way. A missing
 * address finds nothing.
 */
export const findStrayToken = (chain: string, address: string | undefined): StrayToken | undefined =>
  STRAY_TOKENS.find((token) => token.chainID === chain && token.address === address?.toLowerCase());
