/*
 * Keeps the posts of a sandbox, counts what is done with them and turns them into answers for a
 * viewer. Posts come in from `newCrowdPosts` whenever `postsOf` runs, and from `publishPost`; both
 * ways lead through `add`, which keeps one sorted list and two lookup maps in step. Replies and
 * tails are not written on the post but in the entry that `countsOf` holds for it. `shownPost`
 * then joins a post with its author, its metrics and its market as it stands at that moment.
 */
import { digest, type Json } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { withGaps } from '../gaps.ts';
import { tagLabel } from '../markets/catalogue/tags.ts';
import type { WorldMarket } from '../markets/catalogue/worldModel.ts';
import { eventImage } from '../markets/unified.ts';
import { isTrading, resolutionOf } from '../markets/world.ts';
import type { Person } from '../people/people.ts';
import { clanBadgeOf } from './clans.ts';
import { newCrowdPosts } from './crowdPosts.ts';
import { followedProfileIds } from './follows.ts';
import { avatarAt, crowdMembers, type Member, memberByUser } from './members.ts';
import { countsOf, metricsOf, viewerActionsOf } from './postCounts.ts';
import { momentOf, type Post, shownPayout, shownSize } from './postModel.ts';

/**
 * All three hold the same `Post` objects. Add to them through `add` only, or a post could be
 * listed but not found, or published twice.
 */
const state = defineState(() => ({
  /** Newest first. */
  posts: [] as Post[],
  byId: new Map<string, Post>(),
  bySource: new Map<string, Post>(),
}));

/**
 * The author is part of the key, so two people may each post about the same source.
 */
const sourceOf = ({ authorId, source }: Pick<Post, 'authorId' | 'source'>) => `${authorId}/${source}`;

function add(sandbox: Sandbox, posts: readonly Post[]): void {
  const known = state(sandbox);
  for (const post of posts) {
    // The first post from a source stays and a later one is dropped whole, which makes it harmless
    // to add the same post again.
    if (known.bySource.has(sourceOf(post))) continue;
    known.bySource.set(sourceOf(post), post);
    known.byId.set(post.id, post);
    known.posts.push(post);
  }
  if (posts.length > 0) {
    // Sorts in place, so an array that `postsOf` returned earlier changes too. Posts of the same
    // moment are ordered by id, which keeps their order independent of when they were added.
    known.posts.sort((one, other) => momentOf(other) - momentOf(one) || one.id.localeCompare(other.id));
  }
}

/** Everything that was ever published, newest first, private posts too: ask `canRead` before showing any. */
export function postsOf(sandbox: Sandbox): readonly Post[] {
  // Reading is what brings the crowd's posts in. Code that goes to the state directly sees only
  // those that an earlier read has added.
  add(sandbox, newCrowdPosts(sandbox));
  return state(sandbox).posts;
}

/** What one person has published, newest first. */
export function postsBy(sandbox: Sandbox, userId: string): readonly Post[] {
  // The crowd's trades of weeks take a while to go through, and hold nothing of anybody else.
  const isOfCrowd = crowdMembers().some((member) => member.userId === userId);
  // For anybody outside the crowd the stored list is complete as it is, since their posts enter it
  // at once through `publishPost`.
  const posts = isOfCrowd ? postsOf(sandbox) : state(sandbox).posts;
  return posts.filter(({ authorId }) => authorId === userId);
}

export function findPost(sandbox: Sandbox, id: string): Post | undefined {
  // Called for its effect alone: it puts new crowd posts into `byId` before the lookup.
  postsOf(sandbox);
  // Ids are matched in lower case, so stored ids must have no capitals.
  return state(sandbox).byId.get(id.toLowerCase());
}

/** Private posts are their author's alone. */
export const canRead = (post: Post, person: Person | undefined): boolean =>
  post.visibility === 'public' || post.authorId === person?.id;

/** Publishes it, or finds what the author has published from the same source before. */
export function publishPost(sandbox: Sandbox, draft: Omit<Post, 'id'>): { post: Post; created: boolean } {
  // Has to come before anything is added: `add` would silently drop a second post from the source,
  // and the caller would get a draft that is stored nowhere.
  const before = findBySource(sandbox, draft.authorId, draft.source);
  if (before) return { post: before, created: false };
  // The id is made from author and source alone, so commentary, price and time have no influence
  // on it.
  const post = { ...draft, id: digest('published', draft.authorId, draft.source).slice(0, 24) };
  add(sandbox, [post]);
  return { post, created: true };
}

/**
 * Doesn't bring in crowd posts first, unlike `findPost`. For what `publishPost` has stored this
 * makes no difference.
 */
export const findBySource = (sandbox: Sandbox, authorId: string, source: string): Post | undefined =>
  state(sandbox).bySource.get(sourceOf({ authorId, source }));

/** Somebody wrote in the discussion of the post. */
export function countReply(sandbox: Sandbox, postId: string): void {
  if (findPost(sandbox, postId)) countsOf(sandbox, postId).replies += 1;
}

/** An order that names the post as its source was filled. `attribution` is what the app sent with it. */
export function countTail(sandbox: Sandbox, person: Pick<Person, 'id'>, attribution: unknown): void {
  // The attribution can be anything. `Object` turns null and undefined into an empty object, which
  // can be destructured without throwing; the checks below then end the call quietly.
  const { sourcePostId, sourceProfileId, action } = Object(attribution) as Json;
  const post = typeof sourcePostId === 'string' ? findPost(sandbox, sourcePostId) : undefined;
  // Authors can't raise the count of their own posts, and an action other than `tail` counts for
  // nothing.
  if (!post || action !== 'tail' || post.authorId === person.id) return;
  // A profile id that differs from that of the post's author leaves the order uncounted.
  if (memberByUser(sandbox, post.authorId)?.profileId !== sourceProfileId) return;
  const { tails } = countsOf(sandbox, post.id);
  // Each filled order counts. Somebody who tails a post twice adds 2 to its tails, while
  // `viewerActionsOf` only asks whether they are in the map.
  tails.set(person.id, (tails.get(person.id) ?? 0) + 1);
}

