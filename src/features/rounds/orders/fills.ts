import type { FillReceipt } from '@/core/trading/orders/unifiedOrder';
import { ORDER_DUST, round8, type UpOrDownPosition } from './roundPositions';

/** What a fill receipt proves, and what it makes of a holding. */

interface Fill {
  shares: number;
  dollars: number;
  price: number;
}

/** Nothing for a receipt that doesn't say how much was traded, or that contradicts itself. */
export function readFill(receipt: FillReceipt | undefined): Fill | undefined {
  if (receipt?.state === 'UNFILLED') return undefined;
  const { filledShares: shares, filledNotionalUsd: dollars, averagePrice } = receipt ?? {};
  if (!shares || !dollars || shares < ORDER_DUST || dollars < ORDER_DUST) return undefined;
  const price = averagePrice ?? dollars / shares;
  return Number.isFinite(price) && price > 0 && price <= 1 ? { shares, dollars, price } : undefined;
}

/** What is known as soon as an order has been answered; for sales too. Of these orders, part of a fill is all of it. */
export function classifyImmediateBuyReceipt(
  receipt: FillReceipt | undefined,
): 'FILLED' | 'UNFILLED' | 'PENDING' {
  if (receipt?.state === 'UNFILLED') return 'UNFILLED';
  return readFill(receipt) ? 'FILLED' : 'PENDING';
}

/** The side that was bought, as it stands without a holding before. */
type BoughtSide = Omit<UpOrDownPosition, 'shares' | 'costBasis' | 'entryPrice'>;

/** A holding after a buy. A receipt that proves no fill leaves it as it was. */
export function applyBuyFillReceipt(
  held: UpOrDownPosition | null,
  bought: BoughtSide,
  receipt: FillReceipt | undefined,
): UpOrDownPosition | null {
  const fill = readFill(receipt);
  if (!fill) return held;
  if (!held || held.side !== bought.side || held.tokenId !== bought.tokenId) {
    return { ...bought, shares: fill.shares, costBasis: fill.dollars, entryPrice: fill.price };
  }
  const shares = round8(held.shares + fill.shares);
  const costBasis = round8(held.costBasis + fill.dollars);
  return { ...held, shares, costBasis, entryPrice: round8(costBasis / shares) };
}

/** A holding after a sale; null when nothing that could be sold is left. */
export function applySellFillReceipt(
  held: UpOrDownPosition,
  receipt: FillReceipt | undefined,
): UpOrDownPosition | null {
  const fill = readFill(receipt);
  if (!fill) return held;
  const shares = round8(held.shares - fill.shares);
  if (shares < ORDER_DUST) return null;
  return { ...held, shares, costBasis: round8((held.costBasis * shares) / held.shares) };
}
