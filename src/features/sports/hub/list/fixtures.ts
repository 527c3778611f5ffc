import type { HubGame } from '@/core/sports/hubGame';

/** The backend may send a game twice under different ids. What counts is who plays whom, where and when. */

export const getGameVolume = ({ volume }: Pick<HubGame, 'volume'>): number =>
  typeof volume === 'number' && Number.isFinite(volume) ? volume : 0;

/** A start that cannot be read comes last. */
const startOf = ({ gameTime }: HubGame): number => {
  const start = Date.parse(gameTime);
  return Number.isNaN(start) ? Number.MAX_SAFE_INTEGER : start;
};

export const sortGamesByTime = (games: readonly HubGame[]): HubGame[] =>
  [...games].sort((one, other) => startOf(one) - startOf(other));

/** The most traded first; of equals the one that starts earlier. */
export const sortGamesByVolume = (games: readonly HubGame[]): HubGame[] =>
  [...games].sort((one, other) => getGameVolume(other) - getGameVolume(one) || startOf(one) - startOf(other));

const normalize = (value: unknown): string =>
  String(value ?? '')
    .trim()
    .toLowerCase();

/** "nba|lal|boston|2026-03-01t19:00:00z" */
export function getSportsFixtureKey({ league, homeTeam, awayTeam, gameTime }: HubGame): string {
  const [home, away] = [homeTeam, awayTeam].map(({ id, name }) => normalize(id) || normalize(name));
  return [normalize(league), home, away, normalize(gameTime)].join('|');
}

export function getPresentationMarketCount({ markets, marketsByType }: HubGame): number {
  const all = [markets, ...Object.values(marketsByType)].flatMap((list) => list ?? []);
  return new Set(all.map(({ id, conditionId, question }) => String(id || conditionId || question))).size;
}

/** Whether the later of two records says more about the game: by its markets, else its combos, else its volume. */
export function shouldPreferFixtureCandidate(kept: HubGame, later: HubGame): boolean {
  const lead =
    getPresentationMarketCount(later) - getPresentationMarketCount(kept) ||
    (later.comboPickCount ?? 0) - (kept.comboPickCount ?? 0) ||
    getGameVolume(later) - getGameVolume(kept);
  return lead > 0;
}

/** Each fixture once, where it first stood, by its best record. */
export function dedupeSportsFixtures(games: readonly HubGame[]): HubGame[] {
  const kept = new Map<string, HubGame>();
  for (const game of games) {
    const key = getSportsFixtureKey(game);
    const known = kept.get(key);
    if (!known || shouldPreferFixtureCandidate(known, game)) kept.set(key, game);
  }
  return [...kept.values()];
}
