/*
 * Ranks members by a weighted score worked out from their decided calls and from the reactions to
 * their public posts. A request computes the whole list anew, then filters it into ranked rows,
 * while the full list is kept to tell viewers their own standing even when they are not ranked.
 * Whether the board is ready is decided by the state of the trader board, and a lever fills the
 * set of flagged people that the bot filter consults.
 */
import { socialPaths } from '../../../../src/core/backendPaths.ts';
import { numberOf, Refusal } from '../../../api.ts';
import { addLever, field } from '../../../levers.ts';
import { defineState, type Sandbox } from '../../../sandbox.ts';
import { DAY } from '../../../world/markets/catalogue/worldModel.ts';
import { personByEmail } from '../../../world/people/people.ts';
import {
  CATEGORIES,
  calibrationOf,
  callsOver,
  PERIODS,
  recordOfMember,
} from '../../../world/social/callRecords.ts';
import { allMembers, type Member } from '../../../world/social/members.ts';
import { metricsOf } from '../../../world/social/postCounts.ts';
import { postsOf, shownAuthor } from '../../../world/social/posts.ts';
import { type Holding, profitOf } from '../../../world/traders/holdings.ts';
import { done, routeOf, socialRoutes, viewerOf } from '../socialRoutes.ts';
import { areBoardsReady } from './traderBoard.ts';

const TIMEFRAMES = { '7D': PERIODS.WEEK, '30D': PERIODS.MONTH, ALL: PERIODS.ALL } as const;
const REQUIRED_CALLS = 5;

/** People who are taken for bots. */
const flagged = defineState(() => new Set<string>());

/**
 * A call counts as right only with a profit above zero, so breaking even is not right.
 */
const rightOf = (calls: readonly Holding[]) => calls.filter((call) => profitOf(call) > 0).length;
/**
 * The divisor is at least 1, so no calls give a rate of 0 instead of NaN.
 */
const rateOf = (calls: readonly Holding[]) => rightOf(calls) / Math.max(calls.length, 1);
/**
 * The weights add up to 1, which keeps the score on the 0 to 100 scale of the factors. The keys
 * must match those returned by factorsOf, because the sum looks factors up by these names.
 */
const WEIGHTS = {
  calibration: 0.35,
  sample_confidence: 0.2,
  consistency: 0.2,
  usefulness: 0.15,
  recency: 0.1,
};

/** What an analyst's score is made of, each from 0 to 100. */
function factorsOf(
  calls: readonly Holding[],
  reactions: { helpful: number; challenge: number },
  now: number,
) {
  // Compares the earlier half with the later one, so the calls have to come oldest first. Five
  // calls split into two and three: with one of two and three of three right, the rates are 0.5
  // and 1, the drift is 0.5 and consistency is 50.
  const middle = Math.floor(calls.length / 2);
  const drift = Math.abs(rateOf(calls.slice(0, middle)) - rateOf(calls.slice(middle)));
  const { helpful, challenge } = reactions;
  // Without calls the last close is taken as time zero, so the days are many and recency ends at
  // 0.
  const days = (now - (calls.at(-1)?.closedAt ?? 0)) / DAY;
  // Sample confidence grows up to 30 calls, so 15 give 50. Usefulness starts at 50 without
  // reactions, and three helpful ones with no challenge give 4/5, that is 80. Recency falls to 0
  // over 30 days, so a last call 15 days ago gives 50.
  return {
    calibration: calibrationOf(calls),
    sample_confidence: Math.min(calls.length / 30, 1) * 100,
    consistency: (1 - drift) * 100,
    // Without any reaction nobody knows.
    usefulness: ((helpful + 1) / (helpful + challenge + 2)) * 100,
    recency: Math.max(1 - days / 30, 0) * 100,
  };
}

