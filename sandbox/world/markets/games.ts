import { chanceAt, hashText, logit, normalBelow, sigmoid } from '../noise.ts';
import type { GameLine, GamePlan } from './catalogue/worldModel.ts';

/** Scores and odds of a game as functions of how much of it is played (0 at the start, 1 at the end). */

export interface Score {
  home: number;
  away: number;
  /** Tennis: the games of each set so far. */
  sets?: { home: number; away: number }[];
}

/** Moments of a game in which a side may score. */
const MOMENTS = 90;

const between0And1 = (value: number) => Math.min(Math.max(value, 0), 1);

function pointsAt(game: GamePlan, played: number): Score {
  const moments = Math.floor(between0And1(played) * MOMENTS);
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
  const needsWinner = game.lines.some(({ type }) => type === 'winner');
  if (moments === MOMENTS && needsWinner && score.home === score.away) {
    score[hashText(game.gameId) % 2 === 0 ? 'home' : 'away'] += 1;
  }
  return score;
}

/** The sets of a match as they will end, until one side has won two. */
function finalSets(game: GamePlan): { home: number; away: number }[] {
  const seed = hashText(`${game.gameId}/sets`);
  const homeChance = game.expected[0] / (game.expected[0] + game.expected[1]);
  const sets: { home: number; away: number }[] = [];
  const won = { home: 0, away: 0 };
  while (won.home < 2 && won.away < 2) {
    const winner = chanceAt(seed, sets.length) < homeChance ? 'home' : 'away';
    const lost = Math.floor(chanceAt(seed + 1, sets.length) * 7);
    won[winner] += 1;
    const games = lost > 4 ? 7 : 6;
    sets.push(winner === 'home' ? { home: games, away: lost } : { home: lost, away: games });
  }
  return sets;
}

function setsAt(game: GamePlan, played: number): Score {
  const sets = finalSets(game);
  const position = between0And1(played) * sets.length;
  const over = Math.floor(position);
  const score: Score = { home: 0, away: 0, sets: [] };
  for (const [index, set] of sets.entries()) {
    if (index > over || position === 0) break;
    if (index < over) {
      score[set.home > set.away ? 'home' : 'away'] += 1;
      score.sets?.push(set);
    } else {
      const part = position - over;
      score.sets?.push({ home: Math.floor(set.home * part), away: Math.floor(set.away * part) });
    }
  }
  return score;
}

export function scoreAt(game: GamePlan, played: number): Score {
  if (game.scoring === 'points') return pointsAt(game, played);
  const score = setsAt(game, played);
  return game.scoring === 'sets' ? score : { home: score.home, away: score.away };
}

function setsChance(game: GamePlan, played: number, mood: number): number {
  const score = setsAt(game, played);
  const current = score.sets?.[score.home + score.away] ?? { home: 0, away: 0 };
  const lead = score.home - score.away + (current.home - current.away) * 0.14;
  if (played >= 1) return score.home > score.away ? 1 : 0;
  const strength = logit(game.expected[0] / (game.expected[0] + game.expected[1]));
  return sigmoid(lead * 1.7 + strength * 1.5 * (1 - between0And1(played) * 0.6) + mood * 0.25);
}

/** The chance that a line's first outcome comes true, from the score, the time left and the crowd's mood. */
export function lineChance(game: GamePlan, line: GameLine, played: number, mood = 0): number {
  if (game.scoring !== 'points') return setsChance(game, played, mood);
  const { home, away } = pointsAt(game, played);
  const left = Math.max(1 - Math.max(played, 0), 0);
  const [homeRate, awayRate] = game.expected;
  const spread = Math.sqrt((homeRate + awayRate) * (homeRate > 20 ? 1.3 : 1) * left) || 1e-9;
  const lead = home - away + (homeRate - awayRate) * left + mood * spread * 0.12;
  const total = home + away + (homeRate + awayRate) * left;
  const leadAbove = (value: number) => 1 - normalBelow((value - lead) / spread);
  switch (line.type) {
    case 'winner':
      return leadAbove(0);
    case 'home':
      return leadAbove(0.5);
    case 'away':
      return 1 - leadAbove(-0.5);
    case 'draw':
      return leadAbove(-0.5) - leadAbove(0.5);
    case 'spread':
      return leadAbove(-line.line);
    case 'total':
      return 1 - normalBelow((line.line - total) / spread);
  }
}
