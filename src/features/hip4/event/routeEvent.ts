import type { Hip4Event } from '@/core/hyperliquid/catalog/hip4Event';
import type { Hip4SideName } from '@/core/predictions/discovery/hip4Contract';
import type { RouteParam } from '@/frame/routeParams';

const firstOf = (value: RouteParam | null | undefined): string =>
  (Array.isArray(value) ? value[0] : value)?.trim() ?? '';

/** The outcome that a link names, or null. */
export function parseHip4RouteOutcomeId(value: RouteParam | null | undefined): number | null {
  const text = firstOf(value);
  const outcomeId = text === '' ? Number.NaN : Number(text);
  return Number.isSafeInteger(outcomeId) && outcomeId >= 0 ? outcomeId : null;
}

/** The side that somebody came from: of a position, an order or a fill. */
export function parseHip4RouteSide(value: RouteParam | null | undefined): Hip4SideName | null {
  const side = firstOf(value);
  return side === 'YES' || side === 'NO' ? side : null;
}

/** The event to show. An outcome is surer than the event that a link names with it, which may be an older one. */
export function findHip4RouteEvent(
  events: readonly Hip4Event[] | null | undefined,
  eventId: string,
  outcomeId: number | null,
): Hip4Event | null {
  const named =
    events?.find(({ id }) => id === eventId) ??
    // A purchase knows only its market.
    events?.find(({ backendMarketIds }) => backendMarketIds?.includes(eventId)) ??
    null;
  if (outcomeId === null) return named;
  const hasOutcome = ({ markets }: Hip4Event) => markets.some((market) => market.outcomeId === outcomeId);
  return named && hasOutcome(named) ? named : (events?.find(hasOutcome) ?? null);
}
