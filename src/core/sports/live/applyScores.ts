import { type InfiniteData, notifyManager, type QueryKey } from '@tanstack/react-query';
import { queryClient } from '@/core/query';
import { SPORTS_QUERY_KEYS } from '../data/sportsQueryKeys';
import type {
  ComboReadyPage,
  LeagueDetailPayload,
  SportsDiscoveryData,
  SportsGameList,
  SportsHomePayload,
  SportsPagePayload,
} from '../data/sportsViews';
import type { HubGame } from '../hubGame';
import { useSportsGameTurnStore } from './gameTurns';
import {
  collectSportsGameIdentifiers,
  type FindScoreUpdate,
  indexScoreUpdates,
  isLiveStatus,
  patchGameScore,
  type SportsScoreUpdate,
} from './scoreUpdates';

/** Writes live scores into the sports data that screens already hold. What no score is for stays the same object. */

const UNKNOWN_GAME_PERIOD_MS = 30_000;
let lastUnknownGameAt = 0;

/** What the insights service thinks of a game lies under the same keys, and has no score. */
export const isIntelligence = ({ queryKey }: { queryKey: QueryKey }): boolean =>
  queryKey.includes('intelligence');

/**
 * Unlike `setQueryData`, this leaves it to the server's own answers to say how old the data is, and whether the last
 * request failed.
 */
function patchQueries<Data>(queryKey: QueryKey, patch: (data: Data) => Data): void {
  for (const query of queryClient.getQueryCache().findAll({ queryKey })) {
    const data = query.state.data as Data | undefined;
    if (!data || isIntelligence(query)) continue;
    const patched = patch(data);
    if (patched !== data) query.setState({ data: patched });
  }
}

function patchGames(games: readonly HubGame[], find: FindScoreUpdate): readonly HubGame[] {
  const patched = games.map((game) => {
    const update = find(game);
    return update ? patchGameScore(game, update) : game;
  });
  return patched.some((game, index) => game !== games[index]) ? patched : games;
}

function keep<Game>(games: readonly Game[], isKept: (game: Game) => boolean): readonly Game[] {
  const kept = games.filter(isKept);
  return kept.length < games.length ? kept : games;
}

const patchLive = (games: readonly HubGame[], find: FindScoreUpdate) =>
  keep(patchGames(games, find), ({ live }) => live);

/** A game that has begun no longer starts soon. */
const patchSoon = (games: readonly HubGame[], find: FindScoreUpdate) =>
  keep(games, (game) => {
    const status = find(game)?.status;
    return !status || !(isLiveStatus(status) || status === 'final');
  });

type Games = SportsGameList['games'];

const patchList =
  (find: FindScoreUpdate, patch: (games: Games, find: FindScoreUpdate) => Games) =>
  (list: SportsGameList): SportsGameList => {
    const games = patch(list.games, find);
    return games === list.games ? list : { ...list, games, count: games.length };
  };

function patchHome(home: SportsHomePayload, find: FindScoreUpdate): SportsHomePayload {
  const live = patchLive(home.live, find);
  const upcoming = patchGames(home.upcoming, find);
  // One that has begun stays: the hub shows it among the live ones, and it may stand in no other list.
  const startingSoon = patchGames(home.startingSoon, find);
  const isSame = live === home.live && upcoming === home.upcoming && startingSoon === home.startingSoon;
  return isSame ? home : { ...home, live, upcoming, startingSoon };
}

/** Gives the same pages when `patch` changes none of them. */
function patchPages<Page>(data: InfiniteData<Page>, patch: (page: Page) => Page): InfiniteData<Page> {
  const pages = data.pages.map(patch);
  return pages.some((page, index) => page !== data.pages[index]) ? { ...data, pages } : data;
}

function patchPage(page: SportsPagePayload, find: FindScoreUpdate): SportsPagePayload {
  const entries = Object.entries(page.gamesById);
  const games = entries.map(([, game]) => game);
  const patched = patchGames(games, find);
  if (patched === games) return page;
  const gamesById = Object.fromEntries(entries.map(([id, game], index) => [id, patched[index] ?? game]));
  return { ...page, gamesById };
}

function patchComboPage(page: ComboReadyPage, find: FindScoreUpdate): ComboReadyPage {
  const items = page.items.map((item) => {
    const update = item.type === 'game' ? find(item.game) : undefined;
    return update && item.type === 'game' ? { ...item, game: patchGameScore(item.game, update) } : item;
  });
  return items.some((item, index) => item !== page.items[index]) ? { ...page, items } : page;
}

const keyOf = ({ gameId, slug }: SportsScoreUpdate): string =>
  collectSportsGameIdentifiers(gameId, slug)[0] ?? '';

function rememberTurns(updates: ReadonlyMap<string, SportsScoreUpdate>): void {
  const turns = [...updates].filter(([key]) => key).map(([key, { turn }]) => [key, turn]);
  if (turns.length > 0) useSportsGameTurnStore.getState().batchSetTurns(Object.fromEntries(turns));
}

/** Takes the updates of one frame, of which the last for each game counts. */
export function applyScoreUpdates(received: readonly SportsScoreUpdate[]): void {
  const latest = new Map(received.map((update) => [keyOf(update), update]));
  const updates = [...latest.values()];
  const find = indexScoreUpdates(updates);
  const keys = SPORTS_QUERY_KEYS;
  let hasUnknownGame = false;

  rememberTurns(latest);
  notifyManager.batch(() => {
    patchQueries(keys.liveGames, patchList(find, patchLive));
    patchQueries(keys.startingSoonGames, patchList(find, patchSoon));
    patchQueries(keys.upcomingGames, patchList(find, patchGames));
    patchQueries<SportsHomePayload>(keys.home, (home) => patchHome(home, find));
    patchQueries<LeagueDetailPayload>(['sports', 'league'], (league) => {
      const games = patchGames(league.games, find);
      return games === league.games ? league : { ...league, games };
    });
    patchQueries<InfiniteData<SportsPagePayload>>(['sports', 'page'], (data) =>
      patchPages(data, (page) => patchPage(page, find)),
    );
    patchQueries<InfiniteData<ComboReadyPage>>(['sports', 'combo-ready'], (data) =>
      patchPages(data, (page) => patchComboPage(page, find)),
    );
    patchQueries<HubGame>(['sports', 'game'], (game) => {
      const update = find(game);
      return update ? patchGameScore(game, update) : game;
    });
    patchQueries<SportsDiscoveryData>(keys.discover, (discovery) => {
      const found = new Set(discovery.liveGames.map(find));
      hasUnknownGame ||= updates.some((update) => !found.has(update));
      const over = keep(discovery.liveGames, (game) => find(game)?.status !== 'final');
      const liveGames = patchGames(over, find);
      return liveGames === discovery.liveGames ? discovery : { ...discovery, liveGames };
    });
  });
  if (hasUnknownGame) askForUnknownGames();
}

/** A game has begun that no list has. Many begin at once: one request is enough for all. */
function askForUnknownGames(): void {
  const now = Date.now();
  if (now - lastUnknownGameAt <= UNKNOWN_GAME_PERIOD_MS) return;
  lastUnknownGameAt = now;
  const { discover, liveGames, startingSoonGames } = SPORTS_QUERY_KEYS;
  for (const queryKey of [discover, liveGames, startingSoonGames]) {
    void queryClient.invalidateQueries({ queryKey }, { cancelRefetch: false });
  }
}
