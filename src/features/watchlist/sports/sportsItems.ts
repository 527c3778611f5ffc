import type { BookmarkEntry } from '@/core/markets/bookmarks/bookmarksStore';
import { getGameStatusText, getSportsGameState } from '@/core/sports/gameState';
import { formatCompactGameScore, formatPeriod } from '@/core/sports/gameTexts';
import type { HubGame } from '@/core/sports/hubGame';
import { getLeagueDisplay } from '@/core/sports/leagues';
import { sportsSavedAt, sportsSavedLabel } from '@/core/sports/savedCopy';
import { getSportIcon } from '@/core/sports/sportIcons';
import { formatGameTime } from '@/features/sports/gameDates';
import {
  getSportsWatchlistGameId,
  getSportsWatchlistImage,
  getSportsWatchlistTitle,
} from '@/features/sports/watchedGames';
import { formatDateAs } from '@/platform/formats';
import type { Translate } from '@/ui/language';
import type { SportsLeague } from './watchedSports';

interface SportsItemFacts {
  title: string;
  subtitle: string;
  /** What is said where there is no score. */
  meta: string;
  imageUrl?: string;
  /** Stands in for the picture. */
  fallbackIcon: string;
  /** Tints the picture's ground. */
  color: string;
}

export interface SportsEventItem extends SportsItemFacts {
  kind: 'event';
  id: string;
  bookmark: BookmarkEntry;
  gameId: string;
  game?: HubGame;
  score?: string;
  statusLabel: string;
  statusTone: 'live' | 'upcoming' | 'saved';
}

interface SportsLeagueItem extends SportsItemFacts {
  kind: 'league';
  id: string;
  leagueId: string;
}

export type SportsWatchlistItem = SportsEventItem | SportsLeagueItem;

interface SportsLookup {
  games: ReadonlyMap<string, HubGame>;
  leagues: ReadonlyMap<string, SportsLeague>;
  t: Translate;
  now: number;
}

/** A saved game as it stands, or what was stored of it. */
export function toSportsWatchlistEventItem(
  bookmark: BookmarkEntry,
  { games, leagues, t, now }: SportsLookup,
): SportsEventItem {
  const gameId = getSportsWatchlistGameId(bookmark);
  const game = games.get(gameId);
  const leagueId = game?.league || String(bookmark.meta?.sportsLeagueId ?? '');
  const league = leagues.get(leagueId);
  const display = leagueId ? getLeagueDisplay(leagueId, league) : undefined;
  const saved = t('sports.watchlist.saved', 'Saved');
  const statusLabel = game ? describeGame(game, t, now) : saved;
  return {
    kind: 'event',
    id: bookmark.id,
    bookmark,
    gameId,
    game,
    title:
      game?.homeTeam && game.awayTeam
        ? `${game.homeTeam.name} vs ${game.awayTeam.name}`
        : getSportsWatchlistTitle(bookmark),
    subtitle: display?.name ?? (bookmark.subtitle || t('sports.watchlist.sportsEvent', 'Sports event')),
    meta: game ? statusLabel : describeSaving(bookmark.bookmarkedAt, saved, t),
    score: (game?.score && formatCompactGameScore(game)) || undefined,
    statusLabel,
    statusTone: toneOf(game),
    imageUrl: getSportsWatchlistImage(bookmark),
    fallbackIcon: getSportIcon(league?.sport || leagueId),
    color: display?.color ?? '#8B5CF6',
  };
}

/** A kept copy never counts as live: the game has gone on since. One that is over is not to come, either. */
function toneOf(game: HubGame | undefined): SportsEventItem['statusTone'] {
  const state = game && !sportsSavedAt(game) ? getSportsGameState(game) : 'finished';
  if (state === 'finished') return 'saved';
  return state === 'live' ? 'live' : 'upcoming';
}

function describeGame(game: HubGame, t: Translate, now: number): string {
  const savedAt = sportsSavedAt(game);
  if (savedAt) return sportsSavedLabel(savedAt);
  if (getSportsGameState(game) !== 'live')
    return getGameStatusText(game, t) || formatGameTime(game.gameTime, new Date(now));
  const period = game.period?.trim() ?? '';
  const [, code, clock] = /^(.*?)\s+-\s+(.*)$/.exec(period) ?? [];
  const label = [formatPeriod(code ?? period, game.league), clock].filter(Boolean).join(' ');
  return label || t('sports.watchlist.live', 'Live');
}

/** "Saved Mar 5" */
function describeSaving(time: number, undated: string, t: Translate): string {
  const day = formatDateAs(time, { month: 'short', day: 'numeric' });
  return day ? t('sports.savedAt', 'Saved {{time}}', { time: day }) : undated;
}

export function toSportsWatchlistLeagueItem(
  leagueId: string,
  { leagues, t }: Pick<SportsLookup, 'leagues' | 't'>,
): SportsLeagueItem {
  const league = leagues.get(leagueId);
  const { name, color, image } = getLeagueDisplay(leagueId, league);
  return {
    kind: 'league',
    id: `league:${leagueId}`,
    leagueId,
    title: name,
    subtitle: t('sports.watchlist.league', 'League'),
    meta: t('sports.watchlist.following', 'You follow it'),
    imageUrl: image,
    fallbackIcon: getSportIcon(league?.sport || leagueId),
    color,
  };
}
