/*
 * Reports which social screens and lists were seen and in what state. Sizes of lists go through
 * `countBucket`, so an event says "4_10" and not 7, and the property name ends in `_bucket` to
 * show it. The two analyst functions share `describeAnalysts`, which keeps their periods and
 * categories in one spelling.
 */
import { ANALYTICS_EVENTS } from '../events';
import { track } from '../track';
import { countBucket } from './countBucket';

type Tracked = Promise<void>;
/**
 * Null is reported as "0" but undefined as "11_plus", so the two are not interchangeable: pass
 * null or 0 for an empty list.
 */
type Count = number | null | undefined;

export function trackSocialFeedViewed(view: {
  scope: string;
  size: string;
  state: string;
  rowCount: Count;
}): Tracked {
  return track(ANALYTICS_EVENTS.SOCIAL_FEED_VIEWED, {
    feature: 'feed',
    scope: view.scope,
    size: view.size,
    state: view.state,
    row_count_bucket: countBucket(view.rowCount),
  });
}

/** A post that somebody had on screen long enough to read it. */
export function trackSocialPostImpression(post: {
  scope: string;
  rank: number;
  tradable: boolean;
  hasCommentary: boolean;
}): Tracked {
  return track(ANALYTICS_EVENTS.SOCIAL_POST_IMPRESSION, {
    feature: 'feed',
    scope: post.scope,
    rank: post.rank,
    tradable: post.tradable,
    has_commentary: post.hasCommentary,
  });
}

/**
 * The source and the month are fixed here, so a preview of another period needs a new parameter.
 */
export function trackSocialLeaderboardPreviewViewed(view: {
  state: string;
  rowCount: Count;
  partial: boolean;
}): Tracked {
  return track(ANALYTICS_EVENTS.SOCIAL_LEADERBOARD_PREVIEW_VIEWED, {
    feature: 'feed',
    source: 'nuvra_verified_traders',
    timeframe: 'month',
    state: view.state,
    row_count_bucket: countBucket(view.rowCount),
    partial: view.partial,
  });
}

/**
 * Each count gets its own bucket: 4 complete and 0 pending give "4_10" and "0".
 */
export function trackSocialXpProgressViewed(view: {
  state: string;
  completeCount: Count;
  pendingCounterSignals: Count;
}): Tracked {
  return track(ANALYTICS_EVENTS.SOCIAL_XP_PROGRESS_VIEWED, {
    feature: 'social_xp',
    state: view.state,
    complete_count_bucket: countBucket(view.completeCount),
    pending_counter_signal_bucket: countBucket(view.pendingCounterSignals),
  });
}

/**
 * `status` is renamed to `delivery_status`, which keeps it apart from `state`.
 */
export function trackSocialDigestViewed(view: {
  state: string;
  itemCount: Count;
  partial: boolean;
  status: string;
}): Tracked {
  return track(ANALYTICS_EVENTS.SOCIAL_DIGEST_VIEWED, {
    feature: 'social_digest',
    state: view.state,
    item_count_bucket: countBucket(view.itemCount),
    partial: view.partial,
    delivery_status: view.status,
  });
}

/**
 * `context` is an ordinary property of the event here, not the identity context that `track`
 * accepts as its third argument.
 */
export function trackSocialTraderTalkPreviewViewed(view: {
  context: string;
  state: string;
  messageCount: Count;
  status: string;
}): Tracked {
  return track(ANALYTICS_EVENTS.SOCIAL_TRADER_TALK_PREVIEW_VIEWED, {
    feature: 'social',
    context: view.context,
    state: view.state,
    message_count_bucket: countBucket(view.messageCount),
    room_status: view.status,
  });
}

export function trackSocialTraderTalkOpened(talk: { context: string; entry: 'join' | 'room' }): Tracked {
  return track(ANALYTICS_EVENTS.SOCIAL_TRADER_TALK_OPENED, {
    feature: 'social',
    context: talk.context,
    entry: talk.entry,
  });
}

/**
 * Any timeframe is accepted and merely lowercased, so "MONTH" becomes "month". The analyst events
 * are stricter and know only three values.
 */
export function trackSocialPublicRecordViewed(view: {
  identityKind: string;
  timeframe: string;
  state: string;
  availableMetricCount: Count;
  partial: boolean;
  stale: boolean;
}): Tracked {
  return track(ANALYTICS_EVENTS.SOCIAL_PUBLIC_RECORD_VIEWED, {
    feature: 'social',
    source: 'official_polymarket',
    identity_kind: view.identityKind,
    timeframe: view.timeframe.toLowerCase(),
    state: view.state,
    available_metric_count_bucket: countBucket(view.availableMetricCount),
    partial: view.partial,
    stale: view.stale,
  });
}

export function trackSocialAnalystLeaderboardViewed(view: {
  state: string;
  timeframe: string;
  category: string;
  rowCount: Count;
  excludeBots: boolean;
}): Tracked {
  // The whole view is passed, but only its timeframe, category and bot setting are taken from it.
  return track(ANALYTICS_EVENTS.SOCIAL_ANALYST_LEADERBOARD_VIEWED, {
    ...describeAnalysts(view),
    state: view.state,
    row_count_bucket: countBucket(view.rowCount),
  });
}

/**
 * `filter` tells which filter was changed; the values come from the timeframe, category and bot
 * setting passed along with it.
 */
export function trackSocialAnalystFilterChanged(change: {
  filter: string;
  timeframe: string;
  category: string;
  excludeBots: boolean;
}): Tracked {
  return track(ANALYTICS_EVENTS.SOCIAL_ANALYST_FILTER_CHANGED, {
    ...describeAnalysts(change),
    filter: change.filter,
  });
}

/**
 * The two groups of results are counted apart, so a search that found traders in only one of them
 * can be recognised.
 */
export function trackSocialTraderSearchViewed(view: {
  state: string;
  queryKind: string;
  nuvraCount: Count;
  onchainCount: Count;
}): Tracked {
  return track(ANALYTICS_EVENTS.SOCIAL_TRADER_SEARCH_VIEWED, {
    feature: 'social',
    state: view.state,
    query_kind: view.queryKind,
    nuvra_count_bucket: countBucket(view.nuvraCount),
    onchain_count_bucket: countBucket(view.onchainCount),
  });
}

/**
 * The comparison is exact: "7D" and "30D" become "7d" and "30d", while "1Y" and even "7d" become
 * "all". A new period has to be added here or it disappears into "all".
 */
function describeAnalysts(list: { timeframe: string; category: string; excludeBots: boolean }) {
  return {
    feature: 'social',
    source: 'nuvra_call_ledger',
    platform: 'polymarket',
    timeframe: list.timeframe === '7D' || list.timeframe === '30D' ? list.timeframe.toLowerCase() : 'all',
    category: list.category.toLowerCase(),
    exclude_bots: list.excludeBots,
  };
}
