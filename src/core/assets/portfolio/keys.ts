/** Where balances stand in the server-state cache. */

type Address = string | null | undefined;

export const chainPortfolioV2Keys = {
  all: ['chain-platform', 'portfolio'],
  data: (user: string, accountSet: string, chains: string) =>
    ['chain-platform', 'portfolio', user, accountSet, chains] as const,
} as const;

/** The legacy wallet portfolio. */
export const portfolioKeys = {
  all: ['portfolio'],
  dataAll: ['portfolio', 'data'],
  data: (scope = 'anonymous') => ['portfolio', 'data', scope] as const,
} as const;

export const walletOnlyEvmBalanceKeys = {
  all: ['wallet-only-evm-balances'],
  balances: (evmAddress: Address) => ['wallet-only-evm-balances', evmAddress || undefined] as const,
} as const;

export const polygonBalanceKeys = {
  all: ['polygon-balances'],
  balances: (evmAddress: Address, proxyAddress: Address) =>
    ['polygon-balances', evmAddress || undefined, proxyAddress || undefined] as const,
} as const;
