import type { BookmarkEntry, BookmarkMap } from '@/core/markets/bookmarks/bookmarksStore';
import type { DigestWatchSet, SocialDigestWatch } from '@/core/social/records/digestRecords';

const MOST_WATCHES = 50;
const SLUG = /^[a-z0-9]+(?:-[a-z0-9]+)*$/;
const CONDITION_ID = /^0x[0-9a-f]{64}$/;

/** The saved markets that a digest can watch, in the order in which they were saved. */
export function buildSocialDigestWatchSet(bookmarks: BookmarkMap): DigestWatchSet {
  const watches = new Map<string, SocialDigestWatch>();
  for (const bookmark of Object.values(bookmarks)) {
    const watch = toWatch(bookmark);
    const key = watch && `${watch.referenceKind}:${watch.providerRef}`;
    if (key && !watches.has(key)) watches.set(key, watch);
  }
  return { markets: [...watches.values()].slice(0, MOST_WATCHES) };
}

function toWatch({ type, source, slug, meta = {} }: BookmarkEntry): SocialDigestWatch | undefined {
  if (type !== 'market' || meta.hip4EventId) return undefined;
  // A game without a usable id is not looked for among the predictions.
  if (source === 'sports') return watchOf('sports_game', meta.sportsGameId, SLUG);
  if (source !== undefined && source !== 'prediction' && source !== 'shared') return undefined;
  const [market] = meta.marketEvent?.markets ?? [];
  return (
    watchOf('condition', meta.digestConditionId, CONDITION_ID) ??
    watchOf('event_slug', meta.marketEvent?.slug, SLUG) ??
    watchOf('condition', market?.chain?.conditionId, CONDITION_ID) ??
    watchOf('market_slug', market?.slug || slug, SLUG)
  );
}

function watchOf(
  referenceKind: SocialDigestWatch['referenceKind'],
  reference: unknown,
  pattern: RegExp,
): SocialDigestWatch | undefined {
  const providerRef = typeof reference === 'string' ? reference.trim().toLowerCase() : '';
  return pattern.test(providerRef) ? { provider: 'polymarket', referenceKind, providerRef } : undefined;
}
