import type { PortfolioToken } from '@/core/assets/portfolio/portfolioToken';

/** A token on Base that nobody holds. */
export const aToken = (symbol: string, more: Partial<PortfolioToken> = {}): PortfolioToken => ({
  chainID: 'base',
  address: `0x${symbol}`,
  symbol,
  name: `${symbol} coin`,
  decimals: 18,
  balance: '0',
  uiAmount: 0,
  holders: 0,
  categories: [],
  priceUsd: 0,
  valueUsd: 0,
  ...more,
});
