import { createPersonStore } from '@/core/stores/createStore';
import type { ConvertBlockedReason } from './convertibleAssets';

interface ConvertRouteState {
  /** By the asset key of `ConvertibleAsset`. */
  reasons: Readonly<Record<string, ConvertBlockedReason | undefined>>;
  markBlocked(assetKey: string, reason: ConvertBlockedReason): void;
  unblock(assetKey: string): void;
  clear(): void;
}

/** The assets for which the bridge had no route when somebody tried. In memory only: routes come and go. */
export const useConvertRouteStore = createPersonStore<ConvertRouteState>((set) => ({
  reasons: {},
  markBlocked: (assetKey, reason) => set(({ reasons }) => ({ reasons: { ...reasons, [assetKey]: reason } })),
  unblock: (assetKey) => set(({ reasons: { [assetKey]: _, ...others } }) => ({ reasons: others })),
  clear: () => set({ reasons: {} }),
}));
