/*
 * Offers the operations of the social backend as plain functions, together with what callers need
 * to know about the viewer. A caller first gets a token from `getSocialAccessToken` or
 * `requireSocialToken` and hands it to an operation, which doesn't fetch one itself. Reads go
 * through `askSocial`, which checks the answer against a schema and can be aborted by a signal.
 * Changes go through `sendSocial` with a JSON body; some check the answer with `v.parse`, the
 * others hand it on as `unknown`. In components, `useSocialToken` and `isSocialReader` decide
 * whether a query may run and under which viewer its data is kept.
 */
import * as v from 'valibot';
import { useAuth } from '@/core/auth/AuthProvider';
import { socialPaths as paths } from '@/core/backendPaths';
import { knownItems } from '@/core/schemas';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { getAccessToken, useSession } from '@/core/session';
import { noteOwner } from '@/core/session/owner';
import { SocialCatalysts } from './records/catalystRecords';
import {
  type DigestPreferenceUpdate,
  type DigestValueSignal,
  type DigestWatchSet,
  SocialDigestDeliveryAnswer,
  SocialDigestPreferences,
} from './records/digestRecords';
import { type ExternalActivityQuery, ExternalPolymarketActivities } from './records/externalActivity';
import { SocialFeedAnswer, type SocialFeedQuery } from './records/feedRecords';
import {
  ExternalPolymarketFollows,
  FollowedPolymarketTraders,
  FollowedProfileAnswer,
  FollowedProfiles,
  type FollowListQuery,
} from './records/followRecords';
import {
  AnalystLeaderboard,
  type AnalystLeaderboardFilter,
  NuvraLeaderboardPage,
  type NuvraLeaderboardQuery,
} from './records/leaderboardRecords';
import { SocialPost, SocialProfile, type SocialReaction, type SocialVisibility } from './records/postRecords';
import { PolymarketPublicRecord, type PublicRecordTimeframe } from './records/publicRecord';
import { SocialTraderSearch } from './records/searchRecords';
import { SocialMe, type SocialSettingsPatch } from './records/socialMeRecords';
import {
  ExecutionThesisContext,
  MarketThesisContext,
  type SocialThesisPublishRequest,
  SocialThesisPublishResult,
} from './records/thesisRecords';
import { type CounterSignalSubmission, SocialXpProgress } from './records/xpRecords';
import { askSocial, SocialRequestError, type SocialToken, sendSocial, withQuery } from './socialRequest';

export { isSocialAnswerLost, requestSocial, SocialRequestError, type SocialToken } from './socialRequest';

/**
 * The token of whoever is asking, or null for those who are not signed in. Renewing it can take a while: when somebody
 * else has signed in by then, it throws, so that no request goes out in their name.
 */
export const getSocialAccessToken = (): Promise<string | null> => noteOwner().settle(getAccessToken());

/** The same for what makes no sense without an account. */
export async function requireSocialToken(): Promise<string> {
  const token = await getSocialAccessToken();
  // Thrown before any request is made, but with the class and status of a refused answer, so
  // callers can handle both in the same way.
  if (!token) throw new SocialRequestError('Sign in first', 401, {});
  return token;
}

/** Who is looking. Whatever is kept for them carries their `viewerKey`. */
export function useSocialToken() {
  // Three sources that need not change together: the session, the SDK instance and the user. While
  // a session is being restored there can be a user without an SDK, and `isSocialReader` then
  // holds the queries back.
  const { isSignedIn } = useSession();
  const { sdk } = useNuvraSDK();
  const { user } = useAuth();
  // The id is turned into text because query keys tell 7 and "7" apart. Without a user the key is
  // "guest", which `isSocialReader` lets through without a token or an SDK.
  return { hasToken: isSignedIn, sdkReady: sdk !== null, viewerKey: user ? String(user.id) : 'guest' };
}

/** Guests may read, and people whose session has been restored. */
export const isSocialReader = ({
  hasToken,
  sdkReady,
  viewerKey,
}: ReturnType<typeof useSocialToken>): boolean => viewerKey === 'guest' || (sdkReady && hasToken);

/**
 * The envelope around a single post. Reading a post and changing its visibility, commentary,
 * reaction or shares all answer with it, so a caller gets the whole post back after a change.
 */
const SocialPostAnswer = v.object({ post: SocialPost });
export type SocialPostAnswer = v.InferOutput<typeof SocialPostAnswer>;

/**
 * Shared by the suggestions and the profile search, which both answer with a bare list of
 * profiles.
 */
const SocialProfiles = knownItems(SocialProfile);

