import type { Json } from '../../api.ts';
import { textsOf } from '../../api.ts';
import {
  allGames,
  homeRevision,
  isLive,
  periodAt,
  scoreOf,
  type WorldGame,
} from '../../world/markets/scoreboard.ts';
import type { LiveFamily } from './liveFamily.ts';

function updateOf(game: WorldGame, now: number): Json {
  const { period, clock } = periodAt(game, now);
  const isOver = now >= game.endsAt;
  const score = scoreOf(game, now);
  const games = score?.sets?.reduce((sum, { home, away }) => sum + home + away, 0);
  return {
    gameId: game.plan.gameId,
    slug: game.slug,
    status: isOver ? 'final' : period === 'HT' ? 'halftime' : 'live',
    score,
    period,
    ...(clock && { elapsed: clock }),
    // In tennis the serve goes from one to the other with every game.
    ...(games !== undefined && { turn: games % 2 === 0 ? 'home' : 'away' }),
  };
}

/** Scores of running games: how they stand at once, then whatever changes, to the final whistle. */
export const scoreFeed: LiveFamily = (sandbox, { send, onTick }) => {
  /** Undefined while nobody asks; an empty list asks for every game. */
  let wanted: readonly string[] | undefined;
  /** What was last said of each game; an empty text is to be said again. */
  const told = new Map<string, string>();
  let toldRevision: string | undefined;

  onTick(() => {
    if (!wanted) return;
    const now = sandbox.now();
    const updates = allGames(sandbox).flatMap((game) => {
      const { gameId } = game.plan;
      const isWanted = wanted?.length === 0 || wanted?.some((name) => name === gameId || name === game.slug);
      const before = told.get(gameId);
      // Of the games that are over, only those that ended while somebody listened.
      if (!isWanted || !(isLive(game, now) || (before !== undefined && now >= game.endsAt))) return [];
      const update = updateOf(game, now);
      const text = JSON.stringify(update);
      told.set(gameId, text);
      return text === before ? [] : [update];
    });
    const [update] = updates;
    if (updates.length > 1) send({ type: 'SPORTS_SCORES_BATCH', updates });
    else if (update) send({ type: 'SPORTS_SCORE_UPDATE', ...update });

    const revision = homeRevision(sandbox);
    if (revision !== toldRevision) send({ type: 'SPORTS_HOME_REVISION', revision });
    toldRevision = revision;
  });

  return {
    /** Each subscription takes the place of the one before. */
    SUBSCRIBE_SPORTS_SCORES({ gameIds }) {
      wanted = textsOf(gameIds);
      for (const gameId of told.keys()) told.set(gameId, '');
      toldRevision = undefined;
    },
    UNSUBSCRIBE_SPORTS_SCORES() {
      wanted = undefined;
    },
  };
};
