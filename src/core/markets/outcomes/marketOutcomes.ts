import type { UnifiedMarket, UnifiedOutcome } from '@/core/predictions/unifiedRecords';
import { parseNumeric } from '@/core/records';
import { type ComboSide, getEligibleCombo } from './comboEligibility';
import { decimalOdds, readProbability } from './odds';

/** One tradeable outcome, as cards, sheets and trade entry show it. */
export interface ParsedOutcome {
  /** The token id, or the market id, "-" and the outcome's position. */
  id?: string;
  /** The outcome's name; in an event with several markets the market's title. */
  label: string;
  /** The other outcome's name, when the two are not simply Yes and No. */
  oppositeLabel?: string;
  probability: number;
  /** Decimal odds. */
  price: number;
  /** The token that is bought for this outcome. */
  tokenId?: string;
  /** The opposite token of the same market; for a "No" row the "Yes" token. */
  noTokenId?: string;
  /** Position among the market's own outcomes, whatever order rows are shown in: orders name the side by it. */
  outcomeIndex?: number;
  marketId?: string;
  conditionId?: string;
  comboPositionId?: string;
  comboSide?: ComboSide;
  comboOppositePositionId?: string;
  comboOppositeSide?: ComboSide;
  comboCatalogRevision?: string;
  comboCheckedAt?: string;
  imageUrl?: string;
  /** An accent colour of its own, such as a team's. */
  color?: string;
  negRisk?: boolean;
}

type OutcomePair = [UnifiedOutcome, UnifiedOutcome];

export const isYesNoName = (name: unknown): boolean =>
  typeof name === 'string' && /^(yes|no)$/i.test(name.trim());

/** The tradeable outcomes of one market; none when it has no usable price. */
export function extractOutcomes(market: UnifiedMarket): ParsedOutcome[] {
  const outcomes = market.outcomes ?? [];
  const [first, second] = outcomes;
  if (!first) return [];
  if (!second || outcomes.length > 2) return severalOutcomes(market, outcomes);
  const pair: OutcomePair = [first, second];
  if (market.chain.conditionId?.startsWith('hip4:')) return hip4Pair(market, pair);
  return pair.every(({ name }) => isYesNoName(name)) ? yesNoPair(market, pair) : namedPair(market, pair);
}

/** Each side has its own book, so the prices stand as they are and need not sum to 1. */
function hip4Pair(market: UnifiedMarket, pair: OutcomePair): ParsedOutcome[] {
  const priced = pair.filter(isPriced).filter(({ tokenId }) => tokenId);
  if (priced.length < pair.length) return [];
  return priced.map((outcome, index) => ({
    id: outcome.tokenId,
    label: outcome.name,
    probability: outcome.price,
    price: decimalOdds(outcome.price),
    tokenId: outcome.tokenId,
    noTokenId: pair[1 - index]?.tokenId,
    outcomeIndex: index,
    marketId: market.id,
    conditionId: market.chain.conditionId,
  }));
}

/** "Up" and "Down", or two teams: in the market's order, at the market's prices. */
function namedPair(market: UnifiedMarket, pair: OutcomePair): ParsedOutcome[] {
  const priced = pair.filter(isPriced);
  if (priced.length < pair.length) return [];
  return priced.map((outcome, index) => ({
    ...pairSide(market, pair, index),
    id: outcome.tokenId || undefined,
    oppositeLabel: pair[1 - index]?.name,
    probability: outcome.price,
    price: decimalOdds(outcome.price),
  }));
}

/** The two chances always sum to 1; the likelier side comes first. */
function yesNoPair(market: UnifiedMarket, pair: OutcomePair): ParsedOutcome[] {
  const chances = yesNoChances(market, pair);
  if (!chances || !pair.some(({ tokenId }) => tokenId)) return [];
  return byProbability(
    chances.map((probability, index) => ({
      ...pairSide(market, pair, index),
      probability,
      price: decimalOdds(probability),
    })),
  );
}

