import type { Query, QueryClient } from '@tanstack/react-query';
import type { QueryFamily } from '@/core/query/families';

/** First elements of the keys under which data of one prediction account is cached. */
const accountFamilies = new Set<QueryFamily>([
  'prediction-combos',
  'prediction-positions',
  'polymarket-orders',
  'polymarket-trades',
  'polymarket-activity',
  'polymarket-closed-positions',
  'polymarket-balance',
  'unified-setup',
  'unified-platform-balance',
  'linked-prediction-account-balance',
  'linked-prediction-accounts-balance',
]);

const MIN_INTERVAL_MS = 750;
/** The venue's own reads lag behind what its channel has already reported. */
export const FOLLOW_UP_MS = 3000;

export function isPredictionAccountQuery({ queryKey }: Pick<Query, 'queryKey'>, address: string): boolean {
  const wanted = address.toLowerCase();
  return (
    accountFamilies.has(queryKey[0]) &&
    queryKey.some((element) => typeof element === 'string' && element.toLowerCase() === wanted)
  );
}

export interface PredictionAccountReconciler {
  /** Reads everything of the account again, and once more a little later unless `followUps` is false. */
  refresh(address: string, options?: { followUps?: boolean }): void;
  dispose(): void;
}

/** Keeps the caches of prediction accounts in step with what happens at the venue. */
export function createPredictionAccountReconciler(cache: QueryClient): PredictionAccountReconciler {
  const refreshedAt = new Map<string, number>();
  const followUps = new Map<string, ReturnType<typeof setTimeout>>();
  const invalidate = (address: string) =>
    void cache.invalidateQueries(
      { predicate: (query) => isPredictionAccountQuery(query, address) },
      { cancelRefetch: false },
    );
  function followUp(address: string): void {
    const timer = setTimeout(() => {
      followUps.delete(address);
      invalidate(address);
    }, FOLLOW_UP_MS);
    followUps.set(address, timer);
  }
  return {
    refresh(anyCase, options = {}) {
      const address = anyCase.toLowerCase();
      const wantsFollowUp = options.followUps !== false;
      const now = Date.now();
      const distance = Math.abs(now - (refreshedAt.get(address) ?? Number.NEGATIVE_INFINITY));
      // Its size counts: a clock that was put back must not hold refreshes up until it has caught up.
      if (distance < MIN_INTERVAL_MS) {
        // What has just changed came too late for that refresh.
        if (wantsFollowUp && !followUps.has(address)) followUp(address);
        return;
      }
      refreshedAt.set(address, now);
      clearTimeout(followUps.get(address));
      followUps.delete(address);
      invalidate(address);
      if (wantsFollowUp) followUp(address);
    },
    dispose() {
      for (const timer of followUps.values()) clearTimeout(timer);
      followUps.clear();
      refreshedAt.clear();
    },
  };
}
