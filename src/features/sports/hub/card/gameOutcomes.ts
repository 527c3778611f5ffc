import { isOver, mayBeOver } from '@/core/sports/gameState';
import { isTennisGame } from '@/core/sports/gameTexts';
import type { HubGame, SportsMarket } from '@/core/sports/hubGame';
import { isVerdict } from '@/core/sports/live/sportsPrices';
import type { LiveMoneylineOdds } from '@/core/sports/live/useMoneylineOddsLive';
import { getMoneylineOdds, getResultName, resolveMoneylineMarkets } from '@/core/sports/moneyline';
import { isTradable } from '../../markets/openSportsBetSlip';
import { isSportsQuickBetComboEligible, type MoneylineSide } from '../../markets/quickBet';
import { getSportsOutcomeName } from '../../teams/outcomeNames';

/** A result of a game that its card offers. */
interface GameOutcome {
  side: MoneylineSide;
  name: string;
  /** The name as far as it fits on a button. */
  label: string;
  /** It is known to be this side's: the team's crest may stand beside it. */
  isTold: boolean;
  /** What a share costs; null while nobody sells. */
  price: number | null;
  /** How far the price has moved today, in dollars for a share. */
  change: number | null;
  isOpen: boolean;
  isComboEligible: boolean;
}

const SIDES = ['home', 'draw', 'away'] as const;
const MOST_LETTERS = 4;

/** The results of a game in the order in which people read them, at their present prices. */
export function getGameOutcomes(
  game: HubGame,
  odds: LiveMoneylineOdds,
  draw: string,
  now: number,
): GameOutcome[] {
  const { results } = resolveMoneylineMarkets(game);
  const known = getMoneylineOdds(game);
  const isOffered = { home: odds.hasHomeOutcome, draw: odds.hasDrawOutcome, away: odds.hasAwayOutcome };
  return SIDES.filter((side) => isOffered[side]).map((side) => {
    const { market, index, ownName } = results[side] ?? {};
    const price = odds[`${side}Price`];
    // The record tells the first outcome's move. The other loses what that one gains.
    const direction = index === 1 ? -1 : 1;
    return {
      side,
      name: getResultName(game, side, draw),
      label: side === 'draw' ? draw : (ownName ?? getLabel(game, side)),
      isTold: ownName === undefined,
      price,
      change: getChange(market, direction, price, known[`${side}Price`]),
      isOpen: market !== undefined && isTradable(market) && !isVerdict(price) && !mayBeOver(game, now),
      isComboEligible: !isOver(game) && isSportsQuickBetComboEligible(game, side, draw),
    };
  });
}

/** A team's letters, a player's last name. */
function getLabel(game: HubGame, side: 'home' | 'away'): string {
  const [letters, others] = [game[`${side}Team`], game[side === 'home' ? 'awayTeam' : 'homeTeam']].map(
    ({ abbreviation }) => abbreviation?.trim().toUpperCase() ?? '',
  );
  const isTelling = letters && letters !== others && letters.length <= MOST_LETTERS && !isTennisGame(game);
  return isTelling ? letters : getSportsOutcomeName(game, game[`${side}Team`]);
}

/** The day's move as the record says it, and what has come on top since. */
function getChange(
  market: SportsMarket | undefined,
  direction: 1 | -1,
  price: number | null,
  known: number | null,
): number | null {
  const change = market?.oneDayPriceChange;
  if (change === undefined || price === null) return null;
  return direction * change + price - (known ?? price);
}
