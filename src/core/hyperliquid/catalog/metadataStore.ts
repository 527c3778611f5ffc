/*
 * Remembers the names of outcomes on the device, under their outcome ids. Each catalogue that was
 * read is flattened to one entry per outcome, laid over the entries already there and cut to a
 * fixed number. Outcomes that are no longer listed therefore keep their last known names until
 * newer ones push them out. Stored and current names are merged at start, and the current ones
 * win.
 */
import * as v from 'valibot';
import { maybe, validValues } from '@/core/schemas';
import { createDeviceStore } from '@/core/stores/createStore';
import type { Hip4Event } from './hip4Event';

export const Hip4EventType = v.picklist(['priceBinary', 'priceTouch', 'custom', 'multiOutcome']);

const Metadata = v.object({
  outcomeId: v.number(),
  eventId: v.string(),
  eventTitle: v.string(),
  marketTitle: v.string(),
  description: v.string(),
  sideNames: v.tuple([v.string(), v.string()]),
  eventType: Hip4EventType,
  endDate: v.nullable(v.string()),
  settledOutcomeIds: v.array(v.number()),
  deployer: maybe(v.string()),
  /** Milliseconds. */
  cachedAt: v.number(),
});

/** What an outcome was called, for people who traded it and find it gone from the catalogue. */
export type Hip4OutcomeMetadata = v.InferOutput<typeof Metadata>;

export type Hip4MetadataMap = Readonly<Record<number, Hip4OutcomeMetadata>>;

interface MetadataState {
  outcomes: Hip4MetadataMap;
  cacheEvents(events: readonly Hip4Event[]): void;
  clear(): void;
}

/**
 * Without a limit the stored map would grow with each new outcome.
 */
const MOST_OUTCOMES = 750;

/** The catalogue is the same for everybody, so it stays on the device. */
export const useHip4MetadataStore = createDeviceStore<MetadataState>(
  (set) => ({
    outcomes: {},
    cacheEvents(events) {
      if (events.length === 0) return;
      // One time for the whole batch. Outcomes still listed get a fresh time with each reading, so
      // those that are gone are the first to be dropped.
      const latest = readMetadata(events, Date.now());
      set(({ outcomes }) => ({ outcomes: keepNewest({ ...outcomes, ...latest }) }));
    },
    clear: () => set({ outcomes: {} }),
  }),
  {
    name: 'hip4-metadata-cache',
    storage: 'async',
    // Only the data is stored, not the two functions.
    pick: ({ outcomes }) => ({ outcomes }),
    schema: v.object({ outcomes: validValues(Metadata) }),
    // The catalogue may arrive before the stored names do.
    merge: (saved, current) => ({ ...current, outcomes: { ...saved.outcomes, ...current.outcomes } }),
  },
);

function readMetadata(events: readonly Hip4Event[], cachedAt: number): Hip4MetadataMap {
  const entries = events.flatMap((event) =>
    event.markets.map(
      ({ outcomeId, name, description, sideNames, deployer }): Hip4OutcomeMetadata => ({
        outcomeId,
        eventId: event.id,
        eventTitle: event.title,
        marketTitle: name,
        description: event.description || description,
        sideNames,
        eventType: event.type,
        endDate: event.endDate,
        settledOutcomeIds: event.settledOutcomeIds,
        deployer,
        cachedAt,
      }),
    ),
  );
  // If two events list the same outcome, the later one wins.
  return Object.fromEntries(entries.map((entry) => [entry.outcomeId, entry]));
}

/**
 * Newest first, and among equally old ones the lowest id. With 800 outcomes from one reading, ids
 * 1 to 800, those from 751 up are dropped. A map within the limit is returned as it is.
 */
function keepNewest(outcomes: Hip4MetadataMap): Hip4MetadataMap {
  const entries = Object.values(outcomes);
  if (entries.length <= MOST_OUTCOMES) return outcomes;
  const kept = entries
    .sort((one, other) => other.cachedAt - one.cachedAt || one.outcomeId - other.outcomeId)
    .slice(0, MOST_OUTCOMES);
  // Number keys are listed in ascending order, so the map does not keep the order by age; the next
  // cut has to sort again.
  return Object.fromEntries(kept.map((entry) => [entry.outcomeId, entry]));
}
