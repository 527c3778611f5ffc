import { useShallow } from 'zustand/react/shallow';
import { createPersonStore } from '@/core/stores/createStore';
import { useLinkedPredictionAccountStore } from '@/core/trading/linked/linkedAccountStore';
import { hasMarketChanged, preserveLiveOutcomePrices } from './mergeRounds';
import type { UpOrDownMarket, UpOrDownSide } from './round';

/** The latest price of a coin. */
export interface UpOrDownMarkPrice {
  price: number;
  /** Milliseconds. */
  timestamp: number;
}

interface BetInput {
  betSide: UpOrDownSide | null;
  /** Dollars. */
  betAmount: number;
  /** Percent that a bet may cost more than the price on screen. */
  betSlippage: number;
}

interface RoundData extends BetInput {
  /** The latest copy of each round that the live channel told of, by slug. */
  markets: Readonly<Record<string, UpOrDownMarket>>;
  /** By pair, such as "BTCUSDT". */
  markPrices: Readonly<Record<string, UpOrDownMarkPrice>>;
  /** Whether `markets` is kept live. */
  isWebSocketConnected: boolean;
  /** What the list is narrowed to; null shows every asset. */
  selectedAsset: string | null;
  selectedTimeframe: string;
}

interface RoundActions {
  updateMarkets(rounds: readonly UpOrDownMarket[]): void;
  /** Drops the copies of all other rounds. */
  keepMarkets(isKept: (round: UpOrDownMarket) => boolean): void;
  getMarket(slug: string): UpOrDownMarket | undefined;
  updateMarkPrices(prices: Readonly<Record<string, UpOrDownMarkPrice>>): void;
  setWebSocketConnected(isWebSocketConnected: boolean): void;
  setSelectedAsset(selectedAsset: string | null): void;
  setSelectedTimeframe(selectedTimeframe: string): void;
  setBetSide(betSide: UpOrDownSide | null): void;
  setBetAmount(betAmount: number): void;
  setBetSlippage(betSlippage: number): void;
  /** For the next bet. The slippage is a choice that stays. */
  resetBetInput(): void;
}

export type UpOrDownStore = RoundData & RoundActions;

const newBet = { betSide: null, betAmount: 10 } satisfies Partial<BetInput>;
const NEW_ACCOUNT = { ...newBet, betSlippage: 5 } satisfies BetInput;

/** Live rounds and the bet that is being made. Nothing of it outlives the app or the person. */
export const useUpOrDownStore = createPersonStore<UpOrDownStore>((set, get) => ({
  ...NEW_ACCOUNT,
  markets: {},
  markPrices: {},
  isWebSocketConnected: false,
  selectedAsset: null,
  selectedTimeframe: '5m',
  updateMarkets(rounds) {
    const { markets } = get();
    const changed = rounds.flatMap((round) => {
      const previous = markets[round.slug];
      const merged = preserveLiveOutcomePrices(previous, round);
      return previous && !hasMarketChanged(previous, merged) ? [] : [[round.slug, merged] as const];
    });
    if (changed.length > 0) set({ markets: keepNewest({ ...markets, ...Object.fromEntries(changed) }) });
  },
  keepMarkets(isKept) {
    const { markets } = get();
    const kept = Object.entries(markets).filter(([, round]) => isKept(round));
    if (kept.length < Object.keys(markets).length) set({ markets: Object.fromEntries(kept) });
  },
  getMarket: (slug) => get().markets[slug],
  updateMarkPrices: (prices) => set(({ markPrices }) => ({ markPrices: { ...markPrices, ...prices } })),
  setWebSocketConnected(isWebSocketConnected) {
    // What was heard before a gap is old, and must not stand above what has been read since.
    if (get().isWebSocketConnected !== isWebSocketConnected) set({ isWebSocketConnected, markets: {} });
  },
  setSelectedAsset: (selectedAsset) => set({ selectedAsset }),
  setSelectedTimeframe: (selectedTimeframe) => set({ selectedTimeframe }),
  setBetSide: (betSide) => set({ betSide }),
  setBetAmount: (betAmount) => set({ betAmount }),
  setBetSlippage: (betSlippage) => set({ betSlippage }),
  resetBetInput: () => set(newBet),
}));

// What one account was about to bet says nothing of another.
useLinkedPredictionAccountStore.subscribe(({ tradingAccount }, before) => {
  if (tradingAccount?.accountId !== before.tradingAccount?.accountId) useUpOrDownStore.setState(NEW_ACCOUNT);
});

const MOST_ROUNDS = 400;

/** New rounds come all day long; the ones that ended first go first. */
function keepNewest(markets: RoundData['markets']): RoundData['markets'] {
  const rounds = Object.values(markets);
  if (rounds.length <= MOST_ROUNDS) return markets;
  const kept = rounds
    .sort((one, other) => (other.candleEndTime ?? 0) - (one.candleEndTime ?? 0))
    .slice(0, MOST_ROUNDS / 2);
  return Object.fromEntries(kept.map((round) => [round.slug, round]));
}

export const useSelectedAsset = () => useUpOrDownStore(({ selectedAsset }) => selectedAsset);

export const useSelectedTimeframe = () => useUpOrDownStore(({ selectedTimeframe }) => selectedTimeframe);

export const useAssetTimeframeSelection = () =>
  useUpOrDownStore(
    useShallow(({ selectedAsset, selectedTimeframe, setSelectedAsset, setSelectedTimeframe }) => ({
      selectedAsset,
      selectedTimeframe,
      setSelectedAsset,
      setSelectedTimeframe,
    })),
  );

export const useBetInput = () =>
  useUpOrDownStore(
    useShallow(
      ({ betSide, betAmount, betSlippage, setBetSide, setBetAmount, setBetSlippage, resetBetInput }) => ({
        betSide,
        betAmount,
        betSlippage,
        setBetSide,
        setBetAmount,
        setBetSlippage,
        resetBetInput,
      }),
    ),
  );
