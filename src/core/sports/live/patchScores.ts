import type { InfiniteData, QueryKey } from '@tanstack/react-query';
import type {
  ComboReadyAnswer,
  LeagueDetailPayload,
  SportsDiscoveryData,
  SportsGameList,
  SportsHomePayload,
  SportsPagePayload,
} from '../data/sportsViews';
import type { HubGame } from '../hubGame';
import { type FindScoreUpdate, isLiveStatus, patchGameScore } from './scoreUpdates';

/** How each list of sports data takes live scores. What no score is for stays the same object. */

type Games = readonly HubGame[];
type PatchGames = (games: Games, find: FindScoreUpdate) => Games;

const patchGames: PatchGames = (games, find) => {
  const patched = games.map((game) => patchGame(game, find));
  return patched.some((game, index) => game !== games[index]) ? patched : games;
};

function patchGame(game: HubGame, find: FindScoreUpdate): HubGame {
  const update = find(game);
  return update ? patchGameScore(game, update) : game;
}

function keep<Game>(games: readonly Game[], isKept: (game: Game) => boolean): readonly Game[] {
  const kept = games.filter(isKept);
  return kept.length < games.length ? kept : games;
}

const patchLive: PatchGames = (games, find) => keep(patchGames(games, find), ({ live }) => live);

/** A game that has begun no longer starts soon. */
const patchSoon: PatchGames = (games, find) =>
  keep(games, (game) => {
    const status = find(game)?.status;
    return !status || !(isLiveStatus(status) || status === 'final');
  });

const patchList =
  (patch: PatchGames) =>
  (list: SportsGameList, find: FindScoreUpdate): SportsGameList => {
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

function patchDiscovery(discovery: SportsDiscoveryData, find: FindScoreUpdate): SportsDiscoveryData {
  const over = keep(discovery.liveGames, (game) => find(game)?.status !== 'final');
  const liveGames = patchGames(over, find);
  return liveGames === discovery.liveGames ? discovery : { ...discovery, liveGames };
}

function patchLeague(league: LeagueDetailPayload, find: FindScoreUpdate): LeagueDetailPayload {
  const games = patchGames(league.games, find);
  return games === league.games ? league : { ...league, games };
}

/** Gives the same pages when `patch` changes none of them. */
const patchPages =
  <Page>(patch: (page: Page, find: FindScoreUpdate) => Page) =>
  (data: InfiniteData<Page>, find: FindScoreUpdate): InfiniteData<Page> => {
    const pages = data.pages.map((page) => patch(page, find));
    return pages.some((page, index) => page !== data.pages[index]) ? { ...data, pages } : data;
  };

function patchPage(page: SportsPagePayload, find: FindScoreUpdate): SportsPagePayload {
  const entries = Object.entries(page.gamesById);
  const games = entries.map(([, game]) => game);
  const patched = patchGames(games, find);
  if (patched === games) return page;
  const gamesById = Object.fromEntries(entries.map(([id, game], index) => [id, patched[index] ?? game]));
  return { ...page, gamesById };
}

function patchComboPage(page: ComboReadyAnswer, find: FindScoreUpdate): ComboReadyAnswer {
  const items = page.items.map((item) => {
    if (item.type !== 'game') return item;
    const game = patchGame(item.game, find);
    return game === item.game ? item : { ...item, game };
  });
  return items.some((item, index) => item !== page.items[index]) ? { ...page, items } : page;
}

type Patch = (data: unknown, find: FindScoreUpdate) => unknown;
const typed = <Data>(patch: (data: Data, find: FindScoreUpdate) => Data) => patch as Patch;

/** By the second element of their keys. */
const PATCHES = new Map<unknown, Patch>([
  ['live', typed(patchList(patchLive))],
  ['starting-soon', typed(patchList(patchSoon))],
  ['upcoming', typed(patchList(patchGames))],
  ['search', typed(patchList(patchGames))],
  ['home', typed(patchHome)],
  ['league', typed(patchLeague)],
  ['page', typed(patchPages(patchPage))],
  ['combo-ready', typed(patchPages(patchComboPage))],
  ['game', typed(patchGame)],
  ['discover', typed(patchDiscovery)],
]);

/** What the insights service thinks of a game lies under the same keys, and has no score. */
export const isIntelligence = ({ queryKey }: { queryKey: QueryKey }): boolean =>
  queryKey.includes('intelligence');

/** The data of any sports query with these scores in it. */
export function patchScores(data: unknown, query: { queryKey: QueryKey }, find: FindScoreUpdate): unknown {
  const patch = isIntelligence(query) ? undefined : PATCHES.get(query.queryKey[1]);
  return patch ? patch(data, find) : data;
}
