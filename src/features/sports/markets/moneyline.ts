import type { HubGame, SportsMarket, SportsTeam } from '../hubGame';
import {
  containsWords,
  findBestFit,
  fitsAny,
  getMeaningfulTeamTokens,
  namesDraw,
  normalizeWords,
  type TeamSide,
  wordsOf,
} from './teamWords';

/** Who wins: which market stands for which side of a game, and at what price. */

export interface MoneylineMarkets {
  markets: readonly SportsMarket[];
  homeMarket?: SportsMarket;
  awayMarket?: SportsMarket;
  drawMarket?: SportsMarket;
  /** One market for each result, whether or not a draw is among them. */
  isThreeWay: boolean;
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
  (market.negRisk || namesDraw(market.question) || findWinnerAskedFor(market.question, game) === 'away');

/** The market that fits the team best; of equals the first. */
function pickBestMarket(markets: readonly SportsMarket[], team: SportsTeam): SportsMarket | undefined {
  const scores = markets.map((market) => scoreMarketForTeam(market, team));
  return markets[scores.indexOf(Math.max(...scores))];
}

function resolve(game: HubGame): MoneylineMarkets {
  const markets = getMoneyline(game);
  const [first] = markets;
  if (markets.length <= 1 && !(first && isOneOfSeveral(first, game))) {
    return { markets, homeMarket: first, isThreeWay: false };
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
  return {
    markets,
    homeMarket: home ?? (away && rest),
    awayMarket: away ?? (home && rest),
    drawMarket: markets.find(({ question }) => namesDraw(question)),
    isThreeWay: true,
  };
}

const resolved = new WeakMap<HubGame, MoneylineMarkets>();

/** Cards ask for it at every move of a price: a game is gone through once. */
export function resolveMoneylineMarkets(game: HubGame): MoneylineMarkets {
  const known = resolved.get(game) ?? resolve(game);
  resolved.set(game, known);
  return known;
}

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
  const { homeMarket, awayMarket, drawMarket, isThreeWay } = resolveMoneylineMarkets(game);
  if (isThreeWay) {
    const priceOf = (market?: SportsMarket) => (market ? getSportsOutcomeFallbackPrice(market, 0) : null);
    return { homePrice: priceOf(homeMarket), awayPrice: priceOf(awayMarket), drawPrice: priceOf(drawMarket) };
  }
  if (!homeMarket || homeMarket.outcomePrices.length < 2) return NO_ODDS;
  return {
    homePrice: getSportsOutcomeFallbackPrice(homeMarket, 0),
    awayPrice: getSportsOutcomeFallbackPrice(homeMarket, 1),
    drawPrice: null,
  };
}

/** A live null says that nobody sells; only a missing price leaves the record's. */
function layOver(game: HubGame, livePriceOf: (tokenId: string) => number | null | undefined): MoneylineOdds {
  const odds = getMoneylineOdds(game);
  const { homeMarket, awayMarket, drawMarket, isThreeWay } = resolveMoneylineMarkets(game);
  const pick = (market: SportsMarket | undefined, known: number | null) => {
    const [yes] = market?.clobTokenIds ?? [];
    const live = yes ? livePriceOf(yes) : undefined;
    return live === undefined ? known : live;
  };
  const homePrice = pick(homeMarket, odds.homePrice);
  if (isThreeWay) {
    const awayPrice = pick(awayMarket, odds.awayPrice);
    return { homePrice, awayPrice, drawPrice: pick(drawMarket, odds.drawPrice) };
  }
  const isLive = homePrice !== null && pick(homeMarket, null) !== null;
  return isLive
    ? { homePrice, awayPrice: Math.max(0, 1 - homePrice), drawPrice: null }
    : { ...odds, homePrice };
}

/**
 * The odds with live prices by token id laid over them. The away side of a two-way market is what is left of 1, which
 * is less than a buyer pays: cards take `useMoneylineOddsLive`.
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
