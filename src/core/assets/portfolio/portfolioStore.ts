import * as v from 'valibot';
import { maybe } from '@/core/schemas';
import { createPersonStore } from '@/core/stores/createStore';

const preferences = v.object({
  hideDust: v.boolean(),
  /** The chain that the list is narrowed to, or "all". */
  selectedChain: v.string(),
  isBalanceHidden: v.boolean(),
  isNeedsYouCollapsed: v.boolean(),
});

/** One that is damaged is back at its default; the others stay. */
const savedPreferences = v.pipe(
  v.object({
    hideDust: maybe(v.boolean()),
    selectedChain: maybe(v.string()),
    isBalanceHidden: maybe(v.boolean()),
    isNeedsYouCollapsed: maybe(v.boolean()),
  }),
  v.transform((saved) =>
    Object.fromEntries(Object.entries(saved).filter(([, value]) => value !== undefined)),
  ),
);

type PortfolioPreferences = v.InferOutput<typeof preferences>;

interface PortfolioStoreState extends PortfolioPreferences {
  setHideDust(hideDust: boolean): void;
  setSelectedChain(selectedChain: string): void;
  toggleBalanceVisibility(): void;
  toggleNeedsYouCollapsed(): void;
  resetPreferences(): void;
}

const defaults: PortfolioPreferences = {
  hideDust: false,
  selectedChain: 'all',
  isBalanceHidden: false,
  isNeedsYouCollapsed: false,
};

/** How the person wants their portfolio shown. */
export const usePortfolioStore = createPersonStore<PortfolioStoreState>(
  (set) => ({
    ...defaults,
    setHideDust: (hideDust) => set({ hideDust }),
    setSelectedChain: (selectedChain) => set({ selectedChain }),
    toggleBalanceVisibility: () => set(({ isBalanceHidden }) => ({ isBalanceHidden: !isBalanceHidden })),
    toggleNeedsYouCollapsed: () =>
      set(({ isNeedsYouCollapsed }) => ({ isNeedsYouCollapsed: !isNeedsYouCollapsed })),
    resetPreferences: () => set(defaults),
  }),
  {
    name: 'portfolio-preferences',
    storage: 'async',
    schema: savedPreferences,
    pick: (state) => v.parse(preferences, state),
  },
);

export const selectHideDust = (state: PortfolioStoreState) => state.hideDust;
export const selectSelectedChain = (state: PortfolioStoreState) => state.selectedChain;
export const selectIsBalanceHidden = (state: PortfolioStoreState) => state.isBalanceHidden;
