const FAMILY = 'hyperliquid';

const optional = (element?: string) => (element ? [element] : []);

/** The cache keys of Hyperliquid's data. Readers of spot and outcome data append the network. */
export const hyperliquidKeys = {
  all: [FAMILY] as const,
  /** The data's first entry is the main dex; the others follow in the order of the key. */
  allMarkets: (dexes: readonly string[]) => [FAMILY, 'allMarkets', ...[...dexes].sort()] as const,
  orderBook: (coin: string) => [FAMILY, 'orderBook', coin] as const,
  recentTrades: (coin: string) => [FAMILY, 'marketTrades', coin] as const,
  ohlcv: (coin: string, interval?: string) => [FAMILY, 'ohlcv', coin, ...optional(interval)] as const,
  predictedFundings: () => [FAMILY, 'predictedFundings'] as const,
  accountBalance: (owner: string, dex = 'default') => [FAMILY, 'account', 'balance', owner, dex] as const,
  positions: (owner: string, dex = 'default') => [FAMILY, 'account', 'positions', owner, dex] as const,
  openOrders: (owner: string, dex = 'default') => [FAMILY, 'orders', 'open', owner, dex] as const,
  historicalOrders: (owner: string) => [FAMILY, 'orders', 'history', owner] as const,
  trades: (owner: string) => [FAMILY, 'trades', owner] as const,
  /** For a query that has no owner yet. */
  disabled: (name: string) => [FAMILY, 'disabled', name] as const,
  builderConfig: () => [FAMILY, 'builderConfig'] as const,
  builderFeeStatus: (owner: string, builder: string) =>
    [FAMILY, 'builderFee', owner.toLowerCase(), builder.toLowerCase()] as const,
  twapStates: (owner: string, dex = 'main') =>
    [FAMILY, 'orders', 'twapStates', owner.toLowerCase(), dex] as const,
  userAbstraction: (owner: string) => [FAMILY, 'userAbstraction', owner.toLowerCase()] as const,
  spotMarkets: () => [FAMILY, 'spot', 'markets'] as const,
  spotBalance: (owner: string) => [FAMILY, 'spot', 'balance', owner] as const,
  spotOrderBook: (coin: string) => [FAMILY, 'spot', 'orderBook', coin] as const,
  spotCandles: (coin: string, interval?: string) =>
    [FAMILY, 'spot', 'candles', coin, ...optional(interval)] as const,
  outcomeMeta: () => [FAMILY, 'prediction', 'outcomeMeta'] as const,
  outcomeTemplates: () => [FAMILY, 'prediction', 'outcomeTemplates'] as const,
  settledOutcomes: (outcomeIds: readonly number[]) =>
    [FAMILY, 'prediction', 'settledOutcomes', ...[...outcomeIds].sort((a, b) => a - b)] as const,
};
