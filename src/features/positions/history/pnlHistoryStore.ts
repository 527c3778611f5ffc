import * as v from 'valibot';
import { isRecord } from '@/core/records';
import { createPersonStore } from '@/core/stores/createStore';

type Series = ReadonlyMap<string, unknown>;

interface PnlHistoryState {
  /** What a position's profit or loss was over time. Whoever writes a series gives it its key and its shape. */
  series: Series;
  setSeries(key: string, value: unknown): void;
  clearAll(): void;
}

/** Lets the portfolio draw its lines at once after a start. */
export const usePnlHistoryStore = createPersonStore<PnlHistoryState>(
  (set, get) => ({
    series: new Map(),
    setSeries(key, value) {
      const { series } = get();
      if (series.get(key) !== value) set({ series: new Map(series).set(key, value) });
    },
    clearAll: () => set({ series: new Map() }),
  }),
  {
    name: 'pnl-history-cache',
    storage: 'async',
    pick: ({ series }) => ({ series: writeMaps(series) as Series }),
    schema: v.object({
      series: v.pipe(v.unknown(), v.transform(readMaps), v.instance(Map<string, unknown>)),
    }),
  },
);

/** JSON has no maps: one is kept as `{ __map: [[key, value], …] }`, at any depth. */
function writeMaps(value: unknown): unknown {
  if (value instanceof Map) return { __map: [...value].map(writeMaps) };
  return eachValue(value, writeMaps);
}

function readMaps(value: unknown): unknown {
  if (!isRecord(value) || !Array.isArray(value.__map)) return eachValue(value, readMaps);
  return new Map(value.__map.filter(Array.isArray).map(([key, held]) => [readMaps(key), readMaps(held)]));
}

function eachValue(value: unknown, convert: (value: unknown) => unknown): unknown {
  if (Array.isArray(value)) return value.map(convert);
  if (!isRecord(value)) return value;
  return Object.fromEntries(Object.entries(value).map(([name, held]) => [name, convert(held)]));
}
