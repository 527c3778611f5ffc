/*
 * Hooks for the leaderboards and for single traders, with the keys that their answers are kept
 * under. Most hand a key, a schema and a call of the client to `useInsightsQuery` or
 * `useTraderQuery`. The official board runs its own query instead, because it starts from a page
 * kept on the device and can load without the client. Its key serves both Query and that kept
 * page, so a change to the key's shape also loses sight of pages already stored.
 */
import { useQuery } from '@tanstack/react-query';
import * as v from 'valibot';
import { fetchLeaderboardWithCache, readLeaderboardCache } from '@/core/sdk/caches/readCaches';
import { getAccessToken } from '@/core/session';
import { noteOwner } from '@/core/session/owner';
import { useTraderInsightsClient } from '../highlights/TraderInsightsProvider';
import { getOfficialPolymarketLeaderboard } from './officialLeaderboard';
import {
  CurrentPnlLeaderboard,
  EmergingWinners,
  type EmergingWinnerTrader,
  OfficialLeaderboard,
  type OfficialLeaderboardQuery,
  PlainAnswer,
  TraderPnlCurve,
} from './traderRecords';
import { KEEP, useInsightsQuery, useTraderQuery } from './useInsightsQuery';

export const traderInsightsKeys = {
  all: ['trader-insights'],
  hotHands: (limit: number) => ['trader-insights', 'hot-hands', limit] as const,
  emergingWinners: (limit: number) => ['trader-insights', 'emerging-winners', limit] as const,
  currentPnl: (limit: number) => ['trader-insights', 'current-pnl', limit] as const,
  // Spelled out field by field, with an empty string for a missing user or name, so that undefined
  // and "" are the same page. A new field of the query has to be added here as well, or different
  // pages would share one entry.
  officialPolymarketLeaderboard: (query: OfficialLeaderboardQuery) =>
    [
      'trader-insights',
      'official-polymarket-leaderboard',
      query.category,
      query.timePeriod,
      query.orderBy,
      query.limit,
      query.offset,
      query.user ?? '',
      query.userName ?? '',
    ] as const,
  baskets: () => ['trader-insights', 'baskets'] as const,
  copyScore: (address: string) => ['trader-insights', 'copy-score', address] as const,
  walletIntelligence: (address: string) => ['trader-insights', 'wallet-intelligence', address] as const,
  pnlCurve: (address: string, interval: string, fidelity: string) =>
    ['trader-insights', 'pnl-curve', address, interval, fidelity] as const,
  /** Letter case makes no other trader. */
  highlights: (id: string, limit: number) =>
    ['trader-insights', 'highlights', id.toLowerCase(), limit] as const,
} as const;

type Address = string | null | undefined;

/**
 * Minus infinity puts a missing figure below every real one. With 0 in its place, a trader without
 * a ratio would rank above one at -1.
 */
const sharpeOf = ({ sharpeRatio }: EmergingWinnerTrader) => sharpeRatio ?? Number.NEGATIVE_INFINITY;

/** The steadiest of the traders with an edge. A trader without the figure comes last. */
export function rankHotHands(
  traders: readonly EmergingWinnerTrader[],
  limit: number,
): EmergingWinnerTrader[] {
  // Two missing figures would give minus infinity less minus infinity, which is NaN and no valid
  // order, so equal ones are caught first. The sort is stable: ties stay in the order in which the
  // service sent them.
  const byRank = (one: EmergingWinnerTrader, other: EmergingWinnerTrader) =>
    sharpeOf(one) === sharpeOf(other) ? 0 : sharpeOf(other) - sharpeOf(one);
  // Copies first, since `sort` would reorder the caller's list.
  return [...traders].sort(byRank).slice(0, limit);
}

/**
 * The ranking is part of the schema, so the query's data is already sorted and cut. That is why
 * the limit shapes the schema as well as the key.
 */
const HotHands = (limit: number) =>
  v.pipe(
    EmergingWinners,
    v.transform(({ traders }) => rankHotHands(traders, limit)),
  );

export const useHotHandsTraders = (limit = 20) =>
  useInsightsQuery({
    queryKey: traderInsightsKeys.hotHands(limit),
    schema: HotHands(limit),
    // Asks for twice as many as are shown, so that the ranking has some to drop: a limit of 20
    // asks for 40 and keeps the 20 with the highest ratio.
    ask: (client) => client.getEmergingWinners({ limit: 2 * limit, maxTrades: 200 }),
    keep: KEEP.lists,
  });

