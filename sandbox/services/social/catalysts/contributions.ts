/*
 * Works out a person's progress towards a fixed set of milestones and the points they bring. One
 * GET route identifies the caller, milestonesOf gathers profile, public posts, reactions and
 * counter-signals, and the route adds up the points of whatever is complete. Verdicts feed the
 * streak: verdictsOf turns posts into right or wrong in order of decision, and longestStreak
 * counts over that order. Nothing is stored here, so each request computes the numbers afresh from
 * the current records.
 */
import { socialPaths } from '../../../../src/core/backendPaths.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { payoutOf } from '../../../world/markets/quotes.ts';
import { resolutionOf } from '../../../world/markets/world.ts';
import { type Person, requireCaller } from '../../../world/people/people.ts';
import { memberOf } from '../../../world/social/members.ts';
import { countsOf } from '../../../world/social/postCounts.ts';
import type { Post } from '../../../world/social/postModel.ts';
import { postsOf } from '../../../world/social/posts.ts';
import { done, routeOf, socialRoutes } from '../socialRoutes.ts';
import { counterSignalsBy } from './counterSignals.ts';

/** Whether each of somebody's calls was right, in the order in which they were decided. */
function verdictsOf(sandbox: Sandbox, posts: readonly Post[]): boolean[] {
  return posts
    .flatMap(({ market, outcome, trade, thesisType }) => {
      // Undecided markets, split resolutions and context_only posts give no verdict, so they
      // neither lengthen nor break a streak.
      const resolution = resolutionOf(sandbox, market);
      if (!resolution || resolution.isSplit || thesisType === 'context_only') return [];
      // A SELL is right when its outcome does not pay 1: payout 0 gives false === false, hence
      // true. A post without a trade counts as backing its outcome, just as a BUY does.
      const isRight = (payoutOf(resolution, outcome) === 1) === (trade?.action !== 'SELL');
      return [{ at: resolution.at, isRight }];
    })
    .sort((one, other) => one.at - other.at)
    .map(({ isRight }) => isRight);
}

/**
 * Expects verdicts in order of decision, since one wrong call resets the run: right, right, wrong,
 * right gives 2. An empty list gives 0.
 */
function longestStreak(verdicts: readonly boolean[]): number {
  let [longest, current] = [0, 0];
  for (const isRight of verdicts) {
    current = isRight ? current + 1 : 0;
    longest = Math.max(longest, current);
  }
  return longest;
}

function milestonesOf(sandbox: Sandbox, person: Person) {
  const { username, avatarUrl, linkedAccounts } = memberOf(sandbox, person);
  const posts = postsOf(sandbox).filter(
    ({ authorId, visibility }) => authorId === person.id && visibility === 'public',
  );
  // Reactions come as pairs of reactor and reaction; the author's own are dropped, so nobody
  // advances by praising themselves.
  const helpful = posts.flatMap(({ id }) =>
    [...countsOf(sandbox, id).reactions].filter(
      ([by, reaction]) => by !== person.id && reaction === 'helpful',
    ),
  );
  const verdicts = verdictsOf(sandbox, posts);
  const streak = longestStreak(verdicts);
  const hasAccount = Object.values(linkedAccounts).some(Boolean);
  const approved = counterSignalsBy(sandbox, person.id).filter(({ status }) => status === 'approved');

  const milestone = (
    key: string,
    title: string,
    description: string,
    progress: readonly [reached: number, target: number],
    xp: number,
  ) => {
    // Capping at the target lets complete be a plain equality. A streak of 7 reads 5 of 5
    // (complete), 7 of 10 and 7 of 20.
    const [reached, target] = progress;
    const current = Math.min(reached, target);
    return { key, title, description, current, target, xp, complete: current === target };
  };
  // Counts the filled parts among three; several linked accounts still count as one part.
  const parts = [username, avatarUrl, hasAccount].filter(Boolean).length;
  return [
    milestone(
      'profile_complete',
      'Complete your profile',
      'A name, a picture and a linked account.',
      [parts, 3],
      50,
    ),
    milestone(
      'first_consented_thesis',
      'Publish a thesis',
      'On a trade of yours or on a market.',
      [posts.length, 1],
      50,
    ),
    milestone(
      'helpful_milestone',
      'Be helpful',
      'Five people found your posts helpful.',
      [helpful.length, 5],
      100,
    ),
    milestone(
      'resolved_call',
      'See a call through',
      'A market that you wrote about is decided.',
      [verdicts.length, 1],
      50,
    ),
    ...([5, 10, 20] as const).map((target) =>
      milestone(
        `calibrated_streak_${target}`,
        `${target} calls in a row`,
        'Published before the market was decided, and right.',
        [streak, target],
        target * 20,
      ),
    ),
    milestone(
      'approved_counter_signal',
      'Add a source',
      'A reviewer approved a source of yours that speaks against a catalyst.',
      [approved.length, 1],
      75,
    ),
  ];
}

/** What people earn for contributions that others can use. */
export function contributions(sandbox: Sandbox): void {
  socialRoutes(sandbox, (routes) => {
    routes.get(routeOf(socialPaths.xpProgress), (c) => {
      const person = requireCaller(sandbox, c);
      const milestones = milestonesOf(sandbox, person);
      // Streak milestones add up rather than replace each other: a best streak of 10 earns 5 * 20
      // + 10 * 20 = 300.
      return done(c, {
        socialXp: milestones.reduce((sum, { complete, xp }) => sum + (complete ? xp : 0), 0),
        milestones,
        pendingCounterSignals: counterSignalsBy(sandbox, person.id).filter(
          ({ status }) => status === 'pending',
        ).length,
      });
    });
  });
}
