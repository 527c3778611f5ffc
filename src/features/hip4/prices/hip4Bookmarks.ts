import type { Hip4Event } from '@/core/hyperliquid/catalog/hip4Event';
import type { BookmarkEntry, NewBookmark } from '@/core/markets/bookmarks/bookmarksStore';
import { toHip4Bookmark } from '@/core/markets/bookmarks/eventBookmarks';
import type { Hip4PriceMarket } from './priceMarket';

export { hip4BookmarkId } from '@/core/markets/bookmarks/eventBookmarks';

export function buildHip4EventBookmark(event: Hip4Event, imageUrl?: string): NewBookmark {
  const { id: eventId, title, markets, settledOutcomeIds } = event;
  const open = markets.find(({ outcomeId }) => !settledOutcomeIds.includes(outcomeId));
  return toHip4Bookmark({ eventId, outcomeId: open?.outcomeId, title, imageUrl });
}

export const buildHip4Bookmark = ({ event }: Hip4PriceMarket, imageUrl?: string): NewBookmark =>
  buildHip4EventBookmark(event, imageUrl);

interface Hip4Route {
  pathname: '/hip4/[eventId]';
  params: { eventId: string; outcomeId?: string };
}

/** Where a saved event has its screen; null for a record that names none. */
export function getHip4BookmarkRoute({ meta }: Pick<BookmarkEntry, 'meta'>): Hip4Route | null {
  const { hip4EventId: eventId = '', hip4OutcomeId: outcomeId = -1 } = meta ?? {};
  if (!/^(outcome|question)-\d+$/.test(eventId)) return null;
  const hasOutcome = Number.isSafeInteger(outcomeId) && outcomeId >= 0;
  return {
    pathname: '/hip4/[eventId]',
    params: { eventId, ...(hasOutcome && { outcomeId: String(outcomeId) }) },
  };
}
