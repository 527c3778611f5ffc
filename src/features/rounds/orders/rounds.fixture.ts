/*
 * Builds a round, a position and a receipt with plausible defaults, where the caller's changes are
 * spread last and win. The slug, condition and Up token agree across the round and the position,
 * so the two match without further set-up.
 */
import type { UpOrDownMarket } from '@/core/rounds/round';
import type { FillReceipt } from '@/core/trading/orders/unifiedOrder';
import type { UpOrDownPosition } from './roundPositions';

export const aRound = (changes: Partial<UpOrDownMarket> = {}): UpOrDownMarket => ({
  slug: 'btc-1',
  conditionId: '0xc',
  tokenIds: { up: 'up-token', down: 'down-token' },
  asset: 'BTC',
  candleInterval: '5m',
  lifecycle: 'OPEN',
  timeRemaining: 60,
  upPrice: 0.55,
  downPrice: 0.46,
  ...changes,
});

/**
 * The cost agrees with the rest: 10 shares at 0.4 are 4 dollars.
 */
export const aPosition = (changes: Partial<UpOrDownPosition> = {}): UpOrDownPosition => ({
  side: 'UP',
  tokenId: 'up-token',
  marketSlug: 'btc-1',
  conditionId: '0xc',
  outcomeIndex: 0,
  redeemable: false,
  shares: 10,
  costBasis: 4,
  entryPrice: 0.4,
  ...changes,
});

export const aReceipt = (
  filledShares: number | null,
  filledNotionalUsd: number | null,
  changes: Partial<FillReceipt> = {},
): FillReceipt => ({
  state: 'FILLED',
  filledShares,
  filledNotionalUsd,
  averagePrice: null,
  source: undefined,
  ...changes,
});
