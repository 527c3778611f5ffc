/*
 * Lets people read a post, react to it and share it, and lets its author change who sees it and
 * what its note says. Each route finds the viewer, then the post through needPost or needOwnPost,
 * changes the post or its counts in place, and answers with the post as that viewer now sees it.
 * The two readers of visibility and note are exported because publishing a thesis applies the same
 * rules. A lever for the sandbox changes visibility without a viewer.
 */
import type { Context } from 'hono';
import { socialPaths } from '../../../src/core/backendPaths.ts';
import { bodyOf, idOf, notFound, Refusal } from '../../api.ts';
import { addLever, field } from '../../levers.ts';
import type { Sandbox } from '../../sandbox.ts';
import type { Person } from '../../world/people/people.ts';
import { countsOf, REACTIONS } from '../../world/social/postCounts.ts';
import type { Post, Visibility } from '../../world/social/postModel.ts';
import { canRead, findPost, shownPost } from '../../world/social/posts.ts';
import { done, ownViewerOf, routeOf, socialRoutes, viewerOf } from './socialRoutes.ts';

const LONGEST_NOTE = 280;

export function readVisibility(value: unknown): Visibility {
  if (value === 'public' || value === 'private') return value;
  throw new Refusal(400, 'INVALID_REQUEST', 'visibility must be public or private.');
}

/** The note of a post; a blank one is none. */
export function readCommentary(value: unknown): string | null {
  // Trimming comes first, so blanks at the ends do not count towards the limit. Anything but text
  // or null is refused, even undefined; a caller for whom the note is optional has to pass null
  // instead.
  const note = typeof value === 'string' ? value.trim() : value;
  if (note === null || note === '') return null;
  if (typeof note === 'string' && note.length <= LONGEST_NOTE) return note;
  throw new Refusal(400, 'INVALID_REQUEST', `A note has at most ${LONGEST_NOTE} characters.`);
}

/** One post, and what people do with it. */
export function posts(sandbox: Sandbox): void {
  const needPost = (c: Context, person: Person | undefined): Post => {
    const post = findPost(sandbox, idOf(c));
    // Whoever may not read a post does not learn that there is one.
    if (!post || !canRead(post, person)) throw notFound('This post');
    return post;
  };
  const needOwnPost = (c: Context, person: Person): Post => {
    // The check for reading runs first: somebody else's private post ends in a 404, and only one
    // that the person may read gets as far as the 403.
    const post = needPost(c, person);
    if (post.authorId === person.id) return post;
    throw new Refusal(403, 'FORBIDDEN', 'Only its author can change a post.');
  };

  socialRoutes(sandbox, (routes) => {
    routes.get(routeOf(socialPaths.post(':id')), (c) => {
      const viewer = viewerOf(sandbox, c);
      return done(c, { post: shownPost(sandbox, needPost(c, viewer.person), viewer) });
    });
    routes.patch(routeOf(socialPaths.postVisibility(':id')), async (c) => {
      const viewer = ownViewerOf(sandbox, c);
      const post = needOwnPost(c, viewer.person);
      // readVisibility throws before the assignment, so a bad value leaves the post as it was.
      post.visibility = readVisibility((await bodyOf(c)).visibility);
      return done(c, { post: shownPost(sandbox, post, viewer) });
    });
    routes.patch(routeOf(socialPaths.postCommentary(':id')), async (c) => {
      const viewer = ownViewerOf(sandbox, c);
      const post = needOwnPost(c, viewer.person);
      post.commentary = readCommentary((await bodyOf(c)).commentary);
      return done(c, { post: shownPost(sandbox, post, viewer) });
    });
    routes.put(routeOf(socialPaths.postReaction(':id')), async (c) => {
      const viewer = ownViewerOf(sandbox, c);
      const post = needPost(c, viewer.person);
      const { reaction, op } = await bodyOf(c);
      // Looking the value up in the list turns unknown input into a known reaction, and anything
      // else into undefined.
      const named = REACTIONS.find((one) => one === reaction);
      if (!named || (op !== 'add' && op !== 'remove')) {
        throw new Refusal(400, 'INVALID_REQUEST', 'This is no reaction.');
      }
      const { reactions } = countsOf(sandbox, post.id);
      // The map is keyed by person, so each has at most one reaction and a new one replaces the
      // old. A removal must name the current one: after adding A and then B, a late removal of A
      // leaves B.
      if (op === 'add') reactions.set(viewer.person.id, named);
      else if (reactions.get(viewer.person.id) === named) reactions.delete(viewer.person.id);
      return done(c, { post: shownPost(sandbox, post, viewer) });
    });
    routes.post(routeOf(socialPaths.postShares(':id')), (c) => {
      const viewer = ownViewerOf(sandbox, c);
      const post = needPost(c, viewer.person);
      // A plain counter that does not note who shared, so the same person raises it with every
      // call.
      countsOf(sandbox, post.id).shares += 1;
      return done(c, { post: shownPost(sandbox, post, viewer) });
    });
  });

  addLever(sandbox, {
    path: '/posts/visibility',
    name: 'Turn a post private or public',
    about: 'As its author does: a private post is gone for everybody else.',
    fields: { post: field.text('Post id'), visibility: field.oneOf('Visibility', ['private', 'public']) },
    run({ post: id, visibility }) {
      // The post is looked up directly, without canRead, so a lever can also make a private post
      // public again.
      const post = findPost(sandbox, id);
      if (!post) throw notFound('This post');
      post.visibility = visibility;
      return { message: `The post is ${visibility}.` };
    },
  });
}
