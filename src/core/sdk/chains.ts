/** The chains on which people hold wallets. */
export const APP_CHAIN = {
  SOLANA: 'solana',
  BSC: 'bsc',
  BASE: 'base',
  POLYGON: 'polygon',
  ROBINHOOD: 'robinhood',
} as const;

export type AppChain = (typeof APP_CHAIN)[keyof typeof APP_CHAIN];
