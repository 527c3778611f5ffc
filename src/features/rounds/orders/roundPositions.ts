import type { PolymarketPositionRecord } from '@/core/positions/positionRecords';
import type { UpOrDownMarket, UpOrDownOutcome, UpOrDownSide } from '@/core/rounds/round';
import { getOutcomeIndex, getSideToken, SIDES } from './sides';

/** What somebody holds of one side of a round. */
export interface UpOrDownPosition {
  side: UpOrDownSide;
  tokenId: string;
  marketSlug: string;
  conditionId: string;
  outcomeIndex: 0 | 1;
  redeemable: boolean;
  negativeRisk?: boolean;
  shares: number;
  /** Dollars paid for them. */
  costBasis: number;
  /** Dollars paid for each, on average. */
  entryPrice: number;
}

/** Shares and dollars. Orders trade in hundredths, so what is left below one can't be sold either. */
export const ORDER_DUST = 0.01;

/** Keeps sums of fills free of the noise that binary fractions leave. */
export const round8 = (amount: number): number => Math.round(amount * 1e8) / 1e8;

/** By token: what an order has just made of a holding, null when it is gone. The venue's list shows it later. */
type LocalPositions = Readonly<Record<string, UpOrDownPosition | null>>;

/** What the venue's list says of one side. */
export function resolveUpOrDownActivePosition(
  market: UpOrDownMarket,
  side: UpOrDownSide,
  records: readonly PolymarketPositionRecord[],
): UpOrDownPosition | null {
  const outcomeIndex = getOutcomeIndex(side);
  const record = records.find(
    ({ tokenId, conditionId, outcomeIndex: index }) =>
      tokenId &&
      (tokenId === getSideToken(market, side) ||
        (conditionId && conditionId === market.conditionId && index === outcomeIndex)),
  );
  const { tokenId, size = 0, avgPrice = 0, redeemable, isNegRisk } = record ?? {};
  const conditionId = record?.conditionId ?? market.conditionId;
  if (!tokenId || !conditionId || size < ORDER_DUST || avgPrice <= 0) return null;
  return {
    side,
    tokenId,
    marketSlug: market.slug,
    conditionId,
    outcomeIndex,
    redeemable: redeemable === true,
    ...(isNegRisk !== undefined && { negativeRisk: isNegRisk }),
    shares: size,
    costBasis: round8(size * avgPrice),
    entryPrice: avgPrice,
  };
}

/** What is held of a round, Up first. */
export function resolveUpOrDownPositions(
  market: UpOrDownMarket,
  records: readonly PolymarketPositionRecord[],
  local: LocalPositions,
): UpOrDownPosition[] {
  return SIDES.flatMap((side) => {
    const listed = resolveUpOrDownActivePosition(market, side, records);
    const traded = local[listed?.tokenId ?? getSideToken(market, side) ?? ''];
    if (traded === undefined) return listed ?? [];
    // Only the venue knows when it can be collected.
    return traded ? { ...listed, ...traded, redeemable: (listed ?? traded).redeemable } : [];
  });
}

/** What collecting a position needs; nothing for one that lost, or that can't be collected yet. */
export function getUpOrDownRedeemParams(
  position: UpOrDownPosition | undefined,
  outcome: UpOrDownOutcome | undefined,
) {
  if (!position?.redeemable || (outcome !== 'SPLIT' && outcome !== position.side)) return null;
  const { conditionId, tokenId, shares, outcomeIndex, negativeRisk } = position;
  return { conditionId, tokenId, size: shares, outcomeIndex, negativeRisk };
}
