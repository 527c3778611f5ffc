import type { PolymarketUserTrade } from './userRecords';

/** What a trade was for the account that hears of it. What nobody can tell is missing. */
export interface OwnPart {
  /** The account's own order. */
  orderId?: string;
  /** "BUY" or "SELL". */
  side?: string;
  /** Shares, and what one of them cost. */
  size?: string;
  price?: string;
}

const OTHER_SIDES: Readonly<Partial<Record<string, string>>> = { BUY: 'SELL', SELL: 'BUY' };

/**
 * The venue tells a trade as its taker made it. Whoever had an order resting in the book finds their part of it among the
 * makers, under their wallet: another size, often another price, and mostly the other side.
 */
export function readOwnPart(
  trade: PolymarketUserTrade,
  isOwnOrder: (orderId: string) => boolean,
  wallet: string,
): OwnPart {
  const { owner, tradeOwner, traderSide, takerOrderId, makerOrders, side, size, price } = trade;
  const taken = { orderId: takerOrderId, side, size, price };
  if (traderSide === 'TAKER') return taken;
  const isOthers = owner !== '' && tradeOwner !== '' && owner !== tradeOwner;
  const parts = makerOrders.filter(
    (maker) =>
      (wallet !== '' && maker.makerAddress.toLowerCase() === wallet.toLowerCase()) ||
      isOwnOrder(maker.orderId) ||
      (isOthers && maker.owner === owner),
  );
  const [part] = parts;
  if (!part) return isOthers || traderSide === 'MAKER' ? {} : taken;

  const sizes = parts.map(({ matchedAmount }) => Number(matchedAmount));
  const shares = sizes.reduce((sum, one) => sum + one, 0);
  const paid = parts.reduce((sum, one, index) => sum + Number(one.price) * (sizes[index] ?? 0), 0);
  return {
    orderId: part.orderId,
    // Who buys one outcome is served by those who sell it, and by those who buy the other one.
    side: part.assetId === trade.assetId ? OTHER_SIDES[side] : side,
    size: toText(shares),
    price: parts.length === 1 ? part.price : toText(paid / shares),
  };
}

const toText = (figure: number): string | undefined =>
  Number.isFinite(figure) ? String(Number(figure.toFixed(6))) : undefined;
