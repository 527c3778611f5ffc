/*
 * Puts together what a post has gathered: tails, replies, shares and reactions. What people do in
 * the sandbox is stored per post id in a `Counts` entry that other code changes in place. On top
 * come made-up numbers for posts whose author id starts with `crowd-`, worked out from the post id
 * each time and stored nowhere. `metricsOf` adds both up, while `viewerActionsOf` looks at the
 * stored part alone.
 */
import { defineState, type Sandbox } from '../../sandbox.ts';
import { chanceAt, hashText } from '../noise.ts';
import type { Person } from '../people/people.ts';
import type { Post } from './postModel.ts';

export const REACTIONS = ['helpful', 'challenge'] as const;
export type Reaction = (typeof REACTIONS)[number];

interface Counts {
  /** How often, by the person who did it. */
  tails: Map<string, number>;
  /**
   * Keyed by person, so each has at most one reaction to a post.
   */
  reactions: Map<string, Reaction>;
  replies: number;
  shares: number;
}

const counts = defineState(() => new Map<string, Counts>());

/** What people of this sandbox did with a post. */
export function countsOf(sandbox: Sandbox, postId: string): Counts {
  const known = counts(sandbox).get(postId);
  if (known) return known;
  const fresh: Counts = { tails: new Map(), reactions: new Map(), replies: 0, shares: 0 };
  // Callers change the returned object directly, so it has to be in the map before they get it, or
  // their counts would be lost.
  counts(sandbox).set(postId, fresh);
  return fresh;
}

/** The crowd reacts to itself only. Nobody can tail a sale, or what is no call at all. */
function crowdCounts({ id, authorId, trade, thesisType }: Post) {
  if (!authorId.startsWith('crowd-')) return { tails: 0, shares: 0, helpful: 0, challenge: 0 };
  const seed = hashText(`counts/${id}`);
  // The fourth power keeps most numbers small: with a most of 30, a chance of 0.5 gives 1 and a
  // chance of 0.9 gives 19.
  const upTo = (most: number, place: number) => Math.floor(most * chanceAt(seed, place) ** 4);
  const canTail = trade?.action !== 'SELL' && thesisType !== 'context_only';
  return {
    tails: canTail ? upTo(30, 1) : 0,
    shares: upTo(8, 2),
    helpful: upTo(25, 3),
    challenge: upTo(7, 4),
  };
}

export function metricsOf(sandbox: Sandbox, post: Post) {
  const { tails, reactions, replies, shares } = countsOf(sandbox, post.id);
  const crowd = crowdCounts(post);
  const given = [...reactions.values()];
  const total = (reaction: Reaction) => crowd[reaction] + given.filter((one) => one === reaction).length;
  return {
    tails: crowd.tails + [...tails.values()].reduce((sum, count) => sum + count, 0),
    comments: replies,
    shares: crowd.shares + shares,
    reactions: { helpful: total('helpful'), challenge: total('challenge') },
  };
}

export function viewerActionsOf(sandbox: Sandbox, post: Post, person: Person | undefined) {
  const { tails, reactions } = countsOf(sandbox, post.id);
  return {
    hasTailed: person !== undefined && tails.has(person.id),
    reaction: (person && reactions.get(person.id)) ?? null,
    canEditVisibility: post.authorId === person?.id,
  };
}