/** Who looks, and where pictures are served. */
export interface Viewer {
  /**
   * Undefined when nobody is known to be looking. Such a viewer is never the author and follows no
   * one.
   */
  person: Person | undefined;
  origin: string;
}

/** What stands of a member on everything they publish. */
export const shownAuthor = (sandbox: Sandbox, member: Member, { person, origin }: Viewer) => ({
  id: member.profileId,
  displayName: member.displayName,
  username: member.username,
  walletAddress: member.walletAddress,
  avatarUrl: avatarAt(origin, member),
  viewerRelationship: {
    isSelf: member.userId === person?.id,
    isFollowing: person !== undefined && followedProfileIds(sandbox, person.id).has(member.profileId),
  },
  verifiedPolymarketAddresses: member.verifiedWallets,
  guild: clanBadgeOf(sandbox, member),
});

const iso = (at: number) => new Date(at).toISOString();

/** The market behind a post, as it stands now. */
function shownMarket(sandbox: Sandbox, market: WorldMarket, origin: string) {
  // The picture, platform, tags and end date belong to the event; the question and the outcomes
  // belong to the market itself.
  const { event } = market;
  const resolution = resolutionOf(sandbox, market);
  // A resolution outweighs this in `status` below: a resolved market is `resolved` whatever
  // trading says, and `closed` is left for one that neither trades nor has a result.
  const isTradable = isTrading(sandbox, market);
  const shown = {
    title: market.question,
    slug: event.slug,
    conditionId: market.conditionId,
    platform: event.platform,
    category: tagLabel(event.tags[0] ?? 'general'),
    imageUrl: `${origin}${eventImage(event)}`,
    gameId: event.odds.kind === 'game' ? event.odds.game.gameId : null,
    status: resolution ? 'resolved' : isTradable ? 'open' : 'closed',
    isResolved: resolution !== undefined,
    // Where everybody is paid half, nobody has won.
    winningOutcome: resolution && !resolution.isSplit ? market.outcomes[resolution.winner] : null,
    isTradable,
    endDate: iso(event.endsAt),
    resolvedAt: resolution ? iso(resolution.at) : null,
  };
  return withGaps(shown, market.conditionId, {
    slug: null,
    conditionId: null,
    category: null,
    imageUrl: null,
    gameId: null,
    endDate: null,
    resolvedAt: null,
    // What can be traded need not say so.
    ...(isTradable && { status: null, isResolved: undefined, isTradable: undefined }),
  });
}

/** A post as it is answered. Ask `canRead` first. */
export function shownPost(sandbox: Sandbox, post: Post, viewer: Viewer) {
  const author = memberByUser(sandbox, post.authorId);
  // Each post needs a member behind it, because the answer has no form without an author. A
  // missing one stops the whole answer instead of leaving a hole in it.
  if (!author) throw new Error(`Nobody wrote the post ${post.id}`);
  const { market, outcome, price, trade, thesisType, sizeVisibility, positionUsd } = post;
  const side = outcome === 0 ? 'YES' : 'NO';
  const metrics = metricsOf(sandbox, post);
  const { reactions, ...others } = metrics;
  // With no reaction of either kind, the answer leaves out `reactions` altogether instead of
  // showing two zeros. The other metrics stay even at zero.
  const hasReactions = reactions.helpful + reactions.challenge > 0;
  // Size is what the shares cost, payout is what they bring: a dollar each after a purchase, the
  // price after a sale. For 200 shares at 0.40 the size is $80; the payout is $200 for a BUY and
  // $80 for a SELL. Both go through the author's `sizeVisibility`, as does the attached position,
  // so no amount gets out by another field.
  const shown = {
    id: post.id,
    createdAt: iso(post.createdAt),
    executedAt: post.executedAt === null ? null : iso(post.executedAt),
    postType: trade ? 'trade' : 'market_thesis',
    ...(thesisType && { thesisType }),
    product: market.event.odds.kind === 'game' ? 'sports' : 'prediction',
    visibility: post.visibility,
    commentary: post.commentary,
    author: shownAuthor(sandbox, author, viewer),
    // Whoever only says what they think has traded nothing.
    tradeRef: trade
      ? withGaps(
          {
            action: trade.action,
            side,
            tokenId: market.tokenIds[0],
            noTokenId: market.tokenIds[1],
            conditionId: market.conditionId,
            marketId: market.id,
            negRisk: market.negRisk,
            platform: market.event.platform,
            transactionHash: trade.hash,
          },
          post.id,
          { noTokenId: null, marketId: null, transactionHash: null },
        )
      : null,
    tradeCard: trade
      ? {
          price,
          outcomeLabel: market.outcomes[outcome],
          outcomeImageUrl: null,
          side,
          ...shownSize(sizeVisibility, trade.shares * price),
          ...shownPayout(sizeVisibility, trade.shares * (trade.action === 'BUY' ? 1 : price)),
        }
      : null,
    marketRef: shownMarket(sandbox, market, viewer.origin),
    positionAttachment: positionUsd === undefined ? null : shownSize(sizeVisibility, positionUsd),
    metrics: hasReactions ? metrics : others,
    viewerActions: viewerActionsOf(sandbox, post, viewer.person),
  };
  return withGaps(shown, post.id, { executedAt: null });
}
