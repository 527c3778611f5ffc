import { containsWords, normalizeWords } from '@/core/words';
import type { HubGame, SportsMarket, SportsTeam } from './hubGame';
import { isSoccerGame } from './leagues';
import {
  findBestFit,
  findHomePlace,
  fitsAny,
  getMeaningfulTeamTokens,
  namesDraw,
  type TeamSide,
  wordsOf,
} from './teamWords';

/** Who wins: which market stands for which side of a game, and at what price. */

/** An outcome of a market: what is bought, priced and paid out. */
export interface MarketOutcome {
  market: SportsMarket;
  index: 0 | 1;
  /** What the market calls it. Only where that tells neither team: whoever buys it must read this, not a team's name. */
  ownName?: string;
}

export type GameResult = TeamSide | 'draw';

export interface MoneylineMarkets {
  markets: readonly SportsMarket[];
  homeMarket?: SportsMarket;
  awayMarket?: SportsMarket;
  drawMarket?: SportsMarket;
  /** One market for each result, whether or not a draw is among them. */
  isThreeWay: boolean;
  /** What stands for each result. Of a market between two teams the first outcome may be either's. */
  results: Readonly<Partial<Record<GameResult, MarketOutcome>>>;
}

export interface MoneylineOdds {
  homePrice: number | null;
  awayPrice: number | null;
  drawPrice: number | null;
}

/** How surely a market asks about this team; -1 when it does not. */
export function scoreMarketForTeam({ question }: Pick<SportsMarket, 'question'>, team: SportsTeam): number {
  const asked = new Set(wordsOf(question));
  if (asked.size === 0 || namesDraw(question)) return -1;
  const tokens = getMeaningfulTeamTokens(team.name);
  const matches = tokens.filter((token) => asked.has(token));
  const score =
    (containsWords(question, team.name) ? 200 : 0) +
    (asked.has(normalizeWords(team.abbreviation)) ? 120 : 0) +
    matches.reduce((sum, { length }) => sum + 20 + Math.min(length, 10), 0) +
    (asked.has(tokens.at(-1) ?? '') ? 60 : 0);
  return score > 0 ? score : -1;
}

/** Whose victory a question asks for; nobody's when it could be either's. */
export function findWinnerAskedFor(
  question: string,
  teams: Pick<HubGame, 'homeTeam' | 'awayTeam'>,
): TeamSide | undefined {
  // What follows the verb is the opponent, or a date: "Will Arsenal beat Chelsea on March 5?"
  const [beforeVerb = ''] = question.split(/\b(?:wins?|beats?|defeats?)\b/i);
  return findBestFit(fitsAny(beforeVerb, teams) ? beforeVerb : question, teams);
}

export const getMoneyline = ({ marketsByType }: Pick<HubGame, 'marketsByType'>): readonly SportsMarket[] =>
  marketsByType.moneyline ?? marketsByType.h2h ?? [];

export const isYesNoMarket = ({ outcomes }: Pick<SportsMarket, 'outcomes'>): boolean =>
  outcomes.join('/').toLowerCase() === 'yes/no';

/** What is left of one market for each result: its "Yes" may not be the home team, and its "No" is not the away team. */
const isOneOfSeveral = (market: SportsMarket, game: HubGame): boolean =>
  isYesNoMarket(market) &&
  (market.negRisk ||
    isSoccerGame(game) ||
    namesDraw(market.question) ||
    findWinnerAskedFor(market.question, game) === 'away');

/** The market that fits the team best; of equals the first. */
function pickBestMarket(markets: readonly SportsMarket[], team: SportsTeam): SportsMarket | undefined {
  const scores = markets.map((market) => scoreMarketForTeam(market, team));
  return markets[scores.indexOf(Math.max(...scores))];
}

