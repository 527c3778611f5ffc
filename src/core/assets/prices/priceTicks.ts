/*
 * Turns a message's raw updates into store entries in two steps: `readPriceTicks` validates them,
 * then `entriesFromTicks` spreads each tick over its id and aliases. Neither writes to the store;
 * `PriceV2Transport` passes in the known prices and stores the result.
 */
import * as v from 'valibot';
import { parseNumeric } from '@/core/records';
import { KnownFigure } from '@/core/schemas';
import { normalizePriceAssetIds, normalizePriceIdentity } from '../identity/priceIdentity';
import { normalizePriceTimestampMs, type PriceEntries, type PriceEntry } from './priceStore';

const text = v.fallback(v.string(), '');

const priceTickUpdate = v.object({
  assetId: text,
  aliases: v.fallback(v.array(text), []),
  value: KnownFigure,
  priceChange24h: v.optional(v.unknown()),
  data: v.fallback(v.record(v.string(), v.unknown()), {}),
  timestamp: v.optional(v.unknown()),
});

export type PriceTickUpdate = v.InferOutput<typeof priceTickUpdate>;

/** The usable updates of a message; the others are skipped. */
export function readPriceTicks(updates: unknown): PriceTickUpdate[] {
  return (Array.isArray(updates) ? updates : []).flatMap((update) => {
    const read = v.safeParse(priceTickUpdate, update);
    return read.success ? [read.output] : [];
  });
}

/** The entries that ticks bring, by price identity. An id whose known price is newer is left out. */
export function entriesFromTicks(
  ticks: readonly PriceTickUpdate[],
  known: PriceEntries,
  now: number,
): PriceEntries {
  const batch: Record<string, PriceEntry> = {};
  for (const tick of ticks) {
    const keys = normalizePriceAssetIds([tick.assetId, ...tick.aliases]).map((id) =>
      normalizePriceIdentity(id),
    );
    // An update replaces the whole entry, so a tick without a change takes over a known one: with
    // 2.5 stored, 2.5 stays. A change of 0 is finite and counts.
    const change = [changeOf(tick), ...keys.map((key) => known[key]?.priceChange24h)].find(Number.isFinite);
    const time = normalizePriceTimestampMs(tick.timestamp) ?? now;
    // Taken out so that an unparsed change cannot slip in through the spread.
    const { priceChange24h: _, ...data } = tick.data;
    const entry: PriceEntry = {
      ...data,
      value: tick.value,
      updateUnixTime: time,
      updateHumanTime: new Date(time).toISOString(),
      ...(change !== undefined && { priceChange24h: change }),
    };
    for (const key of keys) {
      // Both times are in milliseconds here. Equal times pass; a tick at 1999 loses to a known
      // 2000.
      const knownTime = normalizePriceTimestampMs(known[key]?.updateUnixTime);
      if (knownTime === undefined || knownTime <= time) batch[key] = entry;
    }
  }
  return batch;
}

function changeOf({ priceChange24h, data }: PriceTickUpdate): number | undefined {
  // A change that is present but unreadable gives undefined, without a look into `data`.
  if (priceChange24h !== undefined && priceChange24h !== null) return parseNumeric(priceChange24h);
  return parseNumeric(data.priceChange24h ?? data.priceChangePct24h);
}
