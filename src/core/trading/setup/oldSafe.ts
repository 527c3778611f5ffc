import { useQuery } from '@tanstack/react-query';
import * as v from 'valibot';
import { useAuthStore } from '@/core/auth/authStore';
import { messageOf } from '@/core/errorMessage';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import type { HttpMethod } from '@/core/predictions/transport/PredictionsTransport';
import { retryOnce } from '@/core/query/queryClient';
import { Figure, FilledText, maybe, validItems } from '@/core/schemas';
import { useIsAuthenticated } from '@/core/session';
import { translate } from '@/core/translate';
import { readStoredWallets } from './storedWallets';

// People who traded in earlier days did so from a Safe. A deposit wallet has replaced it, and what is still in the Safe
// shows in no balance and no portfolio: whoever offers to add cash, or says that there is too little, looks here first.

export const LEGACY_SAFE_POSITIONS = '/predictions/polymarket/legacy-safe/positions';

export const polymarketSafeMigrationQueryKeys = {
  legacyPositions: ['polymarket', 'legacy-safe', 'positions'] as const,
  legacyPositionsForSafe: (safe?: string | null) =>
    ['polymarket', 'legacy-safe', 'positions', safe ?? 'unknown'] as const,
};

const MaybeText = maybe(v.string());

const LegacyPosition = v.looseObject({
  tokenId: FilledText,
  transferable: v.fallback(v.boolean(), false),
  marketTitle: MaybeText,
  outcome: MaybeText,
  size: Figure,
  value: Figure,
});
export type LegacyPosition = v.InferOutput<typeof LegacyPosition>;

const LegacyPositions = v.object({ positions: validItems(LegacyPosition) });

export async function requestSafeMigration(
  method: HttpMethod,
  path: string,
  body?: object,
): Promise<unknown> {
  try {
    // What is executed must never be sent twice.
    const refreshOnUnauthorized = !path.endsWith('/execute');
    return await getPredictionsClient().request(method, path, { body, refreshOnUnauthorized });
  } catch (error) {
    const failed = translate('oldSafe.error.request', 'Polymarket Safe migration request failed');
    throw new Error(messageOf(error) ?? failed, { cause: error });
  }
}

export async function getPolymarketLegacySafePositions(): Promise<LegacyPosition[]> {
  return v.parse(LegacyPositions, await requestSafeMigration('GET', LEGACY_SAFE_POSITIONS)).positions;
}

interface SafeContents {
  /** Dollars of both kinds. */
  cash: number;
  /** Those that can be moved. */
  positionCount: number;
}

/** Less than this shows as no money at all. */
const SMALLEST_CASH_USD = 0.01;

/** What could be moved out of the person's old Safe; undefined when there is nothing. Fails while that is not known. */
export async function readOldSafe(safe: string): Promise<SafeContents | undefined> {
  const [dollars, positions] = await Promise.allSettled([readCash(safe), getPolymarketLegacySafePositions()]);
  const cash = dollars.status === 'fulfilled' && dollars.value >= SMALLEST_CASH_USD ? dollars.value : 0;
  const movable =
    positions.status === 'fulfilled' ? positions.value.filter(({ transferable }) => transferable) : [];
  // One of the two is reason enough to offer the move, whatever became of the other.
  if (cash > 0 || movable.length > 0) return { cash, positionCount: movable.length };
  for (const read of [dollars, positions]) if (read.status === 'rejected') throw read.reason;
  return undefined;
}

async function readCash(safe: string): Promise<number> {
  const { polygonService } = await import('@/core/chains/evm/PolygonService');
  const { pusd, usdce } = await polygonService.getCashBalances(safe);
  return Number(pusd + usdce) / 1e6;
}

export interface OldSafe extends SafeContents {
  safe: string;
  /** The wallet that has replaced it, into which everything moves. */
  depositWallet: string;
}

/** The person's old Safe as long as something is left in it. Whoever never had one causes no request. */
export function useOldSafe(enabled = true): OldSafe | undefined {
  const isAuthenticated = useIsAuthenticated();
  const { legacySafe: safe, depositWallet } = readStoredWallets(useAuthStore(({ user }) => user));
  const { data } = useQuery({
    queryKey: [...polymarketSafeMigrationQueryKeys.legacyPositionsForSafe(safe), 'with cash'] as const,
    queryFn: async () => (await readOldSafe(safe ?? '')) ?? null,
    enabled: enabled && isAuthenticated && safe !== undefined && depositWallet !== undefined,
    staleTime: 30_000,
    retry: retryOnce,
  });
  return data && safe && depositWallet ? { ...data, safe, depositWallet } : undefined;
}
