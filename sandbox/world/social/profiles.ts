/*
 * Builds the public profile of a member and picks members worth following. Both rest on public
 * posts alone: a profile takes its trade and tail numbers from them, and a suggestion needs at
 * least one. Nothing is stored here, so each call counts anew.
 */
import type { Sandbox } from '../../sandbox.ts';
import { withGaps } from '../gaps.ts';
import type { Person } from '../people/people.ts';
import { followedProfileIds, followerCountOf } from './follows.ts';
import { allMembers, type Member } from './members.ts';
import { metricsOf } from './postCounts.ts';
import { postsBy, postsOf, shownAuthor, type Viewer } from './posts.ts';

/** What others have seen of somebody's posts. */
function statsOf(sandbox: Sandbox, { userId }: Member) {
  // Private posts are dropped before counting, since the totals would otherwise give away that
  // they exist.
  const posts = postsBy(sandbox, userId).filter(({ visibility }) => visibility === 'public');
  return {
    publicTrades: posts.filter(({ trade }) => trade).length,
    tailCount: posts.reduce((sum, post) => sum + metricsOf(sandbox, post).tails, 0),
  };
}

/** A profile as everybody may read it. */
export const shownProfile = (sandbox: Sandbox, member: Member, viewer: Viewer) =>
  withGaps(
    {
      ...shownAuthor(sandbox, member, viewer),
      bio: member.bio,
      followerCount: followerCountOf(sandbox, member.profileId),
      followingCount: followedProfileIds(sandbox, member.userId).size,
      copyTraderAddress: member.walletAddress,
      stats: statsOf(sandbox, member),
      linkedAccounts: member.linkedAccounts,
    },
    member.userId,
    { copyTraderAddress: undefined },
  );

/** Members with something to read whom the viewer doesn't follow yet, the best known first. */
export function suggestedMembers(sandbox: Sandbox, person: Person | undefined, limit: number): Member[] {
  // Stays undefined without a person, and then nobody is left out as already followed.
  const followed = person && followedProfileIds(sandbox, person.id);
  // Returning an empty array from `flatMap` drops a private post, so this holds the user ids of
  // those with something public.
  const authors = new Set(
    postsOf(sandbox).flatMap(({ authorId, visibility }) => (visibility === 'public' ? authorId : [])),
  );
  // Followers are counted once per member before sorting, not in each comparison. Members with
  // equally many keep the order of `allMembers`.
  return allMembers(sandbox)
    .filter(
      ({ userId, profileId }) => userId !== person?.id && authors.has(userId) && !followed?.has(profileId),
    )
    .map((member) => ({ member, followers: followerCountOf(sandbox, member.profileId) }))
    .sort((one, other) => other.followers - one.followers)
    .slice(0, limit)
    .map(({ member }) => member);
}
