import type { Hip4Event, Hip4OutcomeMarket } from '@/core/hyperliquid/catalog/hip4Event';
import type { Hip4MetadataMap, Hip4OutcomeMetadata } from '@/core/hyperliquid/catalog/metadataStore';
import { serverNow } from '@/core/serverClock';

export type Hip4Events = readonly Hip4Event[] | null | undefined;

/** Who knows an outcome: the catalogue, or what was kept of it. */
export type Hip4OutcomeMetaSource =
  | { type: 'live'; event: Hip4Event; market: Hip4OutcomeMarket }
  | { type: 'cached'; meta: Hip4OutcomeMetadata };

export function buildHip4OutcomeMetaMap(
  events: Hip4Events,
  cachedOutcomes: Hip4MetadataMap,
): ReadonlyMap<number, Hip4OutcomeMetaSource> {
  return new Map<number, Hip4OutcomeMetaSource>([
    ...Object.values(cachedOutcomes).map((meta) => [meta.outcomeId, { type: 'cached', meta }] as const),
    ...(events ?? []).flatMap((event) =>
      event.markets.map((market) => [market.outcomeId, { type: 'live', event, market }] as const),
    ),
  ]);
}

/** The share of the payout that goes to YES, when the text gives one. */
export function readSettleFraction(text: string | null | undefined): number | undefined {
  const fraction = text?.trim() ? Number(text) : Number.NaN;
  return fraction >= 0 && fraction <= 1 ? fraction : undefined;
}

/** What the catalogue says of a decided outcome's result. */
export function settleFractionOf(event: Hip4Event, market: Hip4OutcomeMarket): number | undefined {
  const isSettled = event.settledOutcomeIds.includes(market.outcomeId);
  return isSettled ? readSettleFraction(market.backendSettlement?.fraction) : undefined;
}

/** Whether the exchange has to be asked how the outcome was settled. */
export function needsHip4HistorySettlement(
  outcomeId: number,
  events: Hip4Events,
  cachedOutcomes: Hip4MetadataMap,
  now = serverNow(),
): boolean {
  const hasEnded = (endDate: string) => Date.parse(endDate) <= now;
  const event = events?.find(({ markets }) => markets.some((market) => market.outcomeId === outcomeId));
  const market = event?.markets.find((one) => one.outcomeId === outcomeId);
  if (event && market) {
    if (event.settledOutcomeIds.includes(outcomeId)) return settleFractionOf(event, market) === undefined;
    return event.endDate !== null && hasEnded(event.endDate);
  }
  const cached = cachedOutcomes[outcomeId];
  // What has left the catalogue is decided, perhaps long before its end date.
  if (!cached?.endDate || events?.length || cached.settledOutcomeIds.includes(outcomeId)) return true;
  return hasEnded(cached.endDate);
}
