/*
 * Reports what people do in the social features: following, reacting, opening discussions, and
 * working with catalysts, theses and digests. Each function copies named fields into snake_case
 * properties and hands them to `track`, so extra fields on a wider object never slip into an
 * event. Nothing is kept between calls; the caller decides when a step has happened.
 */
import { ANALYTICS_EVENTS } from '../events';
import { track } from '../track';

/**
 * Settles when `track` is done and does not reject, so callers may ignore it.
 */
type Tracked = Promise<void>;

/**
 * Filed under "feed", while the other functions here use "social" or one of its subdivisions.
 */
export function trackSocialFeedScopeChanged(scope: 'latest' | 'following'): Tracked {
  return track(ANALYTICS_EVENTS.SOCIAL_FEED_SCOPE_CHANGED, { feature: 'feed', scope });
}

export function trackSocialDiscussionOpened(source: 'feed_post' | 'unknown'): Tracked {
  return track(ANALYTICS_EVENTS.SOCIAL_DISCUSSION_OPENED, { feature: 'social', source });
}

/** `entry` is the list or screen that the follow button stood on. */
export function trackSocialFollowRequested(follow: { entry: string; nextFollowing: boolean }): Tracked {
  return track(ANALYTICS_EVENTS.SOCIAL_FOLLOW_REQUESTED, {
    feature: 'social',
    entry: follow.entry,
    next_following: follow.nextFollowing,
  });
}

/**
 * `following` is the state reached, whereas `next_following` in the request is the state asked
 * for. The two have separate names so that a wish is not read as a result.
 */
export function trackSocialFollowChanged(follow: { entry: string; following: boolean }): Tracked {
  return track(ANALYTICS_EVENTS.SOCIAL_FOLLOW_CHANGED, {
    feature: 'social',
    entry: follow.entry,
    following: follow.following,
  });
}

/**
 * The type allows a single entry today, yet it is sent so that the event can be split by `entry`
 * like the follow events.
 */
export function trackSocialTailIntentStarted(tail: {
  entry: 'feed_post';
  previouslyTailed: boolean;
}): Tracked {
  return track(ANALYTICS_EVENTS.SOCIAL_TAIL_INTENT_STARTED, {
    feature: 'social',
    entry: tail.entry,
    previously_tailed: tail.previouslyTailed,
  });
}

/**
 * One call describes one reaction being added or removed, with `action` telling which.
 */
export function trackSocialStanceReactionChanged(change: {
  surface: 'trade_post' | 'trader_talk_preview' | 'post_discussion' | 'market_chat';
  reaction: string;
  action: 'add' | 'remove';
}): Tracked {
  return track(ANALYTICS_EVENTS.SOCIAL_STANCE_REACTION_CHANGED, {
    feature: 'social',
    surface: change.surface,
    reaction: change.reaction,
    action: change.action,
  });
}

/**
 * These are open strings, unlike the closed unions elsewhere here, so the compiler will not notice
 * a new wording, which then shows up as a new value in the events.
 */
export function trackSocialCatalystViewed(catalyst: {
  state: string;
  direction: string;
  freshness: string;
  counterSignalCoverage: string;
}): Tracked {
  return track(ANALYTICS_EVENTS.SOCIAL_CATALYST_VIEWED, {
    feature: 'social_catalyst',
    state: catalyst.state,
    direction: catalyst.direction,
    freshness: catalyst.freshness,
    counter_signal_coverage: catalyst.counterSignalCoverage,
  });
}

/**
 * The state of the catalyst is not repeated here; only the view event has it.
 */
export function trackSocialCatalystAction(catalyst: {
  action: 'discussion' | 'counter_signal';
  direction: string;
  freshness: string;
}): Tracked {
  return track(ANALYTICS_EVENTS.SOCIAL_CATALYST_ACTION, {
    feature: 'social_catalyst',
    action: catalyst.action,
    direction: catalyst.direction,
    freshness: catalyst.freshness,
  });
}

export function trackSocialCatalystPreferenceChanged(change: {
  action: 'hide' | 'disable' | 'enable';
}): Tracked {
  return track(ANALYTICS_EVENTS.SOCIAL_CATALYST_PREFERENCE_CHANGED, {
    feature: 'social_catalyst',
    action: change.action,
  });
}

/**
 * All stages share one event. A submission reported as "requested" and then "submitted" gives two
 * events, so count by `state` and not by the number of events.
 */
