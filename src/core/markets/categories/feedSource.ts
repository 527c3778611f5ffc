import type { ListEventsParams } from '@/core/predictions/discovery/DiscoveryClient';
import { serverNow } from '@/core/serverClock';
import type { PredictionTheme } from './themes';

type FeedSubject =
  /** Lists that the backend ranks for everybody: "popular", "expiring-today" and "newest". */
  | { type: 'system'; id: string }
  /** One tag of the backend. */
  | { type: 'tag'; category: string }
  /** Events that are found by their texts. */
  | { type: 'theme'; theme: PredictionTheme };

/** What a market feed shows. */
export type PredictionFeedSource = FeedSubject & {
  /** What somebody chose over everybody's feed. */
  chosen?: Pick<ListEventsParams, 'platform' | 'sort'>;
};

export const FEED_PAGE_SIZE = 12;
/** A theme is looked for in large pages, because few of their events match. */
const THEME_PAGE_SIZE = 100;

/** Names the feed's place among the saved first pages. */
export function getFeedCacheId(source: PredictionFeedSource): string {
  // All choices share one place, which has room for the latest.
  if (source.chosen) return 'chosen';
  if (source.type === 'tag') return `tag.${source.category}`;
  return source.type === 'theme' ? `theme.${source.theme}` : source.id;
}

interface FeedQueryConfig {
  listParams: ListEventsParams;
  theme?: PredictionTheme;
}

/** What one page of a feed asks the backend for. */
export function buildPredictionEventFeedQueryConfig(
  source: PredictionFeedSource,
  limit = FEED_PAGE_SIZE,
  now = new Date(serverNow()),
  cursor?: string | null,
  includeCombos = false,
): FeedQueryConfig {
  const theme = source.type === 'theme' ? source.theme : undefined;
  return {
    listParams: {
      ...(includeCombos && { includeCombos }),
      status: 'active',
      sort: sortOf(source),
      ...(source.type === 'tag' && { category: source.category }),
      ...(isExpiringToday(source) && restOfDay(now)),
      ...source.chosen,
      limit: theme ? THEME_PAGE_SIZE : limit,
      ...(cursor && { cursor }),
    },
    ...(theme && { theme }),
  };
}

export const isExpiringToday = (source: PredictionFeedSource): boolean =>
  source.type === 'system' && source.id === 'expiring-today';

function sortOf(source: PredictionFeedSource): string {
  if (isExpiringToday(source)) return 'endDate';
  return source.type === 'system' && source.id === 'newest' ? 'newest' : 'volume24h';
}

/** "Today" is the UTC day, as it is for the markets themselves. */
function restOfDay(now: Date) {
  const start = now.toISOString();
  return { endDateMin: start, endDateMax: `${start.slice(0, 10)}T23:59:59.999Z` };
}
