import type { HubGame, SportsMarket } from '@/core/sports/hubGame';
import {
  type GameResult,
  getResultName,
  type MarketOutcome,
  resolveMoneylineMarkets,
} from '@/core/sports/moneyline';
import { t } from '@/ui/language';
import { buildSportsBetSlipDisplayContext, type SportsBetSlipDisplayContext } from './betSlipDisplay';
import {
  type ComboFields,
  getComboFields,
  getComboPositionForSportsSide,
  getTokensForMarket,
  getTwoWayMarket,
  type SportsSide,
} from './outcomeTokens';

/** What a press on "home", "away" or "draw" of a game card means. */

export type MoneylineSide = GameResult;

export interface SportsMoneylineOutcome extends ComboFields {
  tokenId: string;
  noTokenId: string;
  price: number;
  label: string;
  conditionId: string;
  negRisk: boolean;
  /** Which outcome of its market the token is. */
  side: SportsSide;
}

const toSide = ({ index }: MarketOutcome): SportsSide => (index === 0 ? 'YES' : 'NO');

/** The token that stands for a result of the game; null where nobody can bet on it. */
export function getMoneylineOutcome(game: HubGame, side: MoneylineSide): SportsMoneylineOutcome | null {
  const { markets, results, isThreeWay } = resolveMoneylineMarkets(game);
  const result = results[side];
  // Of a group with one winner only the home team's market is left.
  const isGone = !isThreeWay && side !== 'home' && !getTwoWayMarket(markets);
  const tokens = result && getTokensForMarket(result.market);
  if (!result || !tokens || isGone) return null;
  const { market, index } = result;
  const { yesTokenId, noTokenId } = tokens;
  return {
    tokenId: index === 0 ? yesTokenId : noTokenId,
    noTokenId: index === 0 ? noTokenId : yesTokenId,
    price: market.outcomePrices[index] ?? 0,
    label: getResultName(game, side, 'Draw'),
    conditionId: market.conditionId,
    negRisk: market.negRisk,
    side: toSide(result),
    ...getComboFields(market, index),
  };
}

export interface QuickBetSelection {
  market: SportsMarket;
  initialSide: SportsSide;
  display: SportsBetSlipDisplayContext;
}

/** The bet behind a card's button; null where there is none. */
export function getQuickBetMoneylineSelection(
  game: HubGame,
  side: MoneylineSide,
  drawLabel: string,
): QuickBetSelection | null {
  const result = resolveMoneylineMarkets(game).results[side];
  if (!result) return null;
  const { market } = result;
  const initialSide = toSide(result);
  return {
    market,
    initialSide,
    display: buildSportsBetSlipDisplayContext({
      market,
      game,
      side: initialSide,
      marketLabel: t('sports.terminal.matchResult', 'Match Result'),
      selectedOutcomeLabel: getResultName(game, side, drawLabel),
    }),
  };
}

export function isSportsQuickBetComboEligible(
  game: HubGame,
  side: MoneylineSide,
  drawLabel: string,
): boolean {
  const selection = getQuickBetMoneylineSelection(game, side, drawLabel);
  return Boolean(selection && getComboPositionForSportsSide(selection.market, selection.initialSide));
}

/** "Rayo Vallecano de Madrid SAD" is Rayo Vallecano, "Manchester City" Man City. */
export const getCompactTeamName = (name: string): string =>
  name
    .trim()
    .replace(/\s+(?:de|of|di|da)(?:\s+[A-Z][\w'.-]*)+$/, '')
    .replace(/\s+(?:FC|CF|CFC|SC|AFC|CD|SAD)$/i, '')
    .replace(/^(?:RCD|CD|SD|UD|AD|CF|FC|AFC)\s+/i, '')
    .replace(/^Manchester\b/i, 'Man');