/** Every operation of the social backend. The token comes first. */
export const socialApi = {
  // The limit of 20 applies only when none is given. A null or empty cursor is dropped by
  // `withQuery`, so the first page is asked for without one: scope "trending" alone becomes
  // "scope=trending&limit=20".
  getFeed: (
    token: SocialToken,
    { scope, limit = 20, cursor, profileId, size }: SocialFeedQuery & { cursor?: string | null },
    signal?: AbortSignal,
  ) =>
    askSocial(
      SocialFeedAnswer,
      withQuery(paths.feed, { scope, limit, cursor, profileId, size }),
      token,
      signal,
    ),

  // The id becomes a single part of the path: "../me?x" is sent as "..%2Fme%3Fx" and can't reach
  // another endpoint.
  getPost: (token: SocialToken, id: string, signal?: AbortSignal) =>
    askSocial(SocialPostAnswer, paths.post(id), token, signal),

  // The answer is parsed after the backend has dealt with the request. A schema error here
  // therefore doesn't mean that the change was not made. The changes take no abort signal either,
  // as stopping the request would not undo it.
  updatePostVisibility: async (token: SocialToken, id: string, visibility: SocialVisibility) =>
    v.parse(SocialPostAnswer, await sendSocial('PATCH', paths.postVisibility(id), token, { visibility })),

  updatePostCommentary: async (token: SocialToken, id: string, commentary: string) =>
    v.parse(SocialPostAnswer, await sendSocial('PATCH', paths.postCommentary(id), token, { commentary })),

  // One endpoint both adds and removes: `op` in the body says which, so taking a reaction back is
  // also a PUT and not a DELETE.
  reactToPost: async (
    token: SocialToken,
    id: string,
    change: { reaction: SocialReaction; op: 'add' | 'remove' },
  ) => v.parse(SocialPostAnswer, await sendSocial('PUT', paths.postReaction(id), token, change)),

  // No body is given, so `sendSocial` sends its default, an empty JSON object.
  recordPostShare: async (token: SocialToken, id: string) =>
    v.parse(SocialPostAnswer, await sendSocial('POST', paths.postShares(id), token)),

  getCatalysts: (token: SocialToken, signal?: AbortSignal) =>
    askSocial(SocialCatalysts, paths.catalysts, token, signal),

  // Either identifier may be missing and is then left out of the query. With neither, the path
  // still ends in "?", and nothing here stops the request.
  getExecutionThesisContext: (
    token: SocialToken,
    { orderId, orderHash }: { orderId?: string; orderHash?: string },
    signal?: AbortSignal,
  ) =>
    askSocial(
      ExecutionThesisContext,
      withQuery(paths.executionThesis, { orderId, orderHash }),
      token,
      signal,
    ),

  // All three identifiers are optional and go out in this order, whichever are given. Which
  // combinations make sense is not checked here.
  getMarketThesisContext: (
    token: SocialToken,
    { conditionId, slug, accountId }: { conditionId?: string; slug?: string; accountId?: string },
    signal?: AbortSignal,
  ) =>
    askSocial(
      MarketThesisContext,
      withQuery(paths.marketThesis, { conditionId, slug, accountId }),
      token,
      signal,
    ),

  publishThesis: async (token: SocialToken, request: SocialThesisPublishRequest) =>
    v.parse(SocialThesisPublishResult, await sendSocial('POST', paths.theses, token, request)),

  getProfile: (token: SocialToken, id: string, signal?: AbortSignal) =>
    askSocial(SocialProfile, paths.profile(id), token, signal),

  getSuggestedProfiles: (token: SocialToken, { limit }: { limit: number }, signal?: AbortSignal) =>
    askSocial(SocialProfiles, withQuery(paths.suggestedProfiles, { limit }), token, signal),

  searchProfiles: (token: SocialToken, { q, limit }: { q: string; limit: number }, signal?: AbortSignal) =>
    askSocial(SocialProfiles, withQuery(paths.profileSearch, { q, limit }), token, signal),

  // Picks the two fields by name, so anything else that the passed object carries stays out of the
  // URL.
  searchTraders: (token: SocialToken, search: { query: string; limit: number }, signal?: AbortSignal) =>
    askSocial(
      SocialTraderSearch,
      withQuery(paths.traderSearch, { query: search.query, limit: search.limit }),
      token,
      signal,
    ),

  /** Public: no token. The address is in lower case. */
  getPolymarketPublicRecord: (address: string, timeframe: PublicRecordTimeframe, signal?: AbortSignal) =>
    askSocial(
      PolymarketPublicRecord,
      withQuery(paths.polymarketRecord(address), { timeframe }),
      null,
      signal,
    ),

  // An offset of 0 is sent as "offset=0", because `withQuery` drops only undefined, null and empty
  // text, not every falsy value.
  getNuvraTraderLeaderboard: (
    token: SocialToken,
    { timePeriod, orderBy, limit, offset }: NuvraLeaderboardQuery,
    signal?: AbortSignal,
  ) =>
    askSocial(
      NuvraLeaderboardPage,
      withQuery(paths.traderLeaderboard, { timePeriod, orderBy, limit, offset }),
      token,
      signal,
    ),

  // The copy puts every field of the filter into the query, so a field added to the filter is sent
  // without a change here. `excludeBots: false` goes out as "excludeBots=false" and is not
  // dropped.
  getAnalystLeaderboard: (token: SocialToken, filter: AnalystLeaderboardFilter, signal?: AbortSignal) =>
    askSocial(AnalystLeaderboard, withQuery(paths.analystLeaderboard, { ...filter }), token, signal),

  // Following is a PUT and unfollowing a DELETE on the same path, both without details in the
  // body. Each answers in the same shape, so one handler can take either result.
  followProfile: async (token: SocialToken, id: string) =>
    v.parse(FollowedProfileAnswer, await sendSocial('PUT', paths.followedProfile(id), token)),

  unfollowProfile: async (token: SocialToken, id: string) =>
    v.parse(FollowedProfileAnswer, await sendSocial('DELETE', paths.followedProfile(id), token)),

  // Without a query nothing is added to the path but "?", which leaves paging and order to the
  // backend.
  listFollowingProfiles: (token: SocialToken, query: FollowListQuery = {}, signal?: AbortSignal) =>
    askSocial(FollowedProfiles, withQuery(paths.following, { ...query }), token, signal),

  listExternalPolymarketFollows: (token: SocialToken, signal?: AbortSignal) =>
    askSocial(ExternalPolymarketFollows, paths.walletFollows, token, signal),

  listExternalPolymarketFollowingLeaderboard: (
    token: SocialToken,
    query: FollowListQuery = {},
    signal?: AbortSignal,
  ) =>
    askSocial(
      FollowedPolymarketTraders,
      withQuery(paths.followedWalletLeaderboard, { ...query }),
      token,
      signal,
    ),

  // Differs from the list of followed wallets in taking a query: each of its fields becomes a
  // parameter under its own name, and missing ones are left out.
  listExternalPolymarketActivity: (
    token: SocialToken,
    query: ExternalActivityQuery = {},
    signal?: AbortSignal,
  ) =>
    askSocial(
      ExternalPolymarketActivities,
      withQuery(paths.followedWalletActivity, { ...query }),
      token,
      signal,
    ),

  // Resolves to the answer as `unknown`, with no schema. Callers can rely on its success, but have
  // to read the list again for the new state. The same path takes PUT, DELETE and PATCH, so the
  // method alone decides what happens to the follow.
  followExternalPolymarketTrader: (token: SocialToken, address: string) =>
    sendSocial('PUT', paths.followedWallet(address), token),

  unfollowExternalPolymarketTrader: (token: SocialToken, address: string) =>
    sendSocial('DELETE', paths.followedWallet(address), token),

  // JSON leaves out undefined fields, so `{ alertOnActivity: true }` sends only that switch and
  // doesn't mention the other.
  updateExternalPolymarketFollowPreferences: (
    token: SocialToken,
    address: string,
    alerts: { alertOnActivity?: boolean; alertOnResolution?: boolean },
  ) => sendSocial('PATCH', paths.followedWallet(address), token, alerts),

  getMe: (token: SocialToken, signal?: AbortSignal) => askSocial(SocialMe, paths.me, token, signal),

  // Answers with the same shape as `getMe`, so the result can stand in for what was read there.
  updateSettings: async (token: SocialToken, patch: SocialSettingsPatch) =>
    v.parse(SocialMe, await sendSocial('PATCH', paths.settings, token, patch)),

  // The time zone travels with the read as a query parameter; an empty one would be left out.
  getDigestPreferences: (token: SocialToken, timeZone: string, signal?: AbortSignal) =>
    askSocial(SocialDigestPreferences, withQuery(paths.digestPreferences, { timeZone }), token, signal),

  updateDigestPreferences: async (token: SocialToken, update: DigestPreferenceUpdate) =>
    v.parse(SocialDigestPreferences, await sendSocial('PATCH', paths.digestPreferences, token, update)),

  recordDigestValueSignal: (token: SocialToken, signal: DigestValueSignal) =>
    sendSocial('POST', paths.digestValueSignals, token, signal),

  // A PUT of the whole set, where the preferences above are changed by a PATCH. Pass every watch
  // that is to remain, not just a new one.
  replaceDigestWatches: (token: SocialToken, watches: DigestWatchSet) =>
    sendSocial('PUT', paths.digestWatches, token, watches),

  getDigestDelivery: (token: SocialToken, id: string, signal?: AbortSignal) =>
    askSocial(SocialDigestDeliveryAnswer, paths.digestDelivery(id), token, signal),

  markDigestOpened: (token: SocialToken, id: string) => sendSocial('POST', paths.digestOpened(id), token),

  getSocialXpProgress: (token: SocialToken, signal?: AbortSignal) =>
    askSocial(SocialXpProgress, paths.xpProgress, token, signal),

  // The submission is sent field by field as it stands, so `sourcePublishedAt` must already be an
  // ISO time at midnight UTC. Nothing here converts or checks it.
  submitCounterSignal: (token: SocialToken, submission: CounterSignalSubmission) =>
    sendSocial('POST', paths.counterSignals, token, submission),
};
