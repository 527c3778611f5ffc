import { serverNow } from '@/core/serverClock';
import { createPersonStore } from '@/core/stores/createStore';
import type { ConvertBlockedReason } from './convertibleAssets';

type Reasons = Readonly<Record<string, ConvertBlockedReason | undefined>>;

interface ConvertRouteState {
  /** By the asset key of `ConvertibleAsset`. */
  reasons: Reasons;
  /** Since when, by the same key. */
  markedAt: Readonly<Record<string, number | undefined>>;
  markBlocked(assetKey: string, reason: ConvertBlockedReason): void;
  unblock(assetKey: string): void;
  clear(): void;
}

/** The assets for which the bridge had no route when somebody tried. In memory only: routes come and go. */
export const useConvertRouteStore = createPersonStore<ConvertRouteState>((set) => ({
  reasons: {},
  markedAt: {},
  markBlocked: (assetKey, reason) =>
    set(({ reasons, markedAt }) => ({
      reasons: { ...reasons, [assetKey]: reason },
      markedAt: { ...markedAt, [assetKey]: serverNow() },
    })),
  unblock: (assetKey) => set(({ reasons: { [assetKey]: _, ...others } }) => ({ reasons: others })),
  clear: () => set({ reasons: {}, markedAt: {} }),
}));

/** By then it is worth another try. */
const LAPSES_AFTER_MS = 5 * 60_000;

/** What still keeps assets from being converted. */
export const selectReasons = ({ reasons, markedAt }: ConvertRouteState, now: number): Reasons =>
  Object.fromEntries(
    Object.entries(reasons).filter(([assetKey]) => now - (markedAt[assetKey] ?? 0) < LAPSES_AFTER_MS),
  );
