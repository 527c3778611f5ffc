import type { Hip4MetadataMap } from '@/core/hyperliquid/catalog/metadataStore';
import {
  normalizeHip4HistoricalOrder,
  normalizeHip4OpenOrder,
  normalizeHip4UserFill,
} from '@/core/hyperliquid/orders/hip4Activity';
import type { Hip4Side } from '@/core/hyperliquid/outcomes/codec';
import type { Hip4SettledOutcomeMap } from '@/core/hyperliquid/outcomes/settledOutcomes';
import type { Translate } from '@/core/translate';
import { getHip4ActivityResult, resolveActivityDisplay } from './activityDisplay';
import { buildHip4OutcomeMetaMap, type Hip4Events } from './outcomeSources';

/** All that is known of outcomes. */
interface Hip4Knowledge {
  events: Hip4Events;
  cachedOutcomes: Hip4MetadataMap;
  settledOutcomes?: Hip4SettledOutcomeMap;
  now?: number;
  t?: Translate;
}

const enrichWith =
  <Entry extends { outcomeId: number; outcomeSide: Hip4Side }>(
    normalize: (raw: unknown, position: number) => Entry | null,
  ) =>
  (records: readonly unknown[], { events, cachedOutcomes, settledOutcomes, now, t }: Hip4Knowledge) => {
    const sources = buildHip4OutcomeMetaMap(events, cachedOutcomes);
    return records.flatMap((record, position) => {
      const entry = normalize(record, position);
      if (!entry) return [];
      const { outcomeId, outcomeSide } = entry;
      const outcome = {
        outcomeId,
        outcomeSide,
        source: sources.get(outcomeId),
        settled: settledOutcomes?.[outcomeId],
      };
      const display = resolveActivityDisplay(outcome, t);
      return [{ ...entry, display, result: getHip4ActivityResult(display, outcomeSide, now, t) }];
    });
  };

/** Each gives an account's records of outcomes with their names and results, and leaves out all others. */
export const enrichHip4OpenOrders = enrichWith(normalizeHip4OpenOrder);
export const enrichHip4UserFills = enrichWith(normalizeHip4UserFill);
export const enrichHip4HistoricalOrders = enrichWith(normalizeHip4HistoricalOrder);
