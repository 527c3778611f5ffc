import * as v from 'valibot';
import { ANALYTICS_EVENTS, track } from '@/core/analytics';
import { AnyText, FilledText, maybe, validValues } from '@/core/schemas';
import { createDeviceStore } from '@/core/stores/createStore';
import { onStoreFull } from '@/platform/storage';

const NullishText = v.nullish(v.string());

/** The event as it was when it was saved, as far as anybody asks it: prices and the like are read anew. */
const SavedEvent = v.object({
  slug: NullishText,
  markets: v.nullish(
    v.array(v.object({ slug: NullishText, chain: v.nullish(v.object({ conditionId: NullishText })) })),
  ),
});
type SavedEvent = v.InferOutput<typeof SavedEvent>;

const BookmarkMeta = v.looseObject({
  /** It stays whole. */
  marketEvent: maybe(v.custom<SavedEvent>((event) => v.is(SavedEvent, event))),
  digestConditionId: maybe(v.string()),
  hip4EventId: maybe(v.string()),
  hip4OutcomeId: maybe(v.number()),
});
export type BookmarkMeta = v.InferOutput<typeof BookmarkMeta>;

/** What somebody has saved goes only when nothing tells any more what it is. */
const BookmarkEntry = v.pipe(
  v.object({
    /** Begins with what is saved: "market:", "hyperliquid:", "trader:", "sports:game:" and so on. */
    id: FilledText,
    type: v.picklist(['market', 'trader', 'category']),
    /** Absent means "prediction"; "shared" items were saved from there and from another place. */
    source: maybe(v.picklist(['prediction', 'sports', 'shared'])),
    slug: v.string(),
    title: AnyText,
    subtitle: maybe(v.string()),
    imageUrl: maybe(v.string()),
    meta: maybe(BookmarkMeta),
    bookmarkedAt: v.fallback(v.number(), 0),
  }),
  v.transform((entry) => ({ ...entry, title: entry.title || entry.slug })),
);
export type BookmarkEntry = v.InferOutput<typeof BookmarkEntry>;

export type NewBookmark = Omit<BookmarkEntry, 'bookmarkedAt'>;
export type BookmarkMap = Readonly<Record<string, BookmarkEntry>>;

interface BookmarksState {
  bookmarks: BookmarkMap;
  addBookmark(entry: NewBookmark): void;
  removeBookmark(id: string): void;
  toggleBookmark(entry: NewBookmark): void;
  isBookmarked(id: string): boolean;
  getBookmarksList(): BookmarkEntry[];
  clearAllBookmarks(): void;
}

/** As the device keeps them. */
export const SavedBookmarks = v.object({ bookmarks: validValues(BookmarkEntry) });

/** Everything saved on this device, by every feature. It belongs to the device, not to an account. */
export const useBookmarksStore = createDeviceStore<BookmarksState>(
  (set, get) => ({
    bookmarks: {},
    addBookmark(entry) {
      const { bookmarks } = get();
      set({ bookmarks: { ...bookmarks, [entry.id]: { ...entry, bookmarkedAt: Date.now() } } });
      if (!Object.hasOwn(bookmarks, entry.id)) report(true, entry);
    },
    removeBookmark(id) {
      if (!get().isBookmarked(id)) return;
      const { [id]: removed, ...bookmarks } = get().bookmarks;
      set({ bookmarks });
      if (removed) report(false, removed);
    },
    toggleBookmark(entry) {
      const { isBookmarked, removeBookmark, addBookmark } = get();
      if (isBookmarked(entry.id)) removeBookmark(entry.id);
      else addBookmark(entry);
    },
    isBookmarked: (id) => Object.hasOwn(get().bookmarks, id),
    getBookmarksList: () => newestFirst(Object.values(get().bookmarks)),
    clearAllBookmarks() {
      const count = Object.keys(get().bookmarks).length;
      if (count === 0) return;
      set({ bookmarks: {} });
      void track(ANALYTICS_EVENTS.BOOKMARK_CHANGED, { saved: false, action: 'clear_all', count });
    },
  }),
  {
    name: 'polymarket-bookmarks',
    version: 1,
    followsTabs: true,
    pick: ({ bookmarks }) => ({ bookmarks }),
    schema: SavedBookmarks,
    // Before version 1 the saved events had another shape.
    migrate: (saved, version) => (version < 1 ? withoutEvents(saved) : saved),
  },
);

export const isFromPredictions = ({ source }: BookmarkEntry): boolean =>
  source === undefined || source === 'prediction' || source === 'shared';

export const newestFirst = (entries: BookmarkEntry[]): BookmarkEntry[] =>
  entries.sort((a, b) => b.bookmarkedAt - a.bookmarkedAt);

function report(saved: boolean, { type, source = 'prediction' }: NewBookmark): void {
  void track(ANALYTICS_EVENTS.BOOKMARK_CHANGED, { saved, bookmark_type: type, source });
}

/** Without its event an entry still opens by its slug. */
function withoutEvent(entry: BookmarkEntry): BookmarkEntry {
  const { marketEvent, ...meta } = entry.meta ?? {};
  return marketEvent ? { ...entry, meta } : entry;
}

function withoutEvents(saved: unknown): { bookmarks: BookmarkMap } {
  const read = v.safeParse(SavedBookmarks, saved);
  const entries = Object.values(read.success ? read.output.bookmarks : {}).map(withoutEvent);
  return { bookmarks: Object.fromEntries(entries.map((entry) => [entry.id, entry])) };
}

/** Browsers give an app a few megabytes. When they are full, the events go that were saved first: what people buy needs room. */
export function dropSavedEventsWhenStoreIsFull(): void {
  onStoreFull(() => {
    const { bookmarks } = useBookmarksStore.getState();
    const heavy = newestFirst(Object.values(bookmarks).filter(({ meta }) => meta?.marketEvent));
    const oldest = heavy.slice(Math.floor(heavy.length / 2)).map(withoutEvent);
    if (oldest.length === 0) return false;
    const lighter = Object.fromEntries(oldest.map((entry) => [entry.id, entry]));
    useBookmarksStore.setState({ bookmarks: { ...bookmarks, ...lighter } });
    return true;
  });
}
