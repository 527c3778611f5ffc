import { formatTenthCents } from '@/core/figures';
import type { Hip4Side } from '@/core/hyperliquid/outcomes/codec';

/** The smallest value of a buy, in dollars, at the middle price of the book. Any sale can be sent. */
export const HIP4_MIN_NOTIONAL_USD = 1;

/** Orders carry prices with four decimals. */
export const HIP4_TICK = 0.0001;

/** An order for one side of an outcome, as a screen asks for it. */
export interface Hip4OrderRequest {
  outcomeId: number;
  outcomeSide: Hip4Side;
  isBuy: boolean;
  /** The worst price per share that is accepted, from 0 to 1. */
  price: string | number;
  /** Shares. */
  size: string | number;
  /** Between the best bid and the best offer, where both are known. */
  middlePrice?: number;
  /** "Ioc" takes what the book has and drops the rest; "Gtc" waits in the book. */
  tif: 'Ioc' | 'Gtc';
  /** What its screen calls them, for whoever hears of the order later. */
  marketTitle?: string;
  outcomeLabel?: string;
  /** It fills at once, by the book on screen, or its price is the one that the screen has filled in. */
  isAtMarket?: boolean;
  /** Called at the last moment before it leaves. When it throws, nothing is sent. */
  onLeaving?: () => void;
  /** What another component knows of the same selection. The asset id must agree. */
  sdkOutcomeSlug?: string;
  sdkAssetId?: number;
}

export const getHip4UsableProbability = (value: number | null | undefined): number | null =>
  typeof value === 'number' && value > 0 && value < 1 ? value : null;

/** A limit price as it was typed. */
export const getHip4LimitProbability = (text: string): number | null =>
  text.trim() === '' ? null : getHip4UsableProbability(Number(text));

/** 0.515 is "51.5¢". */
export const formatHip4ProbabilityPrice = (probability: number | null): string =>
  formatTenthCents(probability);

interface Hip4Holding {
  yesBalance: number;
  yesPrice: number;
  noBalance: number;
  noPrice: number;
}

/** In dollars; null while a side that is held has no price. */
export function getHip4PositionValue({
  yesBalance,
  yesPrice,
  noBalance,
  noPrice,
}: Hip4Holding): number | null {
  const held = [
    { balance: yesBalance, price: yesPrice },
    { balance: noBalance, price: noPrice },
  ].filter(({ balance }) => balance > 0);
  if (!held.every(({ price }) => Number.isFinite(price))) return null;
  return held.reduce((value, { balance, price }) => value + balance * price, 0);
}

/** Without the noise of binary fractions, in which 100 shares at 0.07 are worth more than 7. */
export const getHip4OrderNotional = (size: number, price: number): number =>
  Number((size * price).toFixed(8));
