import * as v from 'valibot';
import { isRecord } from '@/core/records';
import type { EsportsSeries, HubGame, SportsGameScore } from '../hubGame';

/** What the live feed says of a game, and how a game's record takes it over. */

const Id = v.optional(v.nullable(v.union([v.string(), v.pipe(v.number(), v.transform(String))])));

const Update = v.looseObject({
  gameId: Id,
  slug: Id,
  /** "live", "halftime", "final" or another state. */
  status: v.string(),
  /** In the form of a game's own score; in esports the maps won. */
  score: v.custom<SportsGameScore | null>((value) => value === null || isRecord(value)),
  /** In esports "2/3": the second game of three. */
  period: v.string(),
  /** The clock within the period. */
  elapsed: v.nullish(v.string()),
  /** Whose turn it is. */
  turn: v.optional(v.unknown()),
});

export type SportsScoreUpdate = v.InferOutput<typeof Update>;

/** Undefined for a message of any other shape. */
export function readScoreUpdate(value: unknown): SportsScoreUpdate | undefined {
  const read = v.safeParse(Update, value);
  return read.success ? read.output : undefined;
}

/** The ids that are there, as texts, each once. */
export function collectSportsGameIdentifiers(
  ...values: readonly (string | number | null | undefined)[]
): string[] {
  return [...new Set(values.map((value) => String(value ?? '')))].filter(Boolean);
}

type GameIds = Pick<HubGame, 'gameId' | 'slug'>;

const idsOf = ({ gameId, slug }: Partial<GameIds> | SportsScoreUpdate) =>
  collectSportsGameIdentifiers(gameId, slug);

/** A game and an update belong together when they share an id or a slug. */
export function gameMatchesScoreUpdate(game: GameIds, update: SportsScoreUpdate): boolean {
  const ids = idsOf(game);
  return idsOf(update).some((id) => ids.includes(id));
}

export type FindScoreUpdate = (game: GameIds) => SportsScoreUpdate | undefined;

/** Finds a game's update, the first of several, without going through them all for every game of every list. */
export function indexScoreUpdates(updates: readonly SportsScoreUpdate[]): FindScoreUpdate {
  const places = new Map<string, number>();
  for (const [place, update] of updates.entries()) {
    for (const id of idsOf(update)) if (!places.has(id)) places.set(id, place);
  }
  return (game) => {
    const found = idsOf(game).flatMap((id) => places.get(id) ?? []);
    return found.length > 0 ? updates[Math.min(...found)] : undefined;
  };
}

export const isLiveStatus = (status: string): boolean => status === 'live' || status === 'halftime';

/** Nobody wins more games than a series needs, and no series has more than it was made for. Two games can end 2-0. */
function isSeriesScore(score: SportsGameScore | null, bestOf: number): score is SportsGameScore {
  if (!score) return false;
  const { home, away } = score;
  const needed = Math.floor(bestOf / 2) + 1;
  return (
    [home, away].every((won) => Number.isInteger(won) && won >= 0 && won <= needed) && home + away <= bestOf
  );
}

function getCurrentGame(period: string, bestOf: number | undefined): number | null {
  const [, current, games] = /^(\d+)\/(\d+)$/.exec(period) ?? [];
  const isOfSeries = bestOf !== undefined && Number(games) === bestOf;
  return isOfSeries && Number(current) >= 1 && Number(current) <= bestOf ? Number(current) : null;
}

const patchSeries = (esports: EsportsSeries, period: string): EsportsSeries => ({
  ...esports,
  currentGame: getCurrentGame(period, esports.bestOf),
});

/** The game as the update says that it stands. */
export function patchGameScore<Game extends Omit<HubGame, 'marketsByType'>>(
  game: Game,
  { status, score, period, elapsed }: SportsScoreUpdate,
): Game {
  const { esports, live } = game;
  const bestOf = esports?.bestOf ?? 0;
  return {
    ...game,
    score: bestOf > 0 && !isSeriesScore(score, bestOf) ? null : score,
    ...(esports && { esports: patchSeries(esports, period) }),
    period: elapsed ? `${period} - ${elapsed}` : period,
    timeRemaining: elapsed ?? undefined,
    live: status !== 'final' && (live || isLiveStatus(status)),
  };
}
