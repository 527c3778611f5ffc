/** The first element of every query key. Add a new family here, in alphabetical order. */
export type QueryFamily =
  | 'app-versions'
  | 'auth'
  | 'chain-platform'
  | 'esports-token-ask'
  | 'funding-deposit'
  | 'gamification'
  | 'event-trades'
  | 'hip4'
  | 'history'
  | 'hyperliquid'
  | 'linked-prediction-account-balance'
  | 'linked-prediction-accounts'
  | 'linked-prediction-accounts-balance'
  | 'market-trades'
  | 'polygon-balances'
  | 'polymarket'
  | 'polymarket-activity'
  | 'polymarket-balance'
  | 'polymarket-closed-positions'
  | 'polymarket-orders'
  | 'polymarket-trades'
  | 'portfolio'
  | 'portfolio-pnl-history'
  | 'prediction'
  | 'prediction-cash'
  | 'prediction-combos'
  | 'prediction-market'
  | 'prediction-market-activity'
  | 'prediction-market-rules'
  | 'prediction-markets'
  | 'prediction-position-navigation-event'
  | 'prediction-positions'
  | 'prediction-smart-search'
  | 'social'
  | 'sports'
  | 'tokens'
  | 'trader-insights'
  | 'unified-event'
  | 'unified-markets'
  | 'unified-platform-balance'
  | 'unified-setup'
  | 'up-or-down'
  | 'wallet-only-evm-balances';

// Makes TanStack's own `QueryKey` begin with a family. A key that is built apart from its call needs `as const`.
declare module '@tanstack/react-query' {
  interface Register {
    queryKey: readonly [QueryFamily, ...unknown[]];
  }
}
