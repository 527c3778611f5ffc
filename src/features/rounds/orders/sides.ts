import { isChance } from '@/core/rounds/mergeRounds';
import type { UpOrDownMarket, UpOrDownSide } from '@/core/rounds/round';

export const SIDES = ['UP', 'DOWN'] as const satisfies readonly UpOrDownSide[];

export const getOutcomeIndex = (side: UpOrDownSide): 0 | 1 => (side === 'UP' ? 0 : 1);

export const getSideToken = ({ tokenIds }: UpOrDownMarket, side: UpOrDownSide): string | undefined =>
  side === 'UP' ? tokenIds?.up : tokenIds?.down;

/** What a share costs now. */
export const getSidePrice = ({ upPrice, downPrice }: UpOrDownMarket, side: UpOrDownSide) =>
  side === 'UP' ? upPrice : downPrice;

/** What a held share fetches now: the best bid. Whoever buys the other side offers the rest of a dollar for it. */
export function getSideWorth(market: UpOrDownMarket, side: UpOrDownSide): number | undefined {
  const isUp = side === 'UP';
  const bid = (isUp ? market.quotes?.up : market.quotes?.down)?.bestBid;
  const otherPrice = getSidePrice(market, isUp ? 'DOWN' : 'UP');
  return isChance(bid) ? bid : isChance(otherPrice) ? 1 - otherPrice : getSidePrice(market, side);
}
