import type { HubGame, SportsMarket } from '../hubGame';
import { buildSportsBetSlipDisplayContext, type SportsBetSlipDisplayContext } from './betSlipDisplay';
import { resolveMoneylineMarkets } from './moneyline';
import {
  type ComboFields,
  getComboFields,
  getComboPositionForSportsSide,
  getTokensForMarket,
  getTwoWayMarket,
  type SportsSide,
  toOutcomeIndex,
} from './outcomeTokens';

/** What a press on "home", "away" or "draw" of a game card means. */

export type MoneylineSide = 'home' | 'away' | 'draw';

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

function moneylineOutcome(
  market: SportsMarket,
  side: SportsSide,
  label: string,
): SportsMoneylineOutcome | null {
  const tokens = getTokensForMarket(market);
  if (!tokens) return null;
  const { yesTokenId, noTokenId } = tokens;
  const index = toOutcomeIndex(side);
  return {
    tokenId: index === 0 ? yesTokenId : noTokenId,
    noTokenId: index === 0 ? noTokenId : yesTokenId,
    price: market.outcomePrices[index] ?? 0,
    label,
    conditionId: market.conditionId,
    negRisk: market.negRisk,
    side,
    ...getComboFields(market, index),
  };
}

/** The token that stands for a result of the game; null where nobody can bet on it. */
export function getMoneylineOutcome(game: HubGame, side: MoneylineSide): SportsMoneylineOutcome | null {
  const { markets, homeMarket, awayMarket, drawMarket, isThreeWay } = resolveMoneylineMarkets(game);
  const twoWay = isThreeWay ? undefined : getTwoWayMarket(markets);
  if (twoWay) {
    if (side === 'draw') return null;
    return side === 'home'
      ? moneylineOutcome(twoWay, 'YES', game.homeTeam.name)
      : moneylineOutcome(twoWay, 'NO', game.awayTeam.name);
  }
  const [market, label] = {
    home: [homeMarket, game.homeTeam.name] as const,
    away: [awayMarket, game.awayTeam.name] as const,
    draw: [drawMarket, 'Draw'] as const,
  }[side];
  return market ? moneylineOutcome(market, 'YES', label) : null;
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
  const { homeMarket, awayMarket, drawMarket, isThreeWay } = resolveMoneylineMarkets(game);
  const select = (market: SportsMarket | undefined, initialSide: SportsSide, selectedOutcomeLabel: string) =>
    market
      ? {
          market,
          initialSide,
          display: buildSportsBetSlipDisplayContext({
            market,
            game,
            side: initialSide,
            marketLabel: 'Match Result',
            selectedOutcomeLabel,
          }),
        }
      : null;
  if (side === 'home') return select(homeMarket, 'YES', game.homeTeam.name);
  if (side === 'draw') return isThreeWay ? select(drawMarket, 'YES', drawLabel) : null;
  return isThreeWay
    ? select(awayMarket, 'YES', game.awayTeam.name)
    : select(homeMarket, 'NO', game.awayTeam.name);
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
