/*
 * Builds the keys under which React Query keeps social answers. Each starts with "social", which
 * is what `refreshSocial` looks for when it marks everything with people as outdated. The library
 * matches keys from the left, so a shorter key addresses all longer ones that begin with it. The
 * order of the parts therefore matters: moving one changes what a prefix reaches.
 */
import type { ExternalActivityQuery } from './records/externalActivity';
import type { FollowListQuery } from './records/followRecords';
import type {
  AnalystLeaderboardFilter,
  NuvraLeaderboardFilter,
  NuvraLeaderboardQuery,
} from './records/leaderboardRecords';

/**
 * The query keys of the social backend. `viewer` is the `viewerKey` of `useSocialToken`; the follows carry the
 * person's id instead. Keys without either hold only until the sign-out.
 */
export const socialQueryKeys = {
  all: ['social'],
  // Without a size the key ends in "all", so leaving it out and passing "all" share one entry. A
  // missing profile becomes empty text, as in `['social', 'feed', 'trending', '', 'guest',
  // 'all']`.
  feed: (scope: string, profileId: string | undefined, viewer: string, size = 'all') =>
    ['social', 'feed', scope, profileId ?? '', viewer, size] as const,
  catalysts: (viewer: string) => ['social', 'catalysts', viewer] as const,
  post: (id: string | undefined, viewer: string) => ['social', 'post', id ?? '', viewer] as const,
  profile: (id: string | undefined, viewer: string) => ['social', 'profile', id ?? '', viewer] as const,
  // " 0xAB " and "0xab" give the same key, so one wallet isn't loaded twice for its spelling.
  publicRecord: (address: string, timeframe: string) =>
    ['social', 'publicRecord', address.trim().toLowerCase(), timeframe] as const,
  // The library sorts the fields of an object when it hashes a key, so their order in the query
  // makes no difference.
  nuvraLeaderboard: (query: NuvraLeaderboardQuery, viewer: string) =>
    ['social', 'nuvraLeaderboard', query, viewer] as const,
  // Has no limit or offset, because all pages of a board live in one entry.
  nuvraLeaderboardPages: (viewer: string, { timePeriod, orderBy }: NuvraLeaderboardFilter) =>
    ['social', 'nuvraLeaderboardPages', viewer, timePeriod, orderBy] as const,
  analysts: (filter: AnalystLeaderboardFilter, viewer: string) =>
    ['social', 'analysts', filter, viewer] as const,
  // The prefix of `traderSearch`: it reaches every search of one viewer, which is why the viewer
  // stands before the text there.
  traderSearches: (viewer: string) => ['social', 'traderSearch', viewer] as const,
  traderSearch: (query: string, limit: number, viewer: string) =>
    ['social', 'traderSearch', viewer, query.trim(), limit] as const,
  profileSearch: (query: string, limit: number) => ['social', 'profileSearch', query.trim(), limit] as const,
  profileSuggestions: (limit: number) => ['social', 'profileSuggestions', limit] as const,
  thesisExecution: (viewer: string, orderId: string, orderHash: string) =>
    ['social', 'thesisExecution', viewer, orderId, orderHash] as const,
  thesisMarket: (viewer: string, conditionId: string, slug: string, accountId: string) =>
    ['social', 'thesisMarket', viewer, conditionId, slug, accountId] as const,
  me: ['social', 'me'],
  // Reaches every list from `followingProfiles` for this person, whatever its query. The two
  // wallet pairs below work the same way.
  followedProfiles: (userId: string | null) => ['social', 'followingProfiles', userId] as const,
  followingProfiles: (userId: string | null, query: FollowListQuery) =>
    ['social', 'followingProfiles', userId, query] as const,
  externalPolymarketFollows: (userId: string | null) =>
    ['social', 'externalPolymarketFollows', userId] as const,
  externalPolymarketFollowings: (userId: string | null) =>
    ['social', 'externalPolymarketFollowing', userId] as const,
  externalPolymarketFollowing: (userId: string | null, query: FollowListQuery) =>
    ['social', 'externalPolymarketFollowing', userId, query] as const,
  externalPolymarketActivities: (userId: string | null) =>
    ['social', 'externalPolymarketActivity', userId] as const,
  externalPolymarketActivity: (userId: string | null, query: ExternalActivityQuery) =>
    ['social', 'externalPolymarketActivity', userId, query] as const,
} as const;
