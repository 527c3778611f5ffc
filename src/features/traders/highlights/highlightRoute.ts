import type { TraderHighlight } from './traderHighlights';

/** What names the market of a highlighted call in a route. */
export const getTraderHighlightRouteIdentifier = ({
  eventSlug,
  marketSlug,
  conditionId,
}: Pick<TraderHighlight, 'eventSlug' | 'marketSlug' | 'conditionId'>): string | null =>
  eventSlug ?? marketSlug ?? conditionId ?? null;
