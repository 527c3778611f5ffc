/*
 * Serves the feed in pages. A request is narrowed step by step: posts that the viewer may read,
 * then the scope or profile, then the size band, then what lies after the cursor. Only then is the
 * page cut off, and its last post becomes the next cursor. Cursor and list must agree on one
 * order, newest moment first and then by id, or pages would skip or repeat posts.
 */
import { socialPaths } from '../../../src/core/backendPaths.ts';
import { numberOf, Refusal } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { followedProfileIds } from '../../world/social/follows.ts';
import { memberByProfile, memberByUser } from '../../world/social/members.ts';
import { isInBand, momentOf, type Post, SIZE_BANDS } from '../../world/social/postModel.ts';
import { canRead, postsOf, shownPost, type Viewer } from '../../world/social/posts.ts';
import { shownProfile, suggestedMembers } from '../../world/social/profiles.ts';
import { done, routeOf, socialRoutes, viewerOf } from './socialRoutes.ts';

const SUGGESTIONS = 6;
const invalid = (message: string) => new Refusal(400, 'INVALID_REQUEST', message);

/** Names the last post of a page by its place in the order, which stays when new posts arrive. */
const cursorOf = (post: Post) => Buffer.from(`${momentOf(post)}/${post.id}`).toString('base64url');

function isAfter(post: Post, cursor: string): boolean {
  // Text that does not decode to a moment and an id leaves moment undefined and is refused with a
  // 400.
  const [, moment, id = ''] = /^(\d+)\/(\w+)$/.exec(Buffer.from(cursor, 'base64url').toString()) ?? [];
  if (moment === undefined) throw invalid('This cursor is not from this feed.');
  // Positive when the post is older than the cursor. For a cursor of moment 1000 and id b, a post
  // at 900 comes after it, and so does c at 1000, but b itself does not.
  const difference = Number(moment) - momentOf(post);
  return difference > 0 || (difference === 0 && post.id.localeCompare(id) > 0);
}

/** The posts of a scope that the viewer may read, newest first. */
function scopeOf(sandbox: Sandbox, { person }: Viewer, scope: string, profileId: string | undefined) {
  const readable = postsOf(sandbox).filter((post) => canRead(post, person));
  // A profile id takes precedence, and scope is then not looked at. An unknown profile gives an
  // empty list rather than an error.
  if (profileId !== undefined) {
    const member = memberByProfile(sandbox, profileId);
    return readable.filter(({ authorId }) => authorId === member?.userId);
  }
  // Narrower than what the viewer may read: posts that are not public stay out of trending even
  // for those who can see them.
  if (scope === 'trending') return readable.filter(({ visibility }) => visibility === 'public');
  if (scope !== 'following') throw invalid('scope must be trending, following or profile.');
  if (!person) throw new Refusal(401, 'UNAUTHORIZED', 'Sign in to see whom you follow.');
  const followed = followedProfileIds(sandbox, person.id);
  // Remembers the answer per author, so that several posts by one person need a single member
  // lookup.
  const authors = new Map<string, boolean>();
  return readable.filter(({ authorId }) => {
    if (!authors.has(authorId)) {
      authors.set(authorId, followed.has(memberByUser(sandbox, authorId)?.profileId ?? ''));
    }
    return authors.get(authorId);
  });
}

export function feed(sandbox: Sandbox): void {
  socialRoutes(sandbox, (routes) => {
    routes.get(routeOf(socialPaths.feed), (c) => {
      const viewer = viewerOf(sandbox, c);
      const { scope = '', profileId, cursor, size = 'all' } = c.req.query();
      const band = SIZE_BANDS.find((one) => one === size);
      if (!band && size !== 'all') throw invalid('This size is not offered.');
      // A limit of 0 becomes 1, since an empty page would have no last post to continue from.
      const limit = numberOf(c, 'limit', 20, 50) || 1;
      const rest = scopeOf(sandbox, viewer, scope, profileId).filter(
        (post) => (!band || isInBand(post, band)) && (!cursor || isAfter(post, cursor)),
      );
      const posts = rest.slice(0, limit);
      const last = posts.at(-1);
      // There is a next page only if more than limit posts remain: 21 with a limit of 20 give a
      // cursor, exactly 20 give null. Suggestions come with the first page alone.
      return done(c, {
        posts: posts.map((post) => shownPost(sandbox, post, viewer)),
        nextCursor: last && rest.length > limit ? cursorOf(last) : null,
        ...(!cursor && {
          suggestedProfiles: suggestedMembers(sandbox, viewer.person, SUGGESTIONS).map((member) =>
            shownProfile(sandbox, member, viewer),
          ),
        }),
      });
    });
  });
}
