/*
 * Hooks that read the analytics of traders, baskets and signals through the insights client. Each
 * one pairs a key from `traderIntelligenceKeys` with a schema, a call of the client and a `KEEP`
 * entry, and leaves the running of the query to `useInsightsQuery` or, where one wallet is meant,
 * `useTraderQuery`. Whatever a call depends on has to stand in its key too, or two different
 * questions would share one answer.
 */
import type { EmergingWinnersParams } from '@/core/predictions/insights/TraderInsightsClient';
import { EmergingWinners, PlainAnswer, TraderScore } from './traderRecords';
import { KEEP, useInsightsQuery, useTraderQuery } from './useInsightsQuery';

/** `minWinRate` is a fraction here, unlike the win rates of records. */
export type EmergingWinnersFilter = EmergingWinnersParams;

/**
 * A field that is undefined counts as left out when the key is hashed, so `{}` and `{ limit:
 * undefined }` share one entry.
 */
interface SignalReplayParams {
  limit?: number;
  offset?: number;
  signalType?: string;
}

type Address = string | null | undefined;
type BasketId = string | number | null | undefined;

/**
 * Query matches keys by their beginning, so invalidating `all` reaches every key below it. The
 * second word keeps apart what has the same id: basket 3 and the consensus of basket 3 are two
 * entries.
 */
export const traderIntelligenceKeys = {
  all: ['trader-intelligence'],
  // Objects within a key are hashed with their fields sorted, so `{ limit: 3, maxTrades: 90 }` and
  // the same fields in the other order are one entry and one request.
  emergingWinners: (filters: EmergingWinnersFilter) =>
    ['trader-intelligence', 'emerging-winners', filters] as const,
  // The address goes in as written, so unlike the key of highlights two spellings in different
  // letter case make two entries.
  traderScore: (address: Address) => ['trader-intelligence', 'score', address] as const,
  traderClassification: (address: Address) => ['trader-intelligence', 'classify', address] as const,
  traderDecay: (address: Address) => ['trader-intelligence', 'decay', address] as const,
  traderAlerts: (address: Address) => ['trader-intelligence', 'alerts', address] as const,
  // Not the entry of `traderInsightsKeys.baskets()`, though both are filled by `getBaskets`.
  // Invalidating one leaves the other as it was.
  baskets: () => ['trader-intelligence', 'baskets'] as const,
  basket: (id: BasketId) => ['trader-intelligence', 'basket', id] as const,
  basketConsensus: (id: BasketId) => ['trader-intelligence', 'basket-consensus', id] as const,
  basketSignals: () => ['trader-intelligence', 'basket-signals'] as const,
  signalReplay: (params: SignalReplayParams) => ['trader-intelligence', 'signal-replay', params] as const,
  signalThresholds: () => ['trader-intelligence', 'signal-thresholds'] as const,
  smartMoneyPositions: (marketId: string) =>
    ['trader-intelligence', 'smart-money-positions', marketId] as const,
  discoveryPresets: () => ['trader-intelligence', 'discovery-presets'] as const,
} as const;

/**
 * A plain truth test would also turn away basket 0.
 */
const isGiven = (id: BasketId) => id !== null && id !== undefined;

export const useEmergingWinners = (filters: EmergingWinnersFilter) =>
  useInsightsQuery({
    queryKey: traderIntelligenceKeys.emergingWinners(filters),
    schema: EmergingWinners,
    ask: (client) => client.getEmergingWinners(filters),
    keep: KEEP.lists,
  });

export const useTraderScore = (address: Address) =>
  useTraderQuery({
    address,
    queryKey: traderIntelligenceKeys.traderScore(address),
    schema: TraderScore,
    // `wallet` comes from `useTraderQuery`, not from `address`, which may be null, empty or no
    // address at all. For those nothing is asked.
    ask: (client, wallet) => client.getTraderScore(wallet),
    keep: KEEP.records,
  });

export const useTraderClassification = (address: Address) =>
  useTraderQuery({
    address,
    queryKey: traderIntelligenceKeys.traderClassification(address),
    schema: PlainAnswer,
    ask: (client, wallet) => client.classifyTrader(wallet),
    keep: KEEP.records,
  });

export const useTraderDecay = (address: Address) =>
  useTraderQuery({
    address,
    queryKey: traderIntelligenceKeys.traderDecay(address),
    schema: PlainAnswer,
    ask: (client, wallet) => client.getTraderDecay(wallet),
    keep: KEEP.records,
  });

export const useTraderAlerts = (address: Address) =>
  useTraderQuery({
    address,
    queryKey: traderIntelligenceKeys.traderAlerts(address),
    schema: PlainAnswer,
    ask: (client, wallet) => client.getTraderAlerts(wallet),
    keep: KEEP.alerts,
  });

/**
 * The second default lets callers write `useBaskets()` with no argument; without it, taking
 * `enabled` out of undefined would throw.
 */
export const useBaskets = ({ enabled = true }: { enabled?: boolean } = {}) =>
  useInsightsQuery({
    queryKey: traderIntelligenceKeys.baskets(),
    schema: PlainAnswer,
    ask: (client) => client.getBaskets(),
    keep: KEEP.records,
    enabled,
  });

/** 0 is a basket, too. */
export const useBasket = (id: BasketId) =>
  useInsightsQuery({
    queryKey: traderIntelligenceKeys.basket(id),
    schema: PlainAnswer,
    // While the id is missing `enabled` is false, so the empty string is there for the type. `??`
    // leaves 0 alone, where `||` would replace it.
    ask: (client) => client.getBasket(id ?? ''),
    keep: KEEP.records,
    enabled: isGiven(id),
  });

/** What the traders of a basket agree on. */
export const useBasketConsensus = (id: BasketId) =>
  useInsightsQuery({
    queryKey: traderIntelligenceKeys.basketConsensus(id),
    schema: PlainAnswer,
    ask: (client) => client.getBasketConsensus(id ?? ''),
    keep: KEEP.lists,
    enabled: isGiven(id),
  });

export const useBasketSignals = () =>
  useInsightsQuery({
    queryKey: traderIntelligenceKeys.basketSignals(),
    schema: PlainAnswer,
    ask: (client) => client.getBasketSignals(),
    keep: KEEP.alerts,
  });

/** Past signals, and what became of them. */
export const useSignalReplay = (params: SignalReplayParams) =>
  useInsightsQuery({
    queryKey: traderIntelligenceKeys.signalReplay(params),
    schema: PlainAnswer,
    // The same `params` go into the key and the call, so each offset and each signal type is kept
    // as an entry of its own.
    ask: (client) => client.getSignalReplay(params),
    keep: KEEP.lists,
  });

export const useSignalThresholds = () =>
  useInsightsQuery({
    queryKey: traderIntelligenceKeys.signalThresholds(),
    schema: PlainAnswer,
    ask: (client) => client.getSignalThresholds(),
    keep: KEEP.records,
  });

/** Where the traders with an edge have their money in one market. */
export const useSmartMoneyPositions = (marketId: string) =>
  useInsightsQuery({
    queryKey: traderIntelligenceKeys.smartMoneyPositions(marketId),
    schema: PlainAnswer,
    // An empty id means that no market is chosen yet, and `enabled` then holds the query back.
    ask: (client) => client.getSmartMoneyPositions(marketId),
    keep: KEEP.lists,
    enabled: marketId !== '',
  });
