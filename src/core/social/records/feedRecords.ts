import * as v from 'valibot';
import { anyItems, IdText, knownItems, orNull } from '@/core/schemas';
import { SocialPost, SocialProfile } from './postRecords';

export const SocialFeedAnswer = v.object({
  posts: knownItems(SocialPost),
  /** None on the last page. */
  nextCursor: orNull(IdText),
  /** On the first page only. */
  suggestedProfiles: anyItems(SocialProfile),
});
export type SocialFeedAnswer = v.InferOutput<typeof SocialFeedAnswer>;

/** "trending" is everybody's public posts, "profile" those of one person. */
type SocialFeedScope = 'trending' | 'following' | 'profile';

export type SocialFeedSize = 'all' | 'under_100' | '100_500' | '500_plus';

export interface SocialFeedQuery {
  scope: SocialFeedScope;
  profileId?: string;
  size?: SocialFeedSize;
  /** 20 when not given. */
  limit?: number;
}
