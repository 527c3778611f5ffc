import * as v from 'valibot';
import { AnyText, IdText, maybe } from '@/core/schemas';
import { getSportsGameState } from '../gameState';
import { type EsportsSeries, type HubGame, SportsGameScore } from '../hubGame';

/** What the live feed says of a game, and how a game's record takes it over. */

const Id = maybe(IdText);

const Update = v.object({
  gameId: Id,
  slug: Id,
  /** "live", "halftime", "final" or another state. */
  status: AnyText,
  /** In the form of a game's own score; in esports the maps won. */
  score: maybe(v.nullable(SportsGameScore)),
  /** In esports "2/3": the second game of three. */
  period: maybe(v.string()),
  /** The clock within the period. */
  elapsed: maybe(v.string()),
  /** Whose turn it is. */
  turn: v.optional(v.unknown()),
});

export type SportsScoreUpdate = v.InferOutput<typeof Update>;

/** Undefined for a message of any other shape. */
export function readScoreUpdate(value: unknown): SportsScoreUpdate | undefined {
  const read = v.safeParse(Update, value);
  return read.success ? read.output : undefined;
}

/** A game's last word: what an update leaves out stays as it was. The clock belongs to its period. */
export function mergeScoreUpdates(before: SportsScoreUpdate, next: SportsScoreUpdate): SportsScoreUpdate {
  const { score = before.score, period } = next;
  const place = period === undefined ? before : next;
  return { ...next, score, period: place.period, elapsed: place.elapsed };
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
function isSeriesScore(score: SportsGameScore | null, bestOf: number): boolean {
  const { home = -1, away = -1 } = score ?? {};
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

/**
 * Where the game stands within its time. Some feeds end a game in the period that was played last. Over it stays, until
 * it is played again.
 */
function patchPeriod({ period: known, timeRemaining }: HubGame, update: SportsScoreUpdate) {
  const { status, period, elapsed } = update;
  const wasOver = getSportsGameState({ period: known }) === 'finished';
  const isOver = status === 'final' || (wasOver && !isLiveStatus(status));
  if (isOver && getSportsGameState({ period }) === 'scheduled') {
    return { period: 'Final', timeRemaining: undefined };
  }
  if (period === undefined) return { period: known, timeRemaining };
  return { period: elapsed ? `${period} - ${elapsed}` : period, timeRemaining: elapsed };
}

/** The game as the update says that it stands. What the update leaves out stays as it was. */
export function patchGameScore(game: HubGame, update: SportsScoreUpdate): HubGame {
  const { esports, live } = game;
  const { status, score = game.score, period } = update;
  const bestOf = esports?.bestOf ?? 0;
  return {
    ...game,
    score: bestOf > 0 && !isSeriesScore(score, bestOf) ? null : score,
    ...(esports && period !== undefined && { esports: patchSeries(esports, period) }),
    ...patchPeriod(game, update),
    live: status !== 'final' && (live || isLiveStatus(status)),
  };
}
