import { clamp } from '@/core/markets/numbers';
import type { ComboMarket, ComboMarketOutcome } from './comboMarkets';

/** What a combo would pay, by the prices of its legs. Only the backend's quote binds. */

export interface ComboLeg {
  market: ComboMarket;
  side: 'YES' | 'NO';
}

export interface IndicativeComboQuote {
  combinedPrice: number;
  multiplier: number;
  /** In dollars. */
  potentialPayout: number;
}

const sideKey = (side: string) => (side === 'YES' ? 'yes' : 'no');

export const getComboMarketSideOutcome = (market: ComboMarket, side: string): ComboMarketOutcome =>
  market.outcomes[sideKey(side)];

export const getComboLegOutcome = ({ market, side }: ComboLeg): ComboMarketOutcome =>
  getComboMarketSideOutcome(market, side);

export const getComboLegPositionId = (leg: ComboLeg): string | null | undefined =>
  getComboLegOutcome(leg).positionId;

export const getComboLegPositionIds = (legs: readonly ComboLeg[]): string[] =>
  legs.flatMap((leg) => getComboLegPositionId(leg) || []);

/** The position ids whose live prices these markets need, each once. */
export function getComboMarketLiveTokenIds(markets: readonly ComboMarket[], limit = 80): string[] {
  const ids = markets.flatMap(({ outcomes }) => [outcomes.yes.positionId, outcomes.no.positionId]);
  return [...new Set(ids.flatMap((id) => id?.trim() || []))].slice(0, limit);
}

/** A probability from 0 to 1; what is above 1 is in cents. Null for no number. */
export function normalizeComboPrice(price: unknown): number | null {
  if (typeof price !== 'number' || !Number.isFinite(price)) return null;
  return clamp(price > 1 ? price / 100 : price, 0, 1);
}

export const getComboLegPrice = (leg: ComboLeg): number | null =>
  normalizeComboPrice(getComboLegOutcome(leg).indicativePrice);

/** The same leg at another price. The very same object when nothing changes. */
export function withComboLegPrice(leg: ComboLeg, price: unknown): ComboLeg {
  const indicativePrice = normalizeComboPrice(price);
  const outcome = getComboLegOutcome(leg);
  if (indicativePrice === null || indicativePrice === outcome.indicativePrice) return leg;
  const { market, side } = leg;
  const outcomes = { ...market.outcomes, [sideKey(side)]: { ...outcome, indicativePrice } };
  return { ...leg, market: { ...market, outcomes } };
}

export const isComboLegPrice = (price: unknown): price is number =>
  typeof price === 'number' && price > 0 && price <= 1;

/** Leaves out legs without a price: who shows the result for a whole combo checks first that each has one. */
export function computeComboQuoteFromPrices(
  prices: readonly unknown[],
  stake: number | string = 1,
): IndicativeComboQuote | null {
  const priced = prices.filter(isComboLegPrice);
  const combinedPrice = priced.reduce((product, price) => product * price, 1);
  if (priced.length < 2 || combinedPrice <= 0) return null;
  const multiplier = 1 / combinedPrice;
  return { combinedPrice, multiplier, potentialPayout: (Number(stake) || 0) * multiplier };
}

/** What all picks cost together: their joint chance. Null until each has a price. A lost one costs nothing. */
export const combinePrices = (prices: readonly (number | undefined)[]): number | null =>
  prices.length > 0 && prices.every((price) => price !== undefined && price >= 0 && price <= 1)
    ? prices.reduce<number>((product, price = 0) => product * price, 1)
    : null;

/** Prices move all the time. Once they have by this part together, nobody gets any more what a quote says. */
const MOST_DRIFT = 0.1;

/**
 * The market trades elsewhere than when the quote was asked for, as after a goal. Who makes quotes takes a margin that
 * nobody knows, so prices are compared with prices.
 */
export const hasLeftComboQuote = (asked: number | null | undefined, live: number | null): boolean =>
  typeof asked === 'number' && live !== null && Math.abs(live - asked) > asked * MOST_DRIFT;

/** "4.00x", "12.3x". */
export function formatComboOdds(multiplier: unknown): string {
  if (typeof multiplier !== 'number' || !Number.isFinite(multiplier) || multiplier <= 0) return '-';
  return `${multiplier.toFixed(multiplier >= 10 ? 1 : 2)}x`;
}