function resolve(game: HubGame): MoneylineMarkets {
  const markets = getMoneyline(game);
  const [first] = markets;
  if (!first) return { markets, isThreeWay: false, results: {} };
  if (markets.length === 1 && !isOneOfSeveral(first, game)) {
    const homePlace = findHomePlace(first.outcomes, game);
    const isTold = homePlace !== undefined || isYesNoMarket(first);
    const outcomeAt = (index: 0 | 1): MarketOutcome => ({
      market: first,
      index,
      ownName: (!isTold && first.outcomes[index]?.trim()) || undefined,
    });
    const results = { home: outcomeAt(homePlace ?? 0), away: outcomeAt(homePlace === 1 ? 0 : 1) };
    return { markets, homeMarket: first, isThreeWay: false, results };
  }
  const candidates = markets
    .filter(({ question }) => !namesDraw(question))
    .map((market) => ({ market, asksFor: findWinnerAskedFor(market.question, game) }));
  const find = (side: TeamSide) =>
    pickBestMarket(
      candidates.flatMap(({ market, asksFor }) => (asksFor === side ? market : [])),
      game[`${side}Team`],
    );
  const [home, away] = [find('home'), find('away')];
  // Of two, the one that tells nothing is what the other is not.
  const rest = candidates.length === 2 ? candidates.find(({ asksFor }) => !asksFor)?.market : undefined;
  const homeMarket = home ?? (away && rest);
  const awayMarket = away ?? (home && rest);
  const drawMarket = markets.find(({ question }) => namesDraw(question));
  const yesOf = (market?: SportsMarket) => market && ({ market, index: 0 } as const);
  const results = { home: yesOf(homeMarket), away: yesOf(awayMarket), draw: yesOf(drawMarket) };
  return { markets, homeMarket, awayMarket, drawMarket, isThreeWay: true, results };
}

const resolved = new WeakMap<HubGame, MoneylineMarkets>();

/** Cards ask for it at every move of a price: a game is gone through once. */
export function resolveMoneylineMarkets(game: HubGame): MoneylineMarkets {
  const known = resolved.get(game) ?? resolve(game);
  resolved.set(game, known);
  return known;
}

/** What a result is called where it is bought: by its team, unless the market does not tell whose it is. */
export const getResultName = (game: HubGame, result: GameResult, drawLabel: string): string =>
  result === 'draw'
    ? drawLabel
    : (resolveMoneylineMarkets(game).results[result]?.ownName ?? game[`${result}Team`].name);

/** A price at which somebody can buy: 0 and 1 are verdicts. */
export const isOpenPrice = (price: number | null | undefined): price is number =>
  typeof price === 'number' && price > 0 && price < 1;

/** What an outcome costs by the game's own record: from the book where the record has one. */
export function getSportsOutcomeFallbackPrice(market: SportsMarket, outcomeIndex: number): number | null {
  const { bestBid, bestAsk, outcomePrices } = market;
  const hasBook = bestBid !== undefined || bestAsk !== undefined;
  if (hasBook && outcomeIndex === 0) return isOpenPrice(bestAsk) ? bestAsk : null;
  // What somebody bids for yes is what no costs. Subtracting leaves traces such as 0.5800000000000001.
  if (hasBook && outcomeIndex === 1) return isOpenPrice(bestBid) ? Number((1 - bestBid).toFixed(12)) : null;
  return outcomePrices[outcomeIndex] ?? null;
}

const NO_ODDS: MoneylineOdds = { homePrice: null, awayPrice: null, drawPrice: null };

export function getMoneylineOdds(game: HubGame): MoneylineOdds {
  const { markets, isThreeWay, results } = resolveMoneylineMarkets(game);
  if (!isThreeWay && (markets[0]?.outcomePrices.length ?? 0) < 2) return NO_ODDS;
  const priceOf = (result?: MarketOutcome) =>
    result ? getSportsOutcomeFallbackPrice(result.market, result.index) : null;
  return {
    homePrice: priceOf(results.home),
    awayPrice: priceOf(results.away),
    drawPrice: priceOf(results.draw),
  };
}

/** A live null says that nobody sells; only a missing price leaves the record's. */
function layOver(game: HubGame, livePriceOf: (tokenId: string) => number | null | undefined): MoneylineOdds {
  const known = getMoneylineOdds(game);
  const { isThreeWay, results } = resolveMoneylineMarkets(game);
  const pick = (result: GameResult): number | null => {
    const { market, index } = results[result] ?? {};
    const [first] = market?.clobTokenIds ?? [];
    const live = first ? livePriceOf(first) : undefined;
    const before = known[`${result}Price`];
    if (live === undefined || index === 0) return live === undefined ? before : live;
    return live === null ? before : Math.max(0, 1 - live);
  };
  return { homePrice: pick('home'), awayPrice: pick('away'), drawPrice: isThreeWay ? pick('draw') : null };
}

/**
 * The odds with live prices by token id laid over them. The second side of a two-way market is what is left of 1,
 * which is less than a buyer pays: cards take `useMoneylineOddsLive`.
 */
export const getMoneylineOddsWithWS = (
  game: HubGame,
  prices?: ReadonlyMap<string, number | null>,
): MoneylineOdds => layOver(game, (tokenId) => prices?.get(tokenId));

/** The same, from a record. */
export const getMoneylineOddsWithStore = (
  game: HubGame,
  prices?: Readonly<Record<string, number | null | undefined>>,
): MoneylineOdds => layOver(game, (tokenId) => prices?.[tokenId]);
