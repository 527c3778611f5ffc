import type { ParsedOutcome } from '@/core/markets/outcomes/marketOutcomes';
import type { HubGame, SportsMarket } from '@/core/sports/hubGame';
import { isOpenPrice, isYesNoMarket } from '@/core/sports/moneyline';
import {
  openPredictionBuyInputAction,
  type PredictionBuyInputActionPayload,
} from '@/features/trade/predictionBuy';
import { getSportsBetSlipOutcomeDisplayLabel, type SportsBetSlipDisplayContext } from './betSlipDisplay';
import { buildParsedOutcomeFromMarket, type SportsSide, toOutcomeIndex } from './outcomeTokens';

/** One side of a game's market that somebody wants to buy. */
interface SportsBetSlipRequest {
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

/** Nothing while a side is not known. */
function getMatchup({ homeTeam, awayTeam }: HubGame): string {
  return homeTeam.name && awayTeam.name ? `${homeTeam.name} vs ${awayTeam.name}` : '';
}

/** "Foxes vs. Harriers" asks no more than who wins. */
const ONLY_TEAMS = /^[^:?]+ vs\.? [^:?]+$/i;

/** The question, after the teams unless it names them both. */
function getTitle({ question }: SportsMarket, game: HubGame): string {
  const matchup = getMatchup(game);
  const asked = question.toLowerCase();
  const isClear = [game.homeTeam, game.awayTeam].every(({ name }) => asked.includes(name.toLowerCase()));
  if (isClear || !matchup) return question;
  return ONLY_TEAMS.test(question) ? matchup : `${matchup} · ${question}`;
}

/** "Celtics" alone, under the title "Spread: Lakers (-3.5)", would not say that they get a head start. */
function nameWithLine(outcome: ParsedOutcome, market: SportsMarket, side: SportsSide): ParsedOutcome {
  const nameOf = (named: SportsSide) => getSportsBetSlipOutcomeDisplayLabel(market, named);
  return { ...outcome, label: nameOf(side), oppositeLabel: nameOf(side === 'YES' ? 'NO' : 'YES') };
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
  if (!market.outcomes[0] || !market.outcomes[1] || !isTradable(market)) return null;

  const isYesNo = isYesNoMarket(market);
  const outcome = buildParsedOutcomeFromMarket(market, isYesNo ? 'YES' : initialSide);
  const tokenId = market.clobTokenIds[index];
  if (!outcome || !tokenId) return null;

  const { initialLimitPrice } = request;
  if (initialLimitPrice !== undefined && !isOpenPrice(initialLimitPrice)) return null;
  return {
    eventTitle: getTitle(market, game),
    eventImageUrl: market.image || game.image,
    outcome: isYesNo ? outcome : nameWithLine(outcome, market, initialSide),
    side: isYesNo ? initialSide : 'YES',
    tokenId,
    conditionId: market.conditionId,
    negRisk: market.negRisk,
    platform: 'polymarket',
    initialAmount: '',
    ...(initialLimitPrice !== undefined && { initialLimitPrice }),
    comboSourceSurface: 'sports',
    comboSourceId: game.gameId,
    comboTitles: { event: getMatchup(game) || market.question, market: market.question },
    onClose,
  };
}

/** Opens the buy modal and returns its id; null when the market takes no orders or something else is in the way. */
export function openSportsBetSlipInputAction(request: SportsBetSlipRequest, modalId?: string): string | null {
  const payload = buildSportsPredictionBuy(request);
  return payload && openPredictionBuyInputAction(payload, modalId);
}
