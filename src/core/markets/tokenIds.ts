import { isRecord } from '@/core/records';

/** A market's record with the ids of its shares under their usual name: those of the venue's version 2 may have only another. */
export function withTokenIds<Market>(market: Market): Market {
  if (!isRecord(market) || market.clobTokenIds || !market.positionIds) return market;
  return { ...market, clobTokenIds: market.positionIds };
}