export function trackSocialCounterSignalSubmission(submission: {
  state: 'requested' | 'submitted' | 'failed' | 'invalid';
}): Tracked {
  return track(ANALYTICS_EVENTS.SOCIAL_COUNTER_SIGNAL_SUBMISSION, {
    feature: 'social_catalyst',
    state: submission.state,
  });
}

/**
 * `state` is what the composer showed when it was viewed, so a blocked or failed composer counts
 * as a view too.
 */
export function trackSocialThesisComposerViewed(composer: {
  sourceKind: string;
  state: 'ready' | 'blocked' | 'error' | 'loading' | 'pending' | 'unavailable';
}): Tracked {
  return track(ANALYTICS_EVENTS.SOCIAL_THESIS_COMPOSER_VIEWED, {
    feature: 'social_thesis',
    source_kind: composer.sourceKind,
    state: composer.state,
  });
}

/**
 * Only the presence of a commentary or position is recorded, never the commentary itself.
 */
export function trackSocialThesisPublishRequested(thesis: {
  sourceKind: string;
  thesisType: string;
  visibility: string;
  positionAttached: boolean;
  hasCommentary: boolean;
}): Tracked {
  return track(ANALYTICS_EVENTS.SOCIAL_THESIS_PUBLISH_REQUESTED, {
    feature: 'social_thesis',
    source_kind: thesis.sourceKind,
    thesis_type: thesis.thesisType,
    visibility: thesis.visibility,
    position_attached: thesis.positionAttached,
    has_commentary: thesis.hasCommentary,
  });
}

/**
 * The thesis type is sent with the request and not here, so a breakdown by type has to start from
 * the request event.
 */
export function trackSocialThesisPublished(thesis: {
  sourceKind: string;
  visibility: string;
  created: boolean;
}): Tracked {
  return track(ANALYTICS_EVENTS.SOCIAL_THESIS_PUBLISHED, {
    feature: 'social_thesis',
    source_kind: thesis.sourceKind,
    visibility: thesis.visibility,
    created: thesis.created,
  });
}

/**
 * `selected_thesis_type` is null when no type was selected, and it is sent that way.
 */
export function trackSocialThesisDismissed(thesis: {
  sourceKind: string;
  hadCommentary: boolean;
  selectedThesisType: string | null;
}): Tracked {
  return track(ANALYTICS_EVENTS.SOCIAL_THESIS_DISMISSED, {
    feature: 'social_thesis',
    source_kind: thesis.sourceKind,
    had_commentary: thesis.hadCommentary,
    selected_thesis_type: thesis.selectedThesisType,
  });
}

export function trackSocialDigestItemOpened(item: { kind: string; target: string }): Tracked {
  return track(ANALYTICS_EVENTS.SOCIAL_DIGEST_ITEM_OPENED, {
    feature: 'social_digest',
    kind: item.kind,
    target: item.target,
  });
}

/**
 * The key is `eligibility_reason` and not `reason`: `track` would take a sentence under `reason`
 * for an error and add an `error_category`.
 */
export function trackSocialDigestPreferenceChanged(change: {
  action: string;
  eligibilityReason: string | null;
  systemReachable: boolean;
}): Tracked {
  return track(ANALYTICS_EVENTS.SOCIAL_DIGEST_PREFERENCE_CHANGED, {
    feature: 'social_digest',
    action: change.action,
    eligibility_reason: change.eligibilityReason,
    system_reachable: change.systemReachable,
  });
}

/**
 * Both unions have one member, so a new kind of identity or target must be added to the type
 * before it can be reported.
 */
export function trackSocialTraderSearchResultOpened(result: {
  identityKind: 'nuvra_profile';
  target: 'profile';
  verifiedUnified: boolean;
}): Tracked {
  return track(ANALYTICS_EVENTS.SOCIAL_TRADER_SEARCH_RESULT_OPENED, {
    feature: 'social',
    identity_kind: result.identityKind,
    target: result.target,
    verified_unified: result.verifiedUnified,
  });
}

/**
 * The same "nuvra_profile" goes under `target_kind` here and under `identity_kind` when a result
 * is opened; a query over both events needs both names.
 */
export function trackSocialTraderSearchFollowRequested(follow: {
  targetKind: 'nuvra_profile';
  nextFollowing: boolean;
}): Tracked {
  return track(ANALYTICS_EVENTS.SOCIAL_TRADER_SEARCH_FOLLOW_REQUESTED, {
    feature: 'social',
    target_kind: follow.targetKind,
    next_following: follow.nextFollowing,
  });
}
