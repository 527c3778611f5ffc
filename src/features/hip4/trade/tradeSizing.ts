/**
 * What an entry comes to as an order. All in review units, hundred-millionths of a dollar or of a share: in floating
 * point 7 dollars buy 99 shares at 7 cents.
 */
import { formatRawAmount } from '@/core/chains/decimalAmounts';
import { cutAmounts } from '@/core/predictions/transport/textForms';
import { isRecord, readText } from '@/core/records';
import { reviewUnits } from '@/core/trading/cash/reviewMoney';
import { getPurchasePriceLimit } from '@/features/trade/buy/pricing/marketBuySizing';
import { LOWEST_SHARE_OF_BID } from '@/features/trade/sell/salePlan';
import { HIP4_TICK } from './hip4Order';
import type { Hip4Book } from './tradability';

const ONE = 100_000_000n;
/** Orders carry prices with four decimals. */
const PRICE_STEP = 10_000n;
const CENT = 1_000_000n;
/** A builder's fee is in tenths of a basis point. */
const FEE_SCALE = 100_000n;

export interface Hip4Level {
  price: bigint;
  /** Whole shares. */
  size: bigint;
}

const readUnits = (figure: unknown): bigint => reviewUnits(readText(cutAmounts(figure))) ?? 0n;

/** The levels that can be traded, best first. */
export function readHip4Levels(book: Hip4Book | undefined, side: 'bids' | 'asks'): Hip4Level[] {
  const levels = book?.[side] ?? book?.levels?.[side === 'bids' ? 0 : 1] ?? [];
  return levels
    .filter(isRecord)
    .map(({ px, sz }) => ({ price: readUnits(px), size: readUnits(sz) / ONE }))
    .filter(({ price, size }) => price > 0n && price < ONE && size > 0n);
}

export interface Hip4TradeEntry {
  action: 'buy' | 'sell';
  /** Dollars for a buy, shares for a sale, as typed. */
  amount: string;
  /** Null for a market order. */
  limit: bigint | null;
  levels: readonly Hip4Level[];
}

interface Hip4TradeSize {
  /** Whole shares. */
  shares: bigint;
  /** What they are expected to cost or to bring. */
  value: bigint;
  /** The worst price that it needs, by the book as it stands; 0 when there is none. */
  reach: bigint;
  /** The worst price that the order accepts: a market order leaves room for what the book does until it arrives. */
  limit: bigint;
  /** The book has fewer shares than the order asks for. */
  exceedsBook: boolean;
}

export function sizeHip4Trade({ action, amount, limit, levels }: Hip4TradeEntry): Hip4TradeSize {
  const typed = reviewUnits(amount.replace(/\.$/, '')) ?? 0n;
  const isBuy = action === 'buy';
  if (limit !== null) {
    const shares = limit === 0n ? 0n : isBuy ? typed / limit : typed / ONE;
    return { shares, value: shares * limit, reach: limit, limit, exceedsBook: false };
  }

  let left = isBuy ? typed : typed / ONE;
  let shares = 0n;
  let value = 0n;
  let worst = levels[0]?.price ?? 0n;
  const take = ({ price, size }: Hip4Level): boolean => {
    const wanted = isBuy ? left / price : left;
    const taken = wanted < size ? wanted : size;
    if (taken === 0n) return false;
    shares += taken;
    value += taken * price;
    left -= isBuy ? taken * price : taken;
    worst = price;
    return taken === size;
  };
  const isExhausted = levels.every(take) && worst > 0n && left >= (isBuy ? worst : 1n);
  // What the book does not have now may be offered by the time that the order arrives.
  if (isExhausted) take({ price: worst, size: left });
  const reach = onPriceStep(worst, isBuy);
  return { shares, value, reach, limit: withRoom(reach, isBuy), exceedsBook: isExhausted };
}

/** What a share costs on average, when so many are taken. */
export function averagePriceOf(shares: bigint, levels: readonly Hip4Level[]): bigint {
  const { value } = sizeHip4Trade({ action: 'sell', amount: String(shares), limit: null, levels });
  return shares > 0n ? value / shares : 0n;
}

function withRoom(reach: bigint, isBuy: boolean): bigint {
  const price = unitsToNumber(reach);
  const limit = isBuy ? getPurchasePriceLimit(price, HIP4_TICK) : price * LOWEST_SHARE_OF_BID;
  return onPriceStep(reviewUnits(limit.toFixed(8)) ?? 0n, isBuy);
}

/** Towards the book, so that the order still reaches the level. */
function onPriceStep(price: bigint, up: boolean): bigint {
  if (price === 0n) return 0n;
  const steps = (up ? price + PRICE_STEP - 1n : price) / PRICE_STEP;
  const last = ONE / PRICE_STEP - 1n;
  return (steps < 1n ? 1n : steps > last ? last : steps) * PRICE_STEP;
}

/** The most that a buy can take out of the balance: every share at the limit, and the fee. */
export function getMostHip4Cost({ shares, limit }: Hip4TradeSize, builderFee: number): bigint {
  const cost = shares * limit;
  return cost + (cost * BigInt(builderFee) + FEE_SCALE - 1n) / FEE_SCALE;
}

export const ceilUnitsToCents = (units: bigint): bigint => ((units + CENT - 1n) / CENT) * CENT;
export const floorUnitsToCents = (units: bigint): bigint => (units > 0n ? units - (units % CENT) : 0n);

/** The largest amount whose cost the balance pays for. A smaller amount may reach other prices, so each is tried. */
export function findMostHip4Buy(balance: bigint, costOf: (amount: bigint) => bigint): bigint {
  let amount = floorUnitsToCents(balance);
  while (amount > 0n) {
    const excess = costOf(amount) - balance;
    if (excess <= 0n) return amount;
    amount = floorUnitsToCents(amount - excess);
  }
  return 0n;
}

/**
 * The smallest buy at a price, in whole shares and in dollars rounded up to cents. The exchange counts them at the middle price of
 * the book.
 */
export function getSmallestHip4Buy(
  price: bigint,
  minimumUsd: number,
  middle = price,
): { shares: bigint; amount: bigint } {
  if (price <= 0n || middle <= 0n) return { shares: 0n, amount: 0n };
  const shares = (BigInt(minimumUsd) * ONE + middle - 1n) / middle;
  return { shares, amount: ceilUnitsToCents(shares * price) };
}

export const unitsToText = (units: bigint): string => formatRawAmount(units, 8);
export const unitsToNumber = (units: bigint): number => Number(unitsToText(units));
