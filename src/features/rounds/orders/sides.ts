import type { UpOrDownMarket, UpOrDownSide } from '@/core/rounds/round';

export const SIDES = ['UP', 'DOWN'] as const satisfies readonly UpOrDownSide[];

export const getOutcomeIndex = (side: UpOrDownSide): 0 | 1 => (side === 'UP' ? 0 : 1);

export const getSideToken = ({ tokenIds }: UpOrDownMarket, side: UpOrDownSide): string | undefined =>
  side === 'UP' ? tokenIds?.up : tokenIds?.down;

export const getSidePrice = ({ upPrice, downPrice }: UpOrDownMarket, side: UpOrDownSide) =>
  side === 'UP' ? upPrice : downPrice;
