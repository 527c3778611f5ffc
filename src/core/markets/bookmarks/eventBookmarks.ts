import type { UnifiedEvent } from '@/core/predictions/unifiedRecords';
import { extractImageUrl } from '../eventFacts';
import { isOpenForTrading, selectPrimaryMarket } from '../outcomes/eventOutcomes';
import {
  type BookmarkEntry,
  type BookmarkMap,
  isFromPredictions,
  type NewBookmark,
  newestFirst,
  useBookmarksStore,
} from './bookmarksStore';

/** What an event is saved under. A HIP-4 event keeps its own platform and id, so that its own screens find it. */
function eventBookmarkId(event: UnifiedEvent): string {
  return isHip4(event) ? hip4BookmarkId(hip4EventId(event)) : `market:${event.platformIds.platformId}`;
}

export function buildEventBookmark(event: UnifiedEvent): NewBookmark {
  const primary = selectPrimaryMarket(event);
  const common = {
    id: eventBookmarkId(event),
    type: 'market',
    source: 'prediction',
    title: event.title || primary?.question || 'Prediction Market',
    imageUrl: extractImageUrl(event, primary),
  } as const;
  if (isHip4(event)) {
    const { title, imageUrl } = common;
    const outcomeId = firstHip4Outcome(event);
    return toHip4Bookmark({ eventId: hip4EventId(event), outcomeId, title, imageUrl });
  }
  const digestConditionId = primary?.chain.conditionId || undefined;
  return {
    ...common,
    slug: event.slug || event.platformIds.platformId,
    meta: { marketEvent: event, digestConditionId },
  };
}

export const hip4BookmarkId = (eventId: string): string => `hyperliquid:${eventId}`;

interface SavedHip4Event {
  /** "question-12" or "outcome-34". */
  eventId: string;
  /** The outcome that the event's screen opens with. */
  outcomeId?: number;
  title: string;
  imageUrl?: string;
}

/** The bookmark of a HIP-4 event, wherever it was saved. */
export const toHip4Bookmark = ({ eventId, outcomeId, title, imageUrl }: SavedHip4Event): NewBookmark => ({
  id: hip4BookmarkId(eventId),
  type: 'market',
  source: 'prediction',
  slug: eventId,
  title,
  subtitle: 'Hyperliquid',
  imageUrl,
  meta: { hip4EventId: eventId, hip4OutcomeId: outcomeId },
});

const isHip4 = ({ platform }: UnifiedEvent): boolean => platform === 'hyperliquid';

const hip4EventId = ({ id, slug }: UnifiedEvent): string =>
  id.startsWith('hyperliquid:') ? id.slice('hyperliquid:'.length) : slug;

function firstHip4Outcome({ markets }: UnifiedEvent): number | undefined {
  const conditionId = markets?.find(isOpenForTrading)?.chain.conditionId;
  const outcomeId = Number(conditionId?.match(/^hip4:(\d+)$/)?.[1]);
  return Number.isSafeInteger(outcomeId) ? outcomeId : undefined;
}

const toggleEventBookmark = (event: UnifiedEvent): void =>
  useBookmarksStore.getState().toggleBookmark(buildEventBookmark(event));

const isEventBookmarked = (event: UnifiedEvent | string): boolean =>
  useBookmarksStore.getState().isBookmarked(keyOf(event));

/** An event, or a Polymarket event's platform id. */
const keyOf = (event: UnifiedEvent | string): string =>
  typeof event === 'string' ? `market:${event}` : eventBookmarkId(event);

interface EventBookmarks {
  /** What was saved from predictions, newest first; also traders and categories. */
  bookmarks: BookmarkEntry[];
  bookmarksCount: number;
  /** Everything saved, from every place. */
  bookmarksMap: BookmarkMap;
  toggleEventBookmark(event: UnifiedEvent): void;
  isEventBookmarked(event: UnifiedEvent | string): boolean;
  addBookmark(entry: NewBookmark): void;
  removeBookmark(id: string): void;
  clearAllBookmarks(): void;
}

export function usePolymarketBookmarks(): EventBookmarks {
  const { bookmarks: bookmarksMap, addBookmark, removeBookmark, clearAllBookmarks } = useBookmarksStore();
  const bookmarks = newestFirst(Object.values(bookmarksMap).filter(isFromPredictions));
  return {
    bookmarks,
    bookmarksCount: bookmarks.length,
    bookmarksMap,
    toggleEventBookmark,
    isEventBookmarked,
    addBookmark,
    removeBookmark,
    clearAllBookmarks,
  };
}

/** Follows one event only, so that a card redraws when its own bookmark changes and not with every other. */
export function useIsEventBookmarked(event: UnifiedEvent | string): boolean {
  const key = keyOf(event);
  return useBookmarksStore(({ bookmarks }) => Object.hasOwn(bookmarks, key));
}

export function useToggleEventBookmark(): (event: UnifiedEvent) => void {
  return toggleEventBookmark;
}
