import * as v from 'valibot';
import { AnyText, anyItems, FilledText, Flag, orNull } from '@/core/schemas';
import { SocialProfile } from './postRecords';

const MaybeText = orNull(v.string());

const SocialProfileResult = v.object({
  profile: SocialProfile,
  /** Where the result comes from: "Nuvra profile". */
  sourceLabel: AnyText,
  /** Wallets that are proven to be theirs. */
  records: anyItems(v.object({ walletAddress: FilledText })),
  /** The one of them that was searched for. */
  matchedRecordWalletAddress: MaybeText,
  matchedBy: anyItems(v.string()),
  viewer: v.fallback(v.object({ isSelf: Flag, isFollowing: Flag }), { isSelf: false, isFollowing: false }),
  actions: v.fallback(v.object({ canFollow: Flag, canViewRecord: Flag }), {
    canFollow: false,
    canViewRecord: false,
  }),
});
/** Somebody who uses the app. */
export type SocialProfileResult = v.InferOutput<typeof SocialProfileResult>;

const OnchainTraderResult = v.object({
  /** In lower case. */
  walletAddress: v.pipe(FilledText, v.toLowerCase()),
  name: MaybeText,
  pseudonym: MaybeText,
  profileImage: MaybeText,
  xUsername: MaybeText,
  sourceLabel: AnyText,
  bio: MaybeText,
  /** The name is an older one, because the venue could not be asked. */
  stale: Flag,
  viewer: v.fallback(v.object({ isFollowing: Flag }), { isFollowing: false }),
});
/** A public wallet of the venue, whoever owns it. */
export type OnchainTraderResult = v.InferOutput<typeof OnchainTraderResult>;

export const SocialTraderSearch = v.object({
  groups: v.object({
    nuvraProfiles: anyItems(SocialProfileResult),
    onchainTraders: anyItems(OnchainTraderResult),
  }),
  meta: v.fallback(
    v.object({
      /** "partial" or "unavailable" when a source was not searched to its end. */
      state: AnyText,
      /** How the query was read. */
      queryKind: v.fallback(v.string(), 'text'),
    }),
    { state: '', queryKind: 'text' },
  ),
});
export type SocialTraderSearch = v.InferOutput<typeof SocialTraderSearch>;
