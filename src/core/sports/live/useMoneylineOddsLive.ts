import type { HubGame } from '../hubGame';
import {
  type GameResult,
  getMoneylineOdds,
  type MarketOutcome,
  type MoneylineOdds,
  resolveMoneylineMarkets,
} from '../moneyline';
import { type SportsTokenPrice, useThrottledSportsTokenPrice } from './sportsPrices';

export interface LiveMoneylineOdds extends MoneylineOdds {
  hasHomeOutcome: boolean;
  hasAwayOutcome: boolean;
  hasDrawOutcome: boolean;
}

function getMoneylineTokens(game: HubGame) {
  const { results, isThreeWay } = resolveMoneylineMarkets(game);
  const tokenOf = (result?: MarketOutcome) => result?.market.clobTokenIds[result.index] || undefined;
  const { home, away, draw } = results;
  const tokens = { home: tokenOf(home), away: tokenOf(away), draw: tokenOf(draw) };
  // Of two sides in one market, one without a token is no side to bet on.
  const has = (result: GameResult) => (isThreeWay ? results : tokens)[result] !== undefined;
  return {
    ...tokens,
    outcomes: { hasHomeOutcome: has('home'), hasAwayOutcome: has('away'), hasDrawOutcome: has('draw') },
  };
}

/** A game that is over, by its record: every known price says yes or no. */
function isDecided(game: HubGame, { homePrice, awayPrice, drawPrice }: MoneylineOdds): boolean {
  const known = [homePrice, awayPrice, drawPrice].filter((price) => Number.isFinite(price)) as number[];
  return !game.live && known.length > 0 && known.every((price) => price <= 0.01 || price >= 0.99);
}

/** A live null says that nobody sells. */
const pick = (live: SportsTokenPrice, known: number | null) => (live === undefined ? known : live);

/**
 * What each result of a game can be bought for, once a second at most. A screen above keeps the prices live with
 * `useSportsMarketPricesWS`.
 */
export function useMoneylineOddsLive(game: HubGame): LiveMoneylineOdds {
  const { home, away, draw, outcomes } = getMoneylineTokens(game);
  const homePrice = useThrottledSportsTokenPrice(home);
  const awayPrice = useThrottledSportsTokenPrice(away);
  const drawPrice = useThrottledSportsTokenPrice(draw);
  const known = getMoneylineOdds(game);
  if (isDecided(game, known)) return { ...known, ...outcomes };
  return {
    homePrice: pick(homePrice, known.homePrice),
    awayPrice: pick(awayPrice, known.awayPrice),
    drawPrice: pick(drawPrice, known.drawPrice),
    ...outcomes,
  };
}
