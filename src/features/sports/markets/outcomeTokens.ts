import {
  type ComboSide,
  getEligibleCombo,
  getEligibleComboPositionId,
  getEligibleComboSide,
} from '@/core/markets/outcomes/comboEligibility';
import type { ParsedOutcome } from '@/core/markets/outcomes/marketOutcomes';
import { decimalOdds } from '@/core/markets/outcomes/odds';
import type { HubGame, SportsMarket } from '@/core/sports/hubGame';
import { getMoneyline } from '@/core/sports/moneyline';

/** The tokens behind the sides of sports markets. "YES" is a market's first outcome, "NO" its second. */

export type SportsSide = 'YES' | 'NO';

export const toOutcomeIndex = (side: SportsSide): 0 | 1 => (side === 'NO' ? 1 : 0);

interface SportsMarketTokens {
  yesTokenId: string;
  noTokenId: string;
}

/** Null for a market that cannot be traded. */
export function getTokensForMarket({
  clobTokenIds,
}: Pick<SportsMarket, 'clobTokenIds'>): SportsMarketTokens | null {
  const [yesTokenId, noTokenId] = clobTokenIds;
  return yesTokenId && noTokenId ? { yesTokenId, noTokenId } : null;
}

export interface ComboFields {
  comboPositionId?: string;
  comboSide?: ComboSide;
  comboOppositePositionId?: string;
  comboOppositeSide?: ComboSide;
  comboCatalogRevision?: string;
  comboCheckedAt?: string;
}

/** What a combo needs to know of an outcome and its opposite; nothing for a market that no combo takes. */
export function getComboFields({ comboEligibility }: SportsMarket, outcomeIndex: 0 | 1): ComboFields {
  const combo = getEligibleCombo(comboEligibility);
  if (!combo) return {};
  const oppositeIndex = 1 - outcomeIndex;
  return {
    comboPositionId: getEligibleComboPositionId(combo, outcomeIndex),
    comboSide: getEligibleComboSide(combo, outcomeIndex),
    comboOppositePositionId: getEligibleComboPositionId(combo, oppositeIndex),
    comboOppositeSide: getEligibleComboSide(combo, oppositeIndex),
    comboCatalogRevision: combo.revision,
    comboCheckedAt: combo.checkedAt,
  };
}

/** One side of a market as trade entry takes it; null for a market that cannot be traded. */
export function buildParsedOutcomeFromMarket(market: SportsMarket, side: SportsSide): ParsedOutcome | null {
  const tokens = getTokensForMarket(market);
  if (!tokens) return null;
  const outcomeIndex = toOutcomeIndex(side);
  const { yesTokenId, noTokenId } = tokens;
  const [tokenId, otherTokenId] = outcomeIndex === 0 ? [yesTokenId, noTokenId] : [noTokenId, yesTokenId];
  const probability = market.outcomePrices[outcomeIndex] ?? 0;
  return {
    id: tokenId,
    label: market.outcomes[outcomeIndex] ?? side,
    probability,
    price: decimalOdds(probability),
    tokenId,
    noTokenId: otherTokenId,
    // Orders name the side by it. A named away team travels as the "YES" of its own record.
    outcomeIndex,
    marketId: market.id,
    conditionId: market.conditionId,
    negRisk: market.negRisk,
    ...getComboFields(market, outcomeIndex),
  };
}

export const getComboPositionForSportsSide = (market: SportsMarket, side: SportsSide): string | undefined =>
  getEligibleComboPositionId(market.comboEligibility, side === 'YES' ? 0 : 1);

export const isNegRiskMarket = ({ negRisk }: Pick<SportsMarket, 'negRisk'>): boolean => negRisk;

/** One market whose two outcomes are the teams, in either order. */
export function getTwoWayMarket(moneyline: readonly SportsMarket[]): SportsMarket | undefined {
  const [market] = moneyline;
  return moneyline.length === 1 && market && !isNegRiskMarket(market) ? market : undefined;
}

/** The tokens whose prices the cards of these games show. */
export function collectMoneylineTokenIds(games: readonly Pick<HubGame, 'marketsByType'>[]): string[] {
  return games.flatMap((game) => {
    const moneyline = getMoneyline(game);
    const twoWay = getTwoWayMarket(moneyline);
    if (twoWay) return twoWay.clobTokenIds.slice(0, 2);
    return moneyline.flatMap(({ clobTokenIds }) => clobTokenIds.slice(0, 1));
  });
}

/** The same for the rows of a list, some of which carry a game; each token once. */
export const collectSportsListTokenIds = (rows: readonly { type?: string; game?: HubGame }[]): string[] => [
  ...new Set(collectMoneylineTokenIds(rows.flatMap(({ game }) => game ?? []))),
];
