import { isSupportedUnifiedPlatform } from '@/core/markets/platformRules';
import type { UnifiedEvent } from '@/core/predictions/unifiedRecords';
import { projectUsablePredictionDiscoveryEvent } from './cardEvents';
import { identifyPredictionEvent } from './dedupePredictionEvents';

/** One row of a market feed. */
export type PredictionMarketFeedItem =
  | { kind: 'feed-header' }
  | { kind: 'for-you-fallback' }
  | { kind: 'event'; event: UnifiedEvent; index: number }
  | { kind: 'skeleton'; place: number }
  | { kind: 'refresh-error' }
  | { kind: 'error' }
  | { kind: 'empty' };

export const getFeedItemKey = (item: PredictionMarketFeedItem): string => {
  if (item.kind === 'event') return item.event.id;
  return item.kind === 'skeleton' ? `skeleton.${item.place}` : item.kind;
};

/**
 * The events of all loaded pages that can be traded, each once. Pages are ranked anew while somebody reads, so that
 * an event can come again on a later one; its first place counts.
 */
export function gatherFeedEvents(pages: readonly { events: readonly UnifiedEvent[] }[]): UnifiedEvent[] {
  const seen = new Set<string>();
  const gathered: UnifiedEvent[] = [];
  for (const event of pages.flatMap(({ events }) => events)) {
    const identity = identifyPredictionEvent(event);
    if (!identity || seen.has(identity) || seen.has(event.id)) continue;
    const usable = toUsableEvent(event);
    if (!usable) continue;
    seen.add(identity).add(event.id);
    gathered.push(usable);
  }
  return gathered;
}

const usableEvents = new WeakMap<UnifiedEvent, UnifiedEvent | null>();

/** The same object every time, so that a card is not drawn again when another page arrives. */
function toUsableEvent(event: UnifiedEvent): UnifiedEvent | null {
  let usable = usableEvents.get(event);
  if (usable === undefined) {
    usable = isSupportedUnifiedPlatform(event.platform) ? projectUsablePredictionDiscoveryEvent(event) : null;
    usableEvents.set(event, usable);
  }
  return usable;
}

/** Enough to fill the tallest phone. */
const SKELETONS = 5;

interface FeedState {
  hasHeader: boolean;
  events: readonly UnifiedEvent[];
  /** The first page is on its way. */
  isLoading: boolean;
  hasFailed: boolean;
  /** For You has nothing to show, and what is trending stands in for it. */
  hasNoMatches: boolean;
}

export function buildFeedItems({
  hasHeader,
  events,
  isLoading,
  hasFailed,
  hasNoMatches,
}: FeedState): PredictionMarketFeedItem[] {
  const header: PredictionMarketFeedItem[] = hasHeader ? [{ kind: 'feed-header' }] : [];
  if (events.length > 0) {
    return [
      ...header,
      ...(hasFailed ? [{ kind: 'refresh-error' } as const] : []),
      ...(hasNoMatches ? [{ kind: 'for-you-fallback' } as const] : []),
      ...events.map((event, index) => ({ kind: 'event', event, index }) as const),
    ];
  }
  if (isLoading) {
    return [
      ...header,
      ...Array.from({ length: SKELETONS }, (_, place) => ({ kind: 'skeleton', place }) as const),
    ];
  }
  return [...header, { kind: hasFailed ? 'error' : 'empty' }];
}
