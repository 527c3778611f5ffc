import { readFeedTime } from '@/core/realtime/feedTime';
import { parseNumeric } from '@/core/records';
import { createPersonStore } from '@/core/stores/createStore';
import type { AssetKind } from '../identity/assetKey';
import { normalizePriceIdentity } from '../identity/priceIdentity';

/** The latest price of one asset, with whatever else its source sent along. */
export interface PriceEntry {
  /** In dollars. */
  value: number;
  /** In percent. */
  priceChange24h?: number;
  /** Milliseconds from a tick, seconds from a REST answer: read it with `normalizePriceTimestampMs`. */
  updateUnixTime: number;
  updateHumanTime: string;
  [field: string]: unknown;
}

export type PriceEntries = Readonly<Record<string, PriceEntry | undefined>>;

interface PriceData {
  /** By `normalizePriceIdentity`. */
  prices: PriceEntries;
  /** A REST refresh is running. */
  isLoading: boolean;
  /** The start-up loader has run since the sign-in. */
  isInitialized: boolean;
  /** Why the last REST refresh failed. */
  error: string | null;
  /** The time of the last REST refresh. */
  lastUpdated: Date | null;
  /** Live prices are subscribed and the socket is open. */
  isConnected: boolean;
}

type PriceReader = (id: string, chain?: string | null, kind?: AssetKind) => number;

interface PriceState extends PriceData {
  /** Replaces the given entries and keeps the others. */
  updatePrices(entries: PriceEntries): void;
  setConnected(isConnected: boolean): void;
  setLoading(isLoading: boolean): void;
  setInitialized(isInitialized: boolean): void;
  setError(error: string | null): void;
  setLastUpdated(lastUpdated: Date | null): void;
  /** Forgets the prices and keeps the status. */
  clearPrices(): void;
  /** Forgets both, as a sign-out does. */
  reset(): void;
  /** 0 when unknown. Reads the store as it is now: a screen that shows the price uses `useTokenPrice`. */
  getTokenPrice: PriceReader;
  getTokenPriceChange: PriceReader;
}

const initial: PriceData = {
  prices: {},
  isLoading: false,
  isInitialized: false,
  error: null,
  lastUpdated: null,
  isConnected: false,
};

/** The latest price of every asset that the app has heard of. */
export const usePriceStore = createPersonStore<PriceState>((set, get) => {
  const readerOf =
    (field: 'value' | 'priceChange24h'): PriceReader =>
    (id, chain, kind) =>
      parseNumeric(get().prices[normalizePriceIdentity(id, chain, kind)]?.[field]) ?? 0;

  return {
    ...initial,
    updatePrices(entries) {
      const prices = { ...get().prices };
      for (const [id, entry] of Object.entries(entries)) {
        if (entry) prices[normalizePriceIdentity(id)] = entry;
      }
      set({ prices });
    },
    // Said again with every tick.
    setConnected: (isConnected) =>
      set((state) => (state.isConnected === isConnected ? state : { isConnected })),
    setLoading: (isLoading) => set({ isLoading }),
    setInitialized: (isInitialized) => set({ isInitialized }),
    setError: (error) => set({ error }),
    setLastUpdated: (lastUpdated) => set({ lastUpdated }),
    clearPrices: () => set({ prices: initial.prices }),
    reset: () => set(initial),
    getTokenPrice: readerOf('value'),
    getTokenPriceChange: readerOf('priceChange24h'),
  };
});

/** The store for code outside screens. */
export const priceStoreApi: Pick<typeof usePriceStore, 'getState' | 'setState' | 'subscribe'> = usePriceStore;

export const selectPrices = (state: PriceState) => state.prices;
export const selectIsLoading = (state: PriceState) => state.isLoading;
export const selectIsInitialized = (state: PriceState) => state.isInitialized;
export const selectArePricesReady = (state: PriceState) => state.isInitialized && !state.isLoading;
export const selectError = (state: PriceState) => state.error;
export const selectLastUpdated = (state: PriceState) => state.lastUpdated;
export const selectIsConnected = (state: PriceState) => state.isConnected;

/** The time of a price in milliseconds, whether it came as seconds, milliseconds or a date. */
export function normalizePriceTimestampMs(time: unknown): number | undefined {
  const milliseconds = readFeedTime(time);
  return milliseconds === undefined || Number.isNaN(new Date(milliseconds).getTime())
    ? undefined
    : milliseconds;
}
