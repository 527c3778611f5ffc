import type { ParsedOutcome } from '@/core/markets/outcomes/marketOutcomes';
import {
  openPredictionBuyInputAction,
  type PredictionBuyInputActionPayload,
} from '@/features/trade/predictionBuy';
import type { HubGame, SportsMarket } from '../hubGame';
import type { SportsBetSlipDisplayContext } from './betSlipDisplay';
import { isYesNoMarket } from './moneyline';
import { buildParsedOutcomeFromMarket, type SportsSide, toOutcomeIndex } from './outcomeTokens';

/** One side of a game's market that somebody wants to buy. */
export interface SportsBetSlipRequest {
  market: SportsMarket;
  game: HubGame;
  initialSide?: SportsSide;
  /** Leave it out for none: a price that is no price refuses the bet. */
  initialLimitPrice?: number | null;
  onClose?: () => void;
  /** What the card said of the selection. The buy modal has its own words. */
  display?: SportsBetSlipDisplayContext;
}

/** The market takes orders. */
export const isTradable = ({
  conditionId,
  active,
  closed,
  archived,
  acceptingOrders,
}: SportsMarket): boolean =>
  Boolean(conditionId) && active === true && !closed && !archived && acceptingOrders !== false;

const isPrice = (price: unknown): price is number => typeof price === 'number' && price > 0 && price < 1;

/** The question, after the teams unless it names them both. */
function getTitle({ question }: SportsMarket, { homeTeam, awayTeam }: HubGame): string {
  const names = [homeTeam.name, awayTeam.name];
  const asked = question.toLowerCase();
  const isClear = names.some((name) => !name) || names.every((name) => asked.includes(name.toLowerCase()));
  return isClear ? question : `${names.join(' vs ')} · ${question}`;
}

/**
 * What the buy modal needs; null for a market that takes no orders. "Yes" and "No" are two sides of one outcome; of two
 * teams each is an outcome of its own.
 */
export function buildSportsPredictionBuy(
  request: SportsBetSlipRequest,
): PredictionBuyInputActionPayload | null {
  const { market, game, initialSide = 'YES', onClose } = request;
  const index = toOutcomeIndex(initialSide);
  const [label, oppositeLabel] = [market.outcomes[index], market.outcomes[1 - index]];
  if (!label || !oppositeLabel || !isTradable(market)) return null;

  const isYesNo = isYesNoMarket(market);
  const outcome = buildParsedOutcomeFromMarket(market, isYesNo ? 'YES' : initialSide);
  const tokenId = market.clobTokenIds[index];
  if (!outcome || !tokenId) return null;

  const { initialLimitPrice } = request;
  if (initialLimitPrice !== undefined && !isPrice(initialLimitPrice)) return null;
  return {
    eventTitle: getTitle(market, game),
    eventImageUrl: market.image || game.image,
    outcome: isYesNo ? outcome : ({ ...outcome, oppositeLabel } satisfies ParsedOutcome),
    side: isYesNo ? initialSide : 'YES',
    tokenId,
    conditionId: market.conditionId,
    negRisk: market.negRisk,
    platform: 'polymarket',
    initialAmount: '',
    ...(initialLimitPrice !== undefined && { initialLimitPrice }),
    comboSourceSurface: 'sports',
    comboSourceId: game.gameId,
    onClose,
  };
}

/** Opens the buy modal and returns its id; null when the market takes no orders or something else is in the way. */
export function openSportsBetSlipInputAction(request: SportsBetSlipRequest, modalId?: string): string | null {
  const payload = buildSportsPredictionBuy(request);
  return payload && openPredictionBuyInputAction(payload, modalId);
}
