import { chanceAt, hashText } from '../noise.ts';
import type { GamePlan, PartUnit } from './catalogue/worldModel.ts';

/** Scores of a game as functions of how much of it is played (0 at the start, 1 at the end). */

export interface Score {
  home: number;
  away: number;
  /** Tennis: the games of each set so far. */
  sets?: SetScore[];
}

interface SetScore {
  home: number;
  away: number;
  homeTiebreak?: number;
  awayTiebreak?: number;
}

/** Moments of a game in which a side may score. */
const MOMENTS = 90;

const between0And1 = (value: number) => Math.min(Math.max(value, 0), 1);

function pointsAt(game: GamePlan, played: number): Score {
  const { endedAfter = 1, extraPoints = [] } = game;
  const after = between0And1(played) * endedAfter;
  const moments = Math.floor(after * MOMENTS);
  const points = (side: 0 | 1) => {
    const seed = hashText(`${game.gameId}/${side}`);
    const each = game.expected[side] / MOMENTS;
    let sum = 0;
    for (let moment = 0; moment < moments; moment++) {
      const luck = chanceAt(seed, moment);
      // Sports with many points score in nearly every moment, others hardly ever.
      sum += each < 0.5 ? Number(luck < each) : Math.round(each * 2 * luck);
    }
    return sum;
  };
  const score = { home: points(0), away: points(1) };
  for (const extra of extraPoints) if (extra.after <= after) score[extra.side] += extra.points;
  if (played >= 1 && !game.canDraw && score.home === score.away) {
    score[hashText(game.gameId) % 2 === 0 ? 'home' : 'away'] += 1;
  }
  return score;
}

/** How a set or map ends for its winner and its loser, by two rolls of the dice. */
const PART_ENDINGS: Record<PartUnit, (luck: number, other: number) => readonly [won: number, lost: number]> =
  {
    games: (luck) => [luck < 5 / 7 ? 6 : 7, Math.floor(luck * 7)],
    kills: (luck, other) => [17 + Math.floor(other * 14), 5 + Math.floor(luck * 12)],
    rounds: (luck) => [13, 3 + Math.floor(luck * 9)],
  };

/** The sets (or maps) of a match as they will end, until one side has won two. */
function finalSets(game: GamePlan): SetScore[] {
  const seed = hashText(`${game.gameId}/sets`);
  const homeChance = game.expected[0] / (game.expected[0] + game.expected[1]);
  const sets: SetScore[] = [];
  const won = { home: 0, away: 0 };
  while (won.home < 2 && won.away < 2) {
    const index = sets.length;
    const isHome = chanceAt(seed, index) < homeChance;
    won[isHome ? 'home' : 'away'] += 1;
    const asPair = ([winner, loser]: readonly [number, number]) =>
      isHome ? [winner, loser] : [loser, winner];
    const ending = PART_ENDINGS[game.unit ?? 'games'](chanceAt(seed + 1, index), chanceAt(seed + 2, index));
    const [home = 0, away = 0] = asPair(ending);
    sets.push({ home, away });
    if (game.unit !== 'games' || home + away < 13) continue;
    const [homeTiebreak, awayTiebreak] = asPair([7, Math.floor(chanceAt(seed + 3, index) * 6)]);
    sets[index] = { home, away, homeTiebreak, awayTiebreak };
  }
  return sets;
}

/** The score of one set (or map) when so much of it is played. */
const withinSet = (set: SetScore | undefined, part: number): SetScore => {
  if (!set || part >= 1) return set ?? { home: 0, away: 0 };
  return { home: Math.floor(set.home * part), away: Math.floor(set.away * part) };
};

function setsAt(game: GamePlan, played: number): Score {
  const sets = finalSets(game);
  const position = between0And1(played) * sets.length;
  const score: Score = { home: 0, away: 0, sets: [] };
  for (const [index, set] of sets.entries()) {
    if (index >= position) break;
    if (index + 1 <= position) score[set.home > set.away ? 'home' : 'away'] += 1;
    score.sets?.push(withinSet(set, position - index));
  }
  return score;
}

export function scoreAt(game: GamePlan, played: number): Score {
  if (game.scoring === 'points') return pointsAt(game, played);
  const score = setsAt(game, played);
  return game.scoring === 'sets' ? score : { home: score.home, away: score.away };
}

/** How one half, set or map stands, and how much of it is still to come (from 1 to 0). */
export function partAt(game: GamePlan, part: number, played: number) {
  if (game.scoring !== 'points') {
    const sets = finalSets(game);
    const done = between0And1(between0And1(played) * sets.length - (part - 1));
    return { ...withinSet(sets[part - 1], done), left: 1 - done };
  }
  // Of a game that was ended early, halftime stays where it was.
  const { endedAfter = 1 } = game;
  const [from, to] = [(part - 1) / 2 / endedAfter, part / 2 / endedAfter];
  const [before, now] = [pointsAt(game, Math.min(played, from)), pointsAt(game, Math.min(played, to))];
  const left = played >= 1 ? 0 : 1 - between0And1((played - from) / (to - from));
  return { home: now.home - before.home, away: now.away - before.away, left };
}
