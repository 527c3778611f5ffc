import { readGameId } from '@/core/markets/platformRules';
import type { UnifiedEvent } from '@/core/predictions/unifiedRecords';

/** "Fed decision in March - More Markets" is the same event with the markets that its first listing left out. */
const moreMarkets = /\s*([-–—:]\s*)?\bmore(\s+|-)markets?\s*$/;

function familyOf(text: string | null | undefined): string {
  return (text ?? '')
    .toLowerCase()
    .replace(moreMarkets, '')
    .replace(/[^a-z0-9]+/g, ' ')
    .trim();
}

/** The same text for every listing of one event; none for an event that says nothing of itself. */
export function identifyPredictionEvent(event: UnifiedEvent): string | undefined {
  const { platform, id, title, slug } = event;
  const venue = platform || 'polymarket';
  // Titles of this venue repeat from round to round.
  const identity = venue === 'hyperliquid' ? id : familyOf(title) || familyOf(slug) || id;
  // The games of one series have the same title.
  return identity ? [venue, identity, readGameId(event)].filter(Boolean).join(':') : undefined;
}

/** Each event once, at its first place, in the listing that has the most markets. */
export function dedupePredictionEvents<Event extends UnifiedEvent>(events: readonly Event[]): Event[] {
  const best = new Map<string, Event>();
  for (const event of events) {
    const key = identifyPredictionEvent(event);
    if (key === undefined) continue;
    const known = best.get(key);
    // A key keeps its place in the map when its event is replaced.
    if (!known || (event.markets?.length ?? 0) > (known.markets?.length ?? 0)) best.set(key, event);
  }
  return [...best.values()];
}
