import type { SportsMarket } from '@/core/sports/hubGame';
import { createPersonStore } from '@/core/stores/createStore';
import type { SportsSide } from '../markets/outcomeTokens';

interface Selection {
  selectedMarket: SportsMarket | null;
  /** "YES" is the market's first outcome, "NO" its second, whatever they are called. */
  selectedSide: SportsSide;
  /** The stake that was typed for the picked market. */
  betAmount: string;
  isChartExpanded: boolean;
  /** The market that the chart follows. */
  chartMarketId: string | null;
}

interface GameTerminalState extends Selection {
  chartInterval: string;
  activeMarketTab: string;
  selectMarket(market: SportsMarket | null): void;
  setSelectedSide(side: SportsSide): void;
  setBetAmount(amount: string): void;
  setChartInterval(interval: string): void;
  setActiveMarketTab(tabId: string): void;
  toggleChart(): void;
  setChartMarket(marketId: string | null): void;
  clearSelection(): void;
}

const NOTHING_SELECTED: Selection = {
  selectedMarket: null,
  selectedSide: 'YES',
  betAmount: '',
  isChartExpanded: false,
  chartMarketId: null,
};

/** What somebody has picked in the game that is open. It outlives the screen: a new game clears it. */
export const useGameTerminalStore = createPersonStore<GameTerminalState>((set) => ({
  ...NOTHING_SELECTED,
  chartInterval: '1d',
  activeMarketTab: 'moneyline',
  selectMarket: (selectedMarket) => set({ selectedMarket }),
  setSelectedSide: (selectedSide) => set({ selectedSide }),
  setBetAmount: (betAmount) => set({ betAmount }),
  setChartInterval: (chartInterval) => set({ chartInterval }),
  setActiveMarketTab: (activeMarketTab) => set({ activeMarketTab }),
  toggleChart: () => set(({ isChartExpanded }) => ({ isChartExpanded: !isChartExpanded })),
  setChartMarket: (chartMarketId) => set({ chartMarketId }),
  clearSelection: () => set(NOTHING_SELECTED),
}));
