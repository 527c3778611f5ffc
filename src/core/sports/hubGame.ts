import * as v from 'valibot';
import { withTokenIds } from '@/core/markets/tokenIds';
import { ComboEligibility } from '@/core/predictions/unifiedRecords';
import {
  anyItems,
  DateText,
  Figure,
  FilledText,
  Flag,
  IdText,
  KnownFigure,
  maybe,
  orNull,
} from '@/core/schemas';
import { withEnd } from './playedOut';

/**
 * A game as the sports backend sends it. Only what names the game, its sides and its markets costs the record when it
 * can't be read; all else is missing then.
 */

const MaybeText = maybe(v.string());
/** The feed's own answer, where null says more than a missing field. */
const FigureOrNone = maybe(v.nullable(KnownFigure));

/** "unknown" is the feed's own word. */
const Unnamed = v.fallback(v.string(), 'unknown');

/** The items belong to those of another list by their places: with one of them missing, none can be told. */
const aligned = <Item>(item: v.GenericSchema<unknown, Item>) =>
  v.fallback(v.pipe(v.array(item), v.readonly()), []);

/** A side of a game; in tennis a player. */
const SportsTeam = v.pipe(
  v.object({
    id: maybe(v.union([FilledText, v.number()])),
    name: FilledText,
    abbreviation: MaybeText,
    logo: MaybeText,
    color: MaybeText,
    /** The season's wins and losses. */
    record: MaybeText,
  }),
  // Teams are followed by their ids: two without one must not be the same.
  v.transform((team) => ({ ...team, id: team.id ?? team.name })),
);

const SetScore = v.object({
  home: KnownFigure,
  away: KnownFigure,
  homeTiebreak: Figure,
  awayTiebreak: Figure,
});

/** Points, goals, or sets won. Of some tennis matches only the feed's own text is known. */
export const SportsGameScore = v.pipe(
  v.object({
    home: Figure,
    away: Figure,
    kind: MaybeText,
    sets: maybe(v.pipe(v.array(SetScore), v.readonly())),
    raw: MaybeText,
  }),
  v.transform((score) => (isCounted(score) ? score : { ...score, kind: 'tennis' })),
  v.check((score) => isCounted(score) || Boolean(score.raw)),
);

const isCounted = ({ home, away }: { home?: number; away?: number }) =>
  home !== undefined && away !== undefined;

const SportsMarketFields = v.object({
  id: IdText,
  conditionId: FilledText,
  question: v.string(),
  outcomes: v.pipe(v.array(v.string()), v.readonly()),
  /** 0 to 1, in the order of `outcomes`. */
  outcomePrices: aligned(KnownFigure),
  /** Yes, then no. With fewer than two the market cannot be traded. */
  clobTokenIds: aligned(v.string()),
  negRisk: Flag,
  /** The top of the book of yes. Where either is present, prices come from the book. */
  bestBid: FigureOrNone,
  bestAsk: FigureOrNone,
  lastTradePrice: Figure,
  /** "moneyline", "spreads", "totals" and so on. */
  sportsMarketType: MaybeText,
  line: Figure,
  groupItemTitle: MaybeText,
  oneDayPriceChange: Figure,
  slug: MaybeText,
  gameId: maybe(IdText),
  active: Flag,
  closed: maybe(v.boolean()),
  archived: maybe(v.boolean()),
  acceptingOrders: maybe(v.boolean()),
  image: MaybeText,
  icon: MaybeText,
  volume: Figure,
  esports: maybe(
    v.object({
      scope: v.fallback(v.object({ kind: Unnamed, number: FigureOrNone }), { kind: 'unknown' }),
      family: Unnamed,
      line: FigureOrNone,
      unit: MaybeText,
    }),
  ),
  comboEligibility: maybe(ComboEligibility),
});

/** One question about a game, answered by yes or no. */
export const SportsMarket = v.pipe(v.unknown(), v.transform(withTokenIds), SportsMarketFields);

const EsportsSeries = v.object({
  bestOf: Figure,
  currentGame: FigureOrNone,
  gameTitle: MaybeText,
  tournament: MaybeText,
});

const SportsGame = v.object({
  gameId: IdText,
  /** A second id, by which live scores may name the game. */
  slug: MaybeText,
  /** A short key such as "nba" or "epl", in any letter case. */
  league: v.string(),
  leagueIcon: MaybeText,
  /** When it starts, as ISO text. */
  gameTime: DateText,
  homeTeam: SportsTeam,
  awayTeam: SportsTeam,
  /** It is being played. */
  live: Flag,
  /** The feed's own code ("q2", "HT", "Final"); a live score adds the clock: "q2 - 5:32". */
  period: MaybeText,
  timeRemaining: MaybeText,
  score: orNull(SportsGameScore),
  esports: maybe(EsportsSeries),
  volume: Figure,
  comboPickCount: Figure,
  markets: v.pipe(anyItems(SportsMarket), v.readonly()),
  image: MaybeText,
  eventWeek: maybe(v.union([v.number(), v.string()])),
  tournament: maybe(v.object({ seriesTitle: MaybeText })),
  /** When the device kept this copy. Only on games that were read back from it. */
  __sportsSavedAt: Figure,
});

/** The game with its markets grouped by type. */
export function toHubGame(game: v.InferOutput<typeof SportsGame>) {
  const marketsByType: Record<string, SportsMarket[]> = {};
  for (const market of game.markets) {
    const type = market.sportsMarketType || 'prop';
    const group = marketsByType[type] ?? [];
    group.push(market);
    marketsByType[type] = group;
  }
  return {
    ...game,
    marketsByType: marketsByType as Readonly<Partial<Record<string, readonly SportsMarket[]>>>,
  };
}

export const HubGame = v.pipe(SportsGame, v.transform(withEnd), v.transform(toHubGame));

export type SportsTeam = v.InferOutput<typeof SportsTeam>;
export type SportsSetScore = v.InferOutput<typeof SetScore>;
export type SportsGameScore = v.InferOutput<typeof SportsGameScore>;
export type EsportsSeries = v.InferOutput<typeof EsportsSeries>;
export type SportsMarket = v.InferOutput<typeof SportsMarket>;
export type HubGame = v.InferOutput<typeof HubGame>;