/** The ranking of those who are right for good reasons, by their calls that were decided. */
export function analystBoard(sandbox: Sandbox): void {
  // Adds reactions up per author in one walk over the posts, so that scoring many members does not
  // go through the posts again for each. Posts that are not public do not count.
  function reactionsByAuthor() {
    const totals = new Map<string, { helpful: number; challenge: number }>();
    for (const post of postsOf(sandbox)) {
      if (post.visibility !== 'public') continue;
      const { helpful, challenge } = metricsOf(sandbox, post).reactions;
      const before = totals.get(post.authorId) ?? { helpful: 0, challenge: 0 };
      totals.set(post.authorId, {
        helpful: before.helpful + helpful,
        challenge: before.challenge + challenge,
      });
    }
    return totals;
  }

  // Returns everybody, also those with too few calls, since the route needs the viewer's own entry
  // before the filter.
  function analysts(span: number, tag: string | undefined) {
    const reactions = reactionsByAuthor();
    return allMembers(sandbox)
      .map((member) => {
        const record = recordOfMember(sandbox, member);
        const calls = callsOver(record, span, tag);
        const factors = factorsOf(
          calls,
          reactions.get(member.userId) ?? { helpful: 0, challenge: 0 },
          record.at,
        );
        const score = Object.entries(WEIGHTS).reduce(
          (sum, [name, weight]) => sum + weight * factors[name as keyof typeof WEIGHTS],
          0,
        );
        const isBot = record.isBot || flagged(sandbox).has(member.userId);
        // Rounded before sorting, so the order follows the scores as they are shown, and equal
        // ones stay in member order.
        return { member, calls, factors, score: Number(score.toFixed(2)), isBot };
      })
      .sort((one, other) => other.score - one.score);
  }

  // A rank of 0 means that the entry is not among the rows. Exclusion as a bot goes before the
  // other states. Rank and score stay null until ranked, while progress is always told: three of
  // five calls make 60, and more than five stay at 100.
  const standingOf = (own: ReturnType<typeof analysts>[number], rank: number, isExcluded: boolean) => {
    const isRanked = rank > 0;
    return {
      state: isExcluded ? 'excluded' : isRanked ? 'ranked' : 'qualifying',
      rank: isRanked ? rank : null,
      score: isRanked ? own.score : null,
      resolvedCalls: own.calls.length,
      requiredResolvedCalls: REQUIRED_CALLS,
      progressPercentage: Math.min(Math.round((own.calls.length / REQUIRED_CALLS) * 100), 100),
    };
  };

  const explain = ({ username, displayName }: Member, calls: readonly Holding[]) =>
    `${displayName || username} was right in ${rightOf(calls)} of ${calls.length} calls.`;

  socialRoutes(sandbox, (routes) => {
    routes.get(routeOf(socialPaths.analystLeaderboard), (c) => {
      const viewer = viewerOf(sandbox, c);
      const { timeframe = 'ALL', category = 'OVERALL', excludeBots } = c.req.query();
      // Own keys only, so that a name inherited from Object, such as toString, is refused too.
      if (!Object.hasOwn(TIMEFRAMES, timeframe) || !Object.hasOwn(CATEGORIES, category)) {
        throw new Refusal(400, 'INVALID_REQUEST', 'This board is not offered.');
      }
      if (!areBoardsReady(sandbox)) {
        return done(c, { state: 'warming', entries: [], nextOffset: null, viewer: null });
      }
      const withoutBots = excludeBots === 'true';
      const all = analysts(
        TIMEFRAMES[timeframe as keyof typeof TIMEFRAMES],
        CATEGORIES[category as keyof typeof CATEGORIES],
      );
      // The filter keeps the very objects of the full list, which is what lets indexOf find the
      // viewer's entry below.
      const rows = all.filter(
        ({ calls, isBot }) => calls.length >= REQUIRED_CALLS && !(withoutBots && isBot),
      );
      const own = all.find(({ member }) => member.userId === viewer.person?.id);
      const offset = numberOf(c, 'offset', 0, 10_000);
      // A limit of 0 becomes 1, because otherwise nextOffset would equal offset and a reader would
      // never get further.
      const next = offset + (numberOf(c, 'limit', 25, 100) || 1);
      return done(c, {
        state: 'ready',
        entries: rows.slice(offset, next).map(({ member, calls, factors, score }, index) => ({
          rank: offset + index + 1,
          profile: shownAuthor(sandbox, member, viewer),
          score,
          resolvedCalls: calls.length,
          correctCalls: rightOf(calls),
          factors,
          explanation: explain(member, calls),
        })),
        nextOffset: next < rows.length ? next : null,
        viewer: own ? standingOf(own, rows.indexOf(own) + 1, withoutBots && own.isBot) : null,
      });
    });
  });

  addLever(sandbox, {
    path: '/flagged-bots',
    name: 'Take somebody for a bot',
    about: 'The board of analysts leaves them out when it is asked to leave out bots.',
    fields: { email: field.email('Person') },
    run({ email }) {
      // Stored by person id, the same id that analysts compares with the member's userId.
      flagged(sandbox).add(personByEmail(sandbox, email).person.id);
      return { message: `${email} is taken for a bot.` };
    },
  });
}
