import type { UnifiedEvent } from '@/core/predictions/unifiedRecords';
import { serverNow } from '@/core/serverClock';
import { type Hip4PriceFacts, isHip4PriceEvent } from '@/features/cards/hip4Price';
import { dedupePredictionEvents } from './dedupePredictionEvents';

/** What decides whether an event of the HIP-4 catalogue is shown among the events of a feed. */
export interface Hip4DiscoveryEvent extends Hip4PriceFacts {
  id: string;
  endDate?: string | null;
  /** Prices are not finite while they are unknown. */
  markets: readonly (Hip4PriceFacts['markets'][number] & {
    outcomeId: number;
    yesPrice: number;
    noPrice: number;
  })[];
  settledOutcomeIds: readonly number[];
  totalVolume24h: number;
}

/** More of them would crowd a personal feed. */
const MOST_IN_PERSONAL_FEED = 3;
/** In a personal feed every third event is followed by one of this venue. */
const PERSONAL_STEP = 3;

const isPrice = (price: number) => Number.isFinite(price) && price > 0;
const volumeOf = ({ volume24h }: UnifiedEvent): number => Number(volume24h) || 0;

/** The first market that still trades and has a price. */
export function selectHip4DiscoveryMarket<Event extends Hip4DiscoveryEvent>({
  markets,
  settledOutcomeIds,
}: Event): Event['markets'][number] | null {
  const isOpen = ({ outcomeId, yesPrice, noPrice }: Event['markets'][number]) =>
    !settledOutcomeIds.includes(outcomeId) && (isPrice(yesPrice) || isPrice(noPrice));
  return markets.find(isOpen) ?? null;
}

/** The events worth showing, busiest first. Markets on an asset's price have screens of their own. */
export function selectHip4DiscoveryEvents<Event extends Hip4DiscoveryEvent>(
  events: readonly Event[] | null | undefined,
  { limit = 3, now = serverNow() }: { limit?: number; now?: number } = {},
): Event[] {
  const isWorthShowing = (event: Event) =>
    !isHip4PriceEvent(event) &&
    event.totalVolume24h > 0 &&
    selectHip4DiscoveryMarket(event) !== null &&
    // An end that cannot be read has not passed.
    !(Date.parse(event.endDate ?? '') <= now);
  return (events ?? [])
    .filter(isWorthShowing)
    .sort((one, other) => other.totalVolume24h - one.totalVolume24h || one.id.localeCompare(other.id))
    .slice(0, Math.max(limit, 0));
}

interface Hip4MergeOptions<Event> {
  toUnifiedEvent: (event: Event) => UnifiedEvent;
  /** The feed is ranked for one person: its order stays, with a few events of this venue between. */
  personalized?: boolean;
  /** More pages of the feed are to come. */
  hasMore: boolean;
}

/** The feed's events with those of the HIP-4 catalogue among them. */
export function mergeHip4DiscoveryEvents<Event extends Hip4DiscoveryEvent>(
  events: readonly UnifiedEvent[],
  hip4Events: readonly Event[] | null | undefined,
  { toUnifiedEvent, personalized = false, hasMore }: Hip4MergeOptions<Event>,
): readonly UnifiedEvent[] {
  // What is less busy than everything loaded so far belongs to a later page.
  const isHeldBack = !personalized && hasMore && events.length > 0;
  const leastVolume = isHeldBack ? Math.min(...events.map(volumeOf)) : 0;
  const limit = personalized ? MOST_IN_PERSONAL_FEED : Number.POSITIVE_INFINITY;
  const found = selectHip4DiscoveryEvents(hip4Events, { limit })
    .filter(({ totalVolume24h }) => totalVolume24h >= leastVolume)
    .map(toUnifiedEvent);
  if (found.length === 0) return events;
  if (!personalized) {
    return dedupePredictionEvents([...events, ...found]).sort(
      (one, other) => volumeOf(other) - volumeOf(one),
    );
  }
  const mixed = events.flatMap((event, index) => {
    const next = (index + 1) % PERSONAL_STEP === 0 ? found.shift() : undefined;
    return next ? [event, next] : [event];
  });
  return dedupePredictionEvents([...mixed, ...found]);
}
