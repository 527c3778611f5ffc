import type { Translate } from '@/core/translate';
import { formatPeriod } from './gameTexts';
import { type HubGame, toHubGame } from './hubGame';

type SportsGameState = 'finished' | 'postponed' | 'cancelled' | 'live' | 'scheduled';

const STATES: readonly (readonly [text: RegExp, state: SportsGameState])[] = [
  [/^(final|ft|full time|finished|ended)\b/, 'finished'],
  [/^(postponed|ppd)\b/, 'postponed'],
  [/^(cancelled|canceled|abandoned)\b/, 'cancelled'],
];

/** The period's own words count for more than the live flag. */
export function getSportsGameState({
  period,
  live,
}: Partial<Pick<HubGame, 'period' | 'live'>>): SportsGameState {
  const text = (period ?? '').trim().toLowerCase();
  const told = STATES.find(([pattern]) => pattern.test(text));
  return told?.[1] ?? (live ? 'live' : 'scheduled');
}

export const isOver = (game: HubGame): boolean =>
  ['finished', 'cancelled'].includes(getSportsGameState(game));

/** What can be bet on in a game. Once it is over, no combo takes it, whatever its record still says. */
export function withCombosOfNow(game: HubGame): HubGame {
  if (!isOver(game) || !game.markets.some(({ comboEligibility }) => comboEligibility)) return game;
  return toHubGame({ ...game, markets: game.markets.map(({ comboEligibility, ...market }) => market) });
}

/** A saved copy does not know whether a game that had begun is still played, and its markets still trade. */
export const mayBeOver = ({ __sportsSavedAt, live, gameTime }: HubGame, now: number): boolean =>
  __sportsSavedAt !== undefined && (live || Date.parse(gameTime) <= now);

/** Where a live game stands: "3rd Quarter · 5:32". A live score puts the clock behind the period's code: "q3 - 5:32". */
export function formatGameClock(
  { period = '', league, timeRemaining, esports }: HubGame,
  t: Translate,
): string {
  const { bestOf, currentGame } = esports ?? {};
  if (currentGame && bestOf) {
    return t('sports.status.gameOfSeries', 'Game {{current}} of {{total}}', {
      current: currentGame,
      total: bestOf,
    });
  }
  const [code = '', clock = timeRemaining] = period.split(' - ');
  return [formatPeriod(code.trim(), league), clock?.trim()].filter(Boolean).join(' · ');
}

/** What a game's card says of it: the clock of a live one, the end of one that is over; empty before it starts. */
export function getGameStatusText(game: HubGame, t: Translate): string {
  switch (getSportsGameState(game)) {
    case 'live':
      return formatGameClock(game, t) || t('sports.common.live', 'Live');
    case 'finished':
      return t('sports.status.finished', 'Final');
    case 'postponed':
      return t('sports.status.postponed', 'Postponed');
    case 'cancelled':
      return t('sports.status.cancelled', 'Cancelled');
    case 'scheduled':
      return '';
  }
}
