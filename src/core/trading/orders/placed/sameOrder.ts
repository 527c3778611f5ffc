import { generateOrderKey } from '../../tradingStore';

/** What tells one order from another. */
export interface OrderTerms {
  accountId: string;
  platform: string;
  tokenId: string;
  /** 0 buys, 1 sells. */
  side: 0 | 1;
  strategy: 'MARKET' | 'LIMIT';
  size: number;
  price: number;
  isAtMarket?: boolean;
}

/** The price moves between two taps, and the shares with it. The same money is still the same order. */
const SAME_AMOUNT = 0.95;

export function isSameOrder(one: OrderTerms, other: OrderTerms): boolean {
  const isAlike = (['accountId', 'platform', 'tokenId', 'side'] as const).every(
    (field) => one[field] === other[field],
  );
  if (!isAlike) return false;
  // Orders that the person lets wait in the book at different prices are a ladder.
  if (!followsMarket(one) || !followsMarket(other)) return keyOf(one) === keyOf(other);
  const [less = 0, more = 0] = [amountOf(one), amountOf(other)].sort((a, b) => a - b);
  return less >= more * SAME_AMOUNT;
}

const followsMarket = ({ strategy, isAtMarket }: OrderTerms) => strategy === 'MARKET' || isAtMarket === true;

const keyOf = ({ platform, tokenId, side, size, price }: OrderTerms) =>
  generateOrderKey(platform, tokenId, side, size, price);

/** The dollars of a buy, the shares of a sale. */
const amountOf = ({ side, size, price }: OrderTerms) => (side === 0 ? size * price : size);
