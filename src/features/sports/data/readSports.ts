import { isRecord, readList, readText, type UnknownRecord } from '@/core/records';
import { NuvraError } from '@/core/sdk/NuvraError';
import type { HubGame, SportsMarket } from '../hubGame';
import {
  type ComboReadyItem,
  type ComboReadyPage,
  type LeagueDetailPayload,
  type SportsDiscoveryData,
  type SportsGameList,
  type SportsHomePayload,
  type SportsHotEvent,
  type SportsPagePayload,
  toHubGame,
} from './sportsViews';

/**
 * Reads the backend's sports answers. A record that a card could not draw is left out, so that it takes no list with
 * it; whatever else an answer holds stays on it.
 */

const isList = (value: unknown): value is unknown[] => Array.isArray(value);
const isTeam = (value: unknown) => isRecord(value) && readText(value.name) !== undefined;

const isMarket = (value: unknown): value is SportsMarket =>
  isRecord(value) &&
  typeof value.id === 'string' &&
  typeof value.question === 'string' &&
  [value.outcomes, value.outcomePrices, value.clobTokenIds].every(isList);

const readMarkets = (value: unknown): SportsMarket[] => readList(value).filter(isMarket);

/** Of some tennis matches only the feed's own text is known. */
const isScore = ({ home, away, raw }: UnknownRecord) =>
  [home, away].every(Number.isFinite) || readText(raw) !== undefined;

function readGame(value: unknown): HubGame | undefined {
  if (!isRecord(value)) return undefined;
  const { gameId, league, gameTime, homeTeam, awayTeam, score } = value;
  const isComplete =
    readText(gameId) !== undefined &&
    typeof league === 'string' &&
    !Number.isNaN(Date.parse(String(gameTime))) &&
    isTeam(homeTeam) &&
    isTeam(awayTeam);
  if (!isComplete) return undefined;
  return toHubGame({
    ...(value as unknown as HubGame),
    live: value.live === true,
    score: isRecord(score) && isScore(score) ? (score as unknown as HubGame['score']) : null,
    markets: readMarkets(value.markets),
  });
}

const readGames = (value: unknown): HubGame[] => readList(value).flatMap((game) => readGame(game) ?? []);

/** An answer that is no object has nothing to show, and must not replace one that has. */
function needRecord(answer: unknown): UnknownRecord {
  if (isRecord(answer)) return answer;
  throw new NuvraError('The sports answer cannot be read', 'INVALID_RESPONSE', 502);
}

export function readSingleGame(answer: unknown): HubGame {
  const game = readGame(answer);
  if (!game) throw new NuvraError('This game cannot be read', 'INVALID_RESPONSE', 502);
  return game;
}

export function readGameList(answer: unknown): SportsGameList {
  const record = needRecord(answer);
  const games = readGames(record.games);
  return { ...record, games, count: games.length };
}

/** Sports and leagues, as far as they have an id. */
const readEntries = <Entry>(value: unknown): Entry[] =>
  readList(value).filter((entry) => isRecord(entry) && entry.id != null) as Entry[];

/** Events with markets in the form of a game's. */
const readMarketEvents = <Event extends Pick<SportsHotEvent, 'markets'>>(value: unknown): Event[] =>
  readList(value).flatMap((event) =>
    isRecord(event) && readText(event.id) && typeof event.title === 'string'
      ? [{ ...event, markets: readMarkets(event.markets) } as unknown as Event]
      : [],
  );

const readSportsEntries = (value: unknown) =>
  readEntries<SportsDiscoveryData['sports'][number]>(value).filter(({ leagues }) => isList(leagues));

export function readDiscovery(answer: unknown): SportsDiscoveryData {
  const record = needRecord(answer);
  return {
    ...record,
    sports: readSportsEntries(record.sports),
    leagues: readEntries(record.leagues),
    liveGames: readGames(record.liveGames),
    upcomingGames: readGames(record.upcomingGames),
    competitiveGames: [],
    trendingMarkets: readList(record.trendingMarkets),
    timestamp: typeof record.timestamp === 'number' ? record.timestamp : Date.now(),
  };
}

export function readHome(answer: unknown): SportsHomePayload {
  const record = needRecord(answer);
  return {
    ...record,
    sports: readSportsEntries(record.sports),
    leagues: readEntries(record.leagues),
    live: readGames(record.live),
    upcoming: readGames(record.upcoming),
    startingSoon: readGames(record.startingSoon),
    hotEvents: readMarketEvents(record.hotEvents),
  };
}

export function readPage(answer: unknown): SportsPagePayload {
  const record = needRecord(answer);
  const games = readGames(isRecord(record.gamesById) && Object.values(record.gamesById));
  const gamesById = Object.fromEntries(games.map((game) => [game.gameId, game]));
  const sections = isRecord(record.sections) ? record.sections : {};
  const idsOf = (value: unknown) =>
    readList(value)
      .map(String)
      .filter((id) => Object.hasOwn(gamesById, id));
  const dates = Object.entries(isRecord(sections.dates) ? sections.dates : {});
  return {
    ...record,
    gamesById,
    sections: {
      live: idsOf(sections.live),
      soon: idsOf(sections.soon),
      dates: Object.fromEntries(dates.map(([date, ids]) => [date, idsOf(ids)])),
    },
  };
}

export function readLeague(answer: unknown): LeagueDetailPayload {
  const record = needRecord(answer);
  return {
    ...record,
    league: needRecord(record.league) as unknown as LeagueDetailPayload['league'],
    games: readGames(record.games),
    ...('propsEvents' in record && {
      propsEvents: readMarketEvents(record.propsEvents),
      futuresMarkets: readMarkets(record.futuresMarkets),
    }),
  };
}

function readComboItem(value: unknown): ComboReadyItem[] {
  if (!isRecord(value) || value.id == null) return [];
  const id = String(value.id);
  if (value.type === 'game') {
    const game = readGame(value.game);
    return game ? [{ type: 'game', id, game }] : [];
  }
  const [event] = readMarketEvents<Extract<ComboReadyItem, { type: 'catalog-event' }>['event']>([
    value.event,
  ]);
  return event ? [{ type: 'catalog-event', id, event }] : [];
}

export function readComboPage(answer: unknown): ComboReadyPage {
  const record = needRecord(answer);
  return {
    ...record,
    status: String(record.status),
    items: readList(record.items).flatMap(readComboItem),
    hasMore: record.hasMore === true,
  };
}
