import { createPersonStore } from '@/core/stores/createStore';

export type PnlTone = 'positive' | 'negative' | 'neutral';
export type ComboTone = 'action' | 'warning' | 'tertiary';

/** The one thing that the middle of the dock shows. */
export type DockMiddle =
  | { kind: 'combo'; title: string; action: string; tone: ComboTone; warning: boolean }
  | {
      kind: 'live';
      gameId: string;
      score: string;
      clock: string | null;
      price: string;
      move: string | null;
      moveTone: PnlTone;
    }
  | { kind: 'round'; slug: string; title: string; endTimeMs: number; pnl: string; pnlTone: PnlTone }
  | { kind: 'positions'; count: number; pnl: string; pnlTone: PnlTone }
  | { kind: 'empty' };

/** All that the dock above the tab bar shows and does. */
export interface GlobalDockValue {
  middle: DockMiddle;
  /** Only for a round. */
  roundStartMs: number | null;
  onMiddlePress?: () => void;
  accountLabel: string;
  venueLabel: string;
  usesLinkedAccount: boolean;
  balanceLabel: string;
  needsReimport: boolean;
  needsAuthorization: boolean;
  onAccountPress: () => void;
  onFundsPress: () => void;
}

/** Null for a guest, off the tabs' first screens, and until the dock has loaded. `GlobalDockProvider` writes it. */
export const useGlobalDockStore = createPersonStore<{ value: GlobalDockValue | null }>(() => ({
  value: null,
}));

export function useGlobalDockVisible(): boolean {
  return useGlobalDockStore(({ value }) => value !== null);
}
