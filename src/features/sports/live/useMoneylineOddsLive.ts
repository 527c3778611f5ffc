import type { HubGame, SportsMarket } from '../hubGame';
import { getMoneylineOdds, type MoneylineOdds, resolveMoneylineMarkets } from '../markets/moneyline';
import { type SportsTokenPrice, useThrottledSportsTokenPrice } from './sportsPrices';

export interface LiveMoneylineOdds extends MoneylineOdds {
  hasHomeOutcome: boolean;
  hasAwayOutcome: boolean;
  hasDrawOutcome: boolean;
}

interface MoneylineTokens {
  home?: string;
  away?: string;
  draw?: string;
  outcomes: Pick<LiveMoneylineOdds, 'hasHomeOutcome' | 'hasAwayOutcome' | 'hasDrawOutcome'>;
}

function getMoneylineTokens(game: HubGame): MoneylineTokens {
  const { homeMarket, awayMarket, drawMarket, isThreeWay } = resolveMoneylineMarkets(game);
  const tokenOf = (market: SportsMarket | undefined, index = 0) => market?.clobTokenIds[index] || undefined;
  if (isThreeWay) {
    return {
      home: tokenOf(homeMarket),
      away: tokenOf(awayMarket),
      draw: tokenOf(drawMarket),
      outcomes: {
        hasHomeOutcome: homeMarket !== undefined,
        hasAwayOutcome: awayMarket !== undefined,
        hasDrawOutcome: drawMarket !== undefined,
      },
    };
  }
  const [home, away] = [tokenOf(homeMarket, 0), tokenOf(homeMarket, 1)];
  const outcomes = {
    hasHomeOutcome: home !== undefined,
    hasAwayOutcome: away !== undefined,
    hasDrawOutcome: false,
  };
  return { home, away, outcomes };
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
