import * as v from 'valibot';
import { FilledText, Flag, KnownFigure, knownItems, maybe, orNull } from '@/core/schemas';
import { SocialProfile } from './postRecords';

const MaybeText = maybe(v.string());

export interface FollowListQuery {
  limit?: number;
  offset?: number;
}

export const FollowedProfiles = knownItems(v.object({ profile: SocialProfile }));
export type FollowedProfile = v.InferOutput<typeof FollowedProfiles>[number];

const walletEntries = {
  /** In lower case. */
  walletAddress: v.pipe(FilledText, v.toLowerCase()),
  alerts: v.fallback(v.object({ activity: Flag, resolution: Flag }), { activity: false, resolution: false }),
};

/** Outside wallets that the viewer follows. */
export const ExternalPolymarketFollows = knownItems(v.object(walletEntries));
export type ExternalPolymarketFollow = v.InferOutput<typeof ExternalPolymarketFollows>[number];

/** The same with who they are and where they stand on the venue. */
export const FollowedPolymarketTraders = knownItems(
  v.object({
    ...walletEntries,
    identity: v.fallback(
      v.object({ name: MaybeText, pseudonym: MaybeText, profileImage: MaybeText, xUsername: MaybeText }),
      {},
    ),
    officialRank: orNull(v.object({ rank: KnownFigure })),
  }),
);
export type FollowedPolymarketTrader = v.InferOutput<typeof FollowedPolymarketTraders>[number];

/** A profile as it is after a follow, with what the app should offer now. */
export const FollowedProfileAnswer = v.object({
  ...SocialProfile.entries,
  notificationPrompt: orNull(v.object({ type: v.string() })),
});
export type FollowedProfileAnswer = v.InferOutput<typeof FollowedProfileAnswer>;
