import { logit } from '../noise.ts';
import type { GameLine, GamePlan, PartUnit } from './catalogue/worldModel.ts';
import { partAt, scoreAt } from './games.ts';

/** How likely a game, or a part of it, ends with a score of which this is true. */
type Forecast = (isWon: GameLine['isWon']) => number;

/** What both sides together usually make of it in a set or a map. */
const USUAL: Record<PartUnit, number> = { games: 9.6, kills: 34, rounds: 20 };

interface Result {
  points: number;
  chance: number;
}

/** Where each of many equally likely results lies, in deviations from the usual one. */
const SPREAD_OUT = Array.from({ length: 32 }, (_, index) => logit((index + 0.5) / 32) / 1.702);

/** All that a side may end with, when it makes so many more points at random moments. */
function resultsOf(points: number, expected: number): Result[] {
  // Of many points nobody needs each whole number.
  if (expected > 14) {
    const chance = 1 / SPREAD_OUT.length;
    return SPREAD_OUT.map((away) => ({ points: points + expected + away * Math.sqrt(expected), chance }));
  }
  const results: Result[] = [];
  let chance = Math.exp(-expected);
  for (let more = 0; more <= expected || chance > 1e-4; more++) {
    results.push({ points: points + more, chance });
    chance *= expected / (more + 1);
  }
  return results;
}

interface Standing {
  home: number;
  away: number;
  /** How much is still to be played, from 1 to 0. */
  left: number;
}

/** From what stands now, the time left and the crowd's mood. */
function forecast(
  { home, away, left }: Standing,
  [homeRate, awayRate]: readonly [number, number],
  { canDraw, mood }: { canDraw: boolean; mood: number },
): Forecast {
  const lean = mood * 0.06 * Math.sqrt((homeRate + awayRate) * left);
  const homeResults = resultsOf(home, Math.max(homeRate * left + lean, 0));
  const awayResults = resultsOf(away, Math.max(awayRate * left - lean, 0));
  return (isWon) => {
    let [won, possible] = [0, 0];
    for (const own of homeResults) {
      for (const other of awayResults) {
        if (!canDraw && own.points === other.points) continue;
        const chance = own.chance * other.chance;
        possible += chance;
        if (isWon(own.points, other.points)) won += chance;
      }
    }
    return won / possible;
  };
}

/** One half, set or map. Only a half may end level. */
function forecastPart(game: GamePlan, part: number, played: number, mood: number): Forecast {
  const [home, away] = game.expected;
  const isHalf = game.scoring === 'points';
  const share = isHalf ? 0.5 : USUAL[game.unit ?? 'games'] / (home + away);
  return forecast(partAt(game, part, played), [home * share, away * share], { canDraw: isHalf, mood });
}

/** A match that ends when one side has won two sets (or maps). */
function forecastSeries(game: GamePlan, played: number, mood: number): Forecast {
  const { home, away } = scoreAt(game, played);
  const homeChances = [1, 2, 3].map((part) =>
    part > home + away ? forecastPart(game, part, played, mood)((own, other) => own > other) : 0,
  );
  return (isWon) => {
    const chanceFrom = (own: number, other: number): number => {
      if (own === 2 || other === 2) return Number(isWon(own, other));
      const homeWins = homeChances[own + other] ?? 0.5;
      return homeWins * chanceFrom(own + 1, other) + (1 - homeWins) * chanceFrom(own, other + 1);
    };
    return chanceFrom(home, away);
  };
}

/** The chance that each market's first outcome comes true. */
export function lineChances(game: GamePlan, played: number, mood = 0): number[] {
  const known = new Map<number | undefined, Forecast>();
  const forecastFor = (part: number | undefined) => {
    if (part !== undefined) return forecastPart(game, part, played, mood);
    if (game.scoring !== 'points') return forecastSeries(game, played, mood);
    const left = Math.min(Math.max(1 - played, 0), 1);
    return forecast({ ...scoreAt(game, played), left }, game.expected, { canDraw: game.canDraw, mood });
  };
  return game.lines.map(({ part, isWon }) => {
    const chanceThat = known.get(part) ?? forecastFor(part);
    known.set(part, chanceThat);
    return chanceThat(isWon);
  });
}