/** Traders with an edge and few trades so far. */
export const useEmergingTraders = (limit = 20) =>
  useInsightsQuery({
    queryKey: traderInsightsKeys.emergingWinners(limit),
    schema: EmergingWinners,
    // The key holds the limit alone, which is enough only as long as the 50 is fixed here.
    ask: (client) => client.getEmergingWinners({ limit, maxTrades: 50 }),
    keep: KEEP.lists,
  });

export const useCurrentPnlLeaderboard = (limit = 10, enabled = true) =>
  useInsightsQuery({
    queryKey: traderInsightsKeys.currentPnl(limit),
    schema: CurrentPnlLeaderboard,
    ask: (client) => client.getCurrentPnlLeaderboard({ limit }),
    keep: KEEP.lists,
    enabled,
  });

/** Polymarket's own board. It shows at once what was last read of the same page, and also loads without a provider. */
export function useOfficialPolymarketLeaderboard(query: OfficialLeaderboardQuery, enabled = true) {
  const client = useTraderInsightsClient();
  const queryKey = traderInsightsKeys.officialPolymarketLeaderboard(query);
  // Empty strings become undefined, in step with the key, which takes both for the same page.
  const page = { ...query, user: query.user || undefined, userName: query.userName || undefined };
  return useQuery({
    queryKey,
    // The parsing happens inside the callback, so a foreign answer throws before there is a page
    // to keep, and the last good one survives. Without a client the token is fetched here and the
    // backend asked directly.
    queryFn: () =>
      fetchLeaderboardWithCache(queryKey, async () =>
        v.parse(
          OfficialLeaderboard,
          client
            ? await client.getPolymarketLeaderboard(page)
            : await getOfficialPolymarketLeaderboard(page, await noteOwner().settle(getAccessToken())),
        ),
      ),
    // Given as a function, so storage is read when the query is first set up and not on each
    // render. With nothing kept it is undefined and the query starts empty.
    initialData: () => readLeaderboardCache(queryKey, OfficialLeaderboard)?.data,
    // Passes on the true age of the kept page. One read 60 seconds ago counts as fresh for another
    // 60, an older one than 120 seconds is shown and refreshed. Without this the page would count
    // as new from the moment it is shown.
    initialDataUpdatedAt: () => readLeaderboardCache(queryKey)?.updatedAt,
    enabled,
    staleTime: 120_000,
    gcTime: 600_000,
  });
}

/** The baskets of traders, as the service sends them. */
export const useCombinedLeaderboard = () =>
  useInsightsQuery({
    queryKey: traderInsightsKeys.baskets(),
    schema: PlainAnswer,
    // The same call as in `useBaskets`, but under another key, so the two hooks hold separate
    // copies.
    ask: (client) => client.getBaskets(),
    keep: KEEP.lists,
  });

export const useTraderCopyScore = (address: Address) =>
  useTraderQuery({
    address,
    queryKey: traderInsightsKeys.copyScore(address ?? ''),
    schema: PlainAnswer,
    // The key writes a missing address as "", but no request is made for it: `useTraderQuery` asks
    // only for a wallet address.
    ask: (client, wallet) => client.getCopyScore(wallet),
    keep: KEEP.records,
  });

export const useTraderBehavior = (address: Address) =>
  useTraderQuery({
    address,
    queryKey: traderInsightsKeys.walletIntelligence(address ?? ''),
    schema: PlainAnswer,
    ask: (client, wallet) => client.getWalletIntelligence(wallet),
    keep: KEEP.records,
  });

/** A trader's profit over time. `interval` is "1d", "7d", "30d" or "all", `fidelity` the distance of its points. */
export const useTraderPnlCurve = (address: Address, interval = 'all', fidelity = '1d') =>
  useTraderQuery({
    address,
    queryKey: traderInsightsKeys.pnlCurve(address ?? '', interval, fidelity),
    schema: TraderPnlCurve,
    // Both options stand in the key after their defaults are filled in, so leaving them out and
    // passing "all" and "1d" give the same entry.
    ask: (client, wallet) => client.getPnlCurve(wallet, { interval, fidelity }),
    keep: KEEP.records,
  });