function severalOutcomes(market: UnifiedMarket, outcomes: UnifiedOutcome[]): ParsedOutcome[] {
  const chances = outcomes.map(({ price }) =>
    readProbability(parseNumeric(price) ?? parseNumeric(outcomes[0]?.price) ?? market.lastPrice),
  );
  const sum = chances.reduce((total, chance) => total + chance, 0);
  const scale = outcomes.length > 1 && sum > 0 ? sum : 1;
  return byProbability(
    outcomes.map(({ name, tokenId }, index) => {
      const probability = (chances[index] ?? 0) / scale;
      return {
        id: tokenId || `${market.id}-${index}`,
        label: name,
        probability,
        price: decimalOdds(probability),
        tokenId: tokenId || undefined,
        outcomeIndex: index,
        marketId: market.id,
        ...comboFields(market, index),
      };
    }),
  );
}

/** What a row of a two-outcome market says about its own side and the other one. */
export function pairSide(market: UnifiedMarket, outcomes: readonly UnifiedOutcome[], index: number) {
  const combo = comboFields(market, index);
  const opposite = combo && comboFields(market, 1 - index);
  const tokenId = outcomes[index]?.tokenId || undefined;
  return {
    id: tokenId ?? `${market.id}-${index}`,
    label: outcomes[index]?.name ?? '',
    tokenId,
    noTokenId: outcomes[1 - index]?.tokenId || undefined,
    outcomeIndex: index,
    marketId: market.id,
    conditionId: market.chain.conditionId || undefined,
    ...combo,
    ...(opposite && {
      comboOppositePositionId: opposite.comboPositionId,
      comboOppositeSide: opposite.comboSide,
    }),
  };
}

const comboSides: readonly ComboSide[] = ['YES', 'NO'];

function comboFields(market: UnifiedMarket, index: number) {
  const combo = getEligibleCombo(market.comboEligibility);
  return (
    combo && {
      comboPositionId: combo.comboPositionIds[index],
      comboSide: comboSides[index],
      comboCatalogRevision: combo.revision,
      comboCheckedAt: combo.checkedAt,
    }
  );
}

export const byProbability = <Row extends { probability: number }>(rows: Row[]): Row[] =>
  rows.sort((a, b) => b.probability - a.probability);

const isPriced = (outcome: UnifiedOutcome): outcome is UnifiedOutcome & { price: number } =>
  typeof outcome.price === 'number' && outcome.price >= 0 && outcome.price <= 1;

/** The chances of Yes and No: both 0 when nothing says them, undefined when the market is not priced at all. */
function yesNoChances(market: UnifiedMarket, [yes, no]: OutcomePair): [number, number] | undefined {
  const last = parseNumeric(market.lastPrice) ?? 0;
  const middle = bookMiddle(market);
  if (yes.price == null && no.price == null && middle === undefined && last <= 0) return undefined;
  const yesPrice = readProbability(yes.price);
  const noPrice = readProbability(no.price);
  if (yes.price != null && no.price != null && yesPrice + noPrice > 0) {
    return [yesPrice / (yesPrice + noPrice), noPrice / (yesPrice + noPrice)];
  }
  // A price of 0 that nothing confirms says "unknown", not "No is certain".
  const bid = parseNumeric(market.bestBid) ?? 0;
  const ask = parseNumeric(market.bestAsk) ?? 0;
  // An ask of 1 is how an empty side of the book is sent.
  const known = [yesPrice, middle, last, ask === 1 ? 0 : ask, bid].find((price) => price && price > 0);
  const chance = readProbability(known);
  return chance > 0 ? [chance, 1 - chance] : [0, 0];
}

/** The middle between the best offers; none for an empty book, which is sent as 0 and 1. */
export function bookMiddle({ bestBid, bestAsk }: UnifiedMarket): number | undefined {
  const bid = parseNumeric(bestBid);
  const ask = parseNumeric(bestAsk);
  if (bid === undefined || ask === undefined || (bid === 0 && ask === 1)) return undefined;
  return (bid + ask) / 2;
}
