import { isChance } from '@/core/rounds/mergeRounds';
import type { UpOrDownMarket, UpOrDownSide } from '@/core/rounds/round';
import type { UpOrDownPosition } from '../../orders/roundPositions';
import { getSidePrice, getSideToken } from '../../orders/sides';

interface AddMoreEstimate {
  price: number;
  /** What the bet adds to, if anything. */
  existing: UpOrDownPosition | undefined;
  shares: number;
  cost: number;
  averagePrice: number;
  /** If the side wins, each share pays a dollar. */
  payout: number;
  profit: number;
}

/** What somebody would hold after a bet at the price on screen; nothing for a bet that can't be placed. */
export function getAddMoreEstimate(
  market: UpOrDownMarket,
  side: UpOrDownSide,
  amountUsd: number,
  position: UpOrDownPosition | null | undefined,
): AddMoreEstimate | null {
  const price = getSidePrice(market, side);
  if (!isChance(price) || !Number.isFinite(amountUsd) || amountUsd < 1) return null;
  const isSame = position?.side === side && position.tokenId === getSideToken(market, side);
  const existing = isSame ? position : undefined;
  const shares = (existing?.shares ?? 0) + amountUsd / price;
  const cost = (existing?.costBasis ?? 0) + amountUsd;
  return {
    price,
    existing,
    shares,
    cost,
    averagePrice: cost / shares,
    payout: shares,
    profit: shares - cost,
  };
}
