import type { Json } from '../../api.ts';
import { textsOf } from '../../api.ts';
import {
  allGames,
  homeRevision,
  isBreak,
  isLive,
  namesLastPeriod,
  periodAt,
  playedPeriodAt,
  scoreOf,
  type WorldGame,
} from '../../world/markets/scoreboard.ts';
import type { LiveFamily } from './liveFamily.ts';

function updateOf(game: WorldGame, now: number): Json {
  const isOver = now >= game.endsAt;
  const { period, clock } = isOver && namesLastPeriod(game) ? playedPeriodAt(game, now) : periodAt(game, now);
  const score = scoreOf(game, now);
  const games = score?.sets?.reduce((sum, { home, away }) => sum + home + away, 0);
  return {
    gameId: game.plan.gameId,
    slug: game.slug,
    status: isOver ? 'final' : isBreak(period) ? 'halftime' : 'live',
    score,
    period,
    ...(clock && { elapsed: clock }),
    // In tennis the serve goes from one to the other with every game.
    ...(games !== undefined && { turn: games % 2 === 0 ? 'home' : 'away' }),
  };
}

/** Scores of running games. Only what changes is told, from the subscription on to the final whistle. */
export const scoreFeed: LiveFamily = (sandbox, { send, onTick }) => {
  /** Undefined while nobody asks; an empty list asks for every game. */
  let wanted: readonly string[] | undefined;
  /** How every game that has begun was last seen, asked for or not. */
  let seen = new Map<string, string>();
  let seenRevision = '';

  /** Looks at the games anew, and gives those that have changed since the last look. */
  function look(): { game: WorldGame; update: Json }[] {
    const now = sandbox.now();
    const before = seen;
    seen = new Map();
    return allGames(sandbox).flatMap((game) => {
      const { gameId } = game.plan;
      // Nothing happens any more in a game that was over before.
      if (!isLive(game, now) && !(before.has(gameId) && now >= game.endsAt)) return [];
      const update = updateOf(game, now);
      const text = JSON.stringify(update);
      seen.set(gameId, text);
      return text === before.get(gameId) ? [] : [{ game, update }];
    });
  }

  onTick(() => {
    if (!wanted) return;
    const updates = look().flatMap(({ game, update }) => {
      const isWanted =
        wanted?.length === 0 || wanted?.some((name) => name === game.plan.gameId || name === game.slug);
      return isWanted ? [update] : [];
    });
    const [update] = updates;
    if (updates.length > 1) send({ type: 'SPORTS_SCORES_BATCH', updates });
    else if (update) send({ type: 'SPORTS_SCORE_UPDATE', ...update });

    const revision = homeRevision(sandbox);
    if (revision !== seenRevision) send({ type: 'SPORTS_HOME_REVISION', revision });
    seenRevision = revision;
  });

  return {
    /** Each subscription takes the place of the one before. */
    SUBSCRIBE_SPORTS_SCORES({ gameIds }) {
      if (!wanted) {
        look();
        seenRevision = homeRevision(sandbox);
      }
      wanted = textsOf(gameIds);
    },
    UNSUBSCRIBE_SPORTS_SCORES() {
      wanted = undefined;
    },
  };
};
